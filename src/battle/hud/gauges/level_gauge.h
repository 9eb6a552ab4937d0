#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

#include <deque>

namespace Quor {

class Image;
class Text;

/// The player's level and the experience towards the next. Gains play one after another.
class LevelGaugeView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void SetGauge(float valueTo, int level);
    void ResetSlider(int level);
    /// Queues a step. Only the call that finds the gauge idle waits, and then for the whole queue.
    Task<> ReductionGauge(float valueTo, int level);
    Stream<int> OnLevelUp() const { return _onLevelUp; }
    bool IsLevelupEffect() const { return _isLvUpEffect; }

private:
    struct Step {
        float Fill = 0;
        int Level = 0;
    };

    Task<> PlayStep(Step step);
    Task<> FillTo(float fill);
    Task<> PlayLevelUpEffect();
    void SetLevelText(int level);

    Ref<Image> _levelGaugeSlider;
    Ref<Text> _levelText;
    Ref<Node> _levelUpEffect;
    FIELDS(_levelGaugeSlider, _levelText, _levelUpEffect)

    Subject<int> _onLevelUp;
    std::deque<Step> _levelUpList;
    float _gaugeSpeed = 1;
    bool _isDirection = false;
    bool _isLvUpEffect = false;
};

/// The player's side of the level gauge.
class LevelGaugePresenter final : public Kestrel::PresenterBase {
public:
    void Initialize() override;
    /// The new level, after its effect.
    Stream<int> OnLevelUp() const { return _view->OnLevelUp(); }
    /// A `value` of 1 completes a level, and `level` is then the new one.
    Task<> StartGaugeReduction(float value, int level);
    void SetGauge(float value, int level);
    void ResetGauge(int level) { _view->ResetSlider(level); }
    bool IsLevelUpEffectActive() const { return _view->IsLevelupEffect(); }

private:
    Ref<LevelGaugeView> _view;
    FIELDS(_view)
};

} // namespace Quor
