#pragma once

// The limit gauge fills as enemies fall. When it is full a change of agents starts rage mode, which lasts until the
// rage gauge has drained. The values behind both are the player's.

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

namespace Quor {

class Image;

/// A gauge that animates towards a value and reports reaching either end.
class GaugeViewBase : public Kestrel::ViewBase<> {
public:
    GaugeViewBase();

    /// Reads the game's constants and empties the gauge.
    virtual void Initialize() = 0;
    /// Redraws it from the player's value.
    virtual void SetGauge() = 0;
    /// Gives the player the starting value, and redraws it.
    virtual void Reset() = 0;

    Stream<> OnGaugeMax() const { return _onGaugeMax; }
    Stream<> OnGaugeMin() const { return _onGaugeMin; }

    /// While false, an animation stands still.
    bool CanPlayAnimation = true;

protected:
    void SetParameter(int max, float seconds);
    /// At once, and without an event.
    void Draw(int value);
    /// A full gauge only ever moves to 0.
    void ReductionGauge(int value, Ease ease);

    Ref<Image> _gaugeSlider;
    FIELDS(_gaugeSlider)

    Subject<> _onGaugeMax;
    int _max = 1;

private:
    void UpdateFillamount(float fill);
    float FillOf(int value) const;

    Subject<> _onGaugeMin;
    Tween _gaugeTween;
    float _gaugeSpeed = 1;
};

/// Fills by a step for each defeated enemy.
class LimitGaugeView final : public GaugeViewBase {
public:
    void Initialize() override;
    void SetGauge() override;
    void Reset() override;

    void UpdateLimitExp();
    void MaxLimitExp(bool isAnimation);
    void SetBlinking(bool isBlinking);

private:
    Ref<Node> _bringEffect;
    FIELDS(_bringEffect)

    int _additionalExp = 0;
};

/// Drains at an even pace.
class RageGaugeView final : public GaugeViewBase {
public:
    void Initialize() override;
    void SetGauge() override;
    void Reset() override;

    void StartGaugeDownAnimation() { ReductionGauge(0, Ease::Linear); }
    /// What is left.
    int Value() const;
};

/// What the display asks of either gauge.
template <class TView>
class GaugePresenterBase : public Kestrel::PresenterBase {
public:
    void Initialize() override {
        if (!std::exchange(IsInitialized, true)) {
            _view->Initialize();
        }
    }

    void SetGauge() { _view->SetGauge(); }
    virtual void Reset() { _view->Reset(); }

protected:
    Ref<TView> _view;
    FIELDS(_view)
};

/// The display's side of the limit gauge.
class LimitGaugePresenter final : public GaugePresenterBase<LimitGaugeView> {
public:
    Stream<> OnLimitMax() const { return _view->OnGaugeMax(); }
    void UpdateLimitExp() { _view->UpdateLimitExp(); }
    void MaxLimitExp(bool isAnimation) { _view->MaxLimitExp(isAnimation); }
    void BlinkingGauge() { _view->SetBlinking(true); }
};

/// The display's side of the rage gauge.
class RageGaugePresenter final : public GaugePresenterBase<RageGaugeView> {
public:
    void Reset() override;

    Stream<> OnFinishRageMode() const { return _view->OnGaugeMin(); }
    int Value() const { return _view->Value(); }
    /// Does not restart a drain that is running.
    void StartGaugeAnimation();
    void Play() { _view->CanPlayAnimation = true; }
    void Pause() { _view->CanPlayAnimation = false; }
    void SetIsOnRageMode(bool isOn) { _isOnRageMode = isOn; }

private:
    bool _isOnRageMode = false;
};

} // namespace Quor
