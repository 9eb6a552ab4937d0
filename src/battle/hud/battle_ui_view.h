#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/view_base.h"
#include "protocol/schema/fwd.h"

#include <array>
#include <functional>
#include <vector>

namespace Quor {

class AcquiredGoldPresenter;
class Button;
class CanvasGroup;
class DamageEffectView;
class Image;
class LimitGaugePresenter;
class Player;
class RageGaugePresenter;
class RectTransform;
class Sprite;
class Text;

/// The head-up display of a battle. Its template is "ui/battle/hud".
class BattleUIView final : public Kestrel::ViewBase<> {
public:
    using TimeLimitAction = std::function<void(int stage, int wave)>;

    /// Only the first call counts.
    void Initialize(Ref<Player> player);

    // Stages, waves and the boss
    void InitStageCount(int stage, int stageCount);
    void InitializeWaveUI();
    /// Stops any earlier count-down. `onTimeLimit` is called if the new one runs out.
    void SetWaveUI(const MasterData::Stage& stage, int currentStage, int currentWave, TimeLimitAction onTimeLimit);
    void SetBossUI(const MasterData::Stage& stage, int maxHp, int currentHp);
    void SetBossGauge(const MasterData::Stage& stage, int maxHp, int currentHp);

    // The two buttons. `isFirst` says that the first agent is on the field.
    void SetChangeChara(bool isFirst);
    void SetSpecialAttackButton(bool isFirst);
    void SetinteractableSpecialAttackButton(bool isInteractable);

    // Limit and rage. A party of one has no limit gauge.
    void UpdateLimitGauge();
    void MaxLimitGauge(bool isAnimation);
    /// Shows that the next change of agents starts rage mode.
    void LimitGaugeMax();
    void StartRageMode();
    void InvisibleRageGauge();
    /// Always empties the limit gauge.
    void SetRageMode(bool isRage);
    int RageValue() const;
    /// These two redraw a gauge from the player's value.
    void ResumeRageGaugeValue();
    void ResumeLimitGaugeValue();

    // Gold
    void SetGoldValue(int value);
    /// Counts up to it.
    void SetAcquiredGold(int value);
    int GetAcquiredGoldValue() const;

    /// Shows or hides what a special move takes off the screen.
    void SetActiveFadeOugiArea(bool isActive);
    void SetActiveTouchPenetrate(bool isActive);

    /// Blocks all touches while it is shown.
    Ref<Node> InputGuardMask;
    bool IsMaxLimit = false;
    bool IsInitialized = false;

private:
    static constexpr int PartySize = 2;

    void Update() override;
    void BindGauges();
    void ApplyOptions();
    void AddTutorialTargets();
    void ShowBossBar(bool isShown);
    void ShowRageButtonEffects(bool isShown);
    Routine WaveCountdown(int waveInterval, int currentStage, int currentWave, TimeLimitAction onTimeLimit);

    void LoadAgentPictures();
    void LoadAgentPictures(int index, const MasterData::Veyra& veyra);
    void BindSpecialAttackButton();
    void BindChangeButton();
    void OnClickSpecialAttack();
    void OnClickChange();
    bool CanTakeChangeClick() const;
    void UpdateCoolTime();
    void SetSpecialAttackButtonPosition(bool isLeft);
    Task<> InitExitChangeCharaButton();

    Ref<Node> _lvGaugeObject;
    Ref<Node> _bossGaugeObject;
    Ref<Image> _bossGaugeImage;
    float _bossGaugeDuration = 0.5F;
    Ref<Node> _waveArea;
    Ref<Node> _waveTimerArea;
    Ref<Text> _waveCountText;
    Ref<Text> _waveTimerText;
    Ref<Text> _stageCountText;
    Ref<RectTransform> _changeCharaObject;
    Ref<Image> _changeCharaImage;
    Ref<Button> _changeCharaButton;
    Ref<Image> _coolTimeMask;
    std::vector<Ref<Node>> _rageButtonEffects;
    Ref<RectTransform> _specialAttackObject;
    Ref<Button> _specialAttackButton;
    Ref<Text> _specialAttackCountText;
    Ref<Text> _specialAttackMaxCountText;
    Ref<Image> _specialAttackImage;
    Ref<AcquiredGoldPresenter> _acquiredGold;
    Ref<RageGaugePresenter> _rageGauge;
    Ref<LimitGaugePresenter> _limitGauge;
    Ref<DamageEffectView> _damageEffectView;
    Ref<Node> _pauseButtonObject;
    Ref<CanvasGroup> _fadeOugiArea;
    Ref<Node> _touchPenetrate;
    FIELDS(InputGuardMask, _lvGaugeObject, _bossGaugeObject, _bossGaugeImage, _bossGaugeDuration, _waveArea,
           _waveTimerArea, _waveCountText, _waveTimerText, _stageCountText, _changeCharaObject, _changeCharaImage,
           _changeCharaButton, _coolTimeMask, _rageButtonEffects, _specialAttackObject, _specialAttackButton,
           _specialAttackCountText, _specialAttackMaxCountText, _specialAttackImage, _acquiredGold, _rageGauge,
           _limitGauge, _damageEffectView, _pauseButtonObject, _fadeOugiArea, _touchPenetrate)

    Ref<Player> _player;
    bool _hasSecondAgent = false;
    bool _isFirstOnField = true;
    std::array<Shared<Sprite>, PartySize> _charaSprites;
    std::array<Shared<Sprite>, PartySize> _specialAttackSprites;
    Tween _bossGaugeTween;
    RoutineHandle _waveCountdown;
    float _coolTimeInterval = 0;
    float _coolTime = 0;
    /// The pointer has left that button since it was last pressed.
    bool _isExitSpecialAttackButton = false;
    bool _isExitChangeCharaButton = false;
};

} // namespace Quor
