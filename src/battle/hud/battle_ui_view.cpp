// The counters and gauges. The two buttons are in battle_ui_view_buttons.cpp.

#include "battle/hud/battle_ui_view.h"

#include "app/tutorial_manager.h"
#include "base/decimal.h"
#include "base/format.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/acquired_gold.h"
#include "battle/hud/damage_effect_view.h"
#include "battle/hud/gauges/party_gauges.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "network/server_utility.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/stages.h"

namespace Quor {

REGISTER_COMPONENT(BattleUIView);

namespace {

constexpr int MillisecondsPerSecond = 1000;
constexpr int TenthsPerSecond = 10;

} // namespace

// A second call changes nothing. The player must be stored before ApplyOptions, which hands it to
// the damage effect view.
void BattleUIView::Initialize(Ref<Player> player) {
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _player = player;
    BindGauges();
    LoadAgentPictures();
    BindSpecialAttackButton();
    BindChangeButton();
    ApplyOptions();
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        _pauseButtonObject->SetActive(false);
        AddTutorialTargets();
    }
}

void BattleUIView::BindGauges() {
    _limitGauge->Initialize();
    _rageGauge->Initialize();
    _limitGauge->OnLimitMax().Subscribe(this, [] { BattleManager::Instance()->LimitGaugeMax(); });
    _rageGauge->OnFinishRageMode().Subscribe(this, [] { BattleManager::Instance()->FinishRageMode(); });
    // Stays hidden until StartRageMode shows it.
    _rageGauge->GetNode()->SetActive(false);
}

void BattleUIView::ApplyOptions() {
    const auto options = GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
    using Side = LocalUserData::SpecialAttackButtonPositionType;
    SetSpecialAttackButtonPosition(options->SpecialAttackButtonPosition() == Side::Left);
    _damageEffectView->SetUp(_player, options->isShowDamageEffect());
}

void BattleUIView::Update() {
    ViewBase::Update();
    // Until Initialize has been called, the touch object and the cool times are left alone.
    if (IsInitialized) {
        SetActiveTouchPenetrate(!BattleManager::Instance()->IsReady);
        UpdateCoolTime();
    }
}

void BattleUIView::InitStageCount(int stage, int stageCount) {
    _stageCountText->SetText(Format("{0}/{1}", stage, stageCount));
}

void BattleUIView::InitializeWaveUI() {
    _waveArea->SetActive(false);
}

void BattleUIView::SetWaveUI(const MasterData::Stage& stage, int currentStage, int currentWave,
                             TimeLimitAction onTimeLimit) {
    // The old countdown must stop first, even if the new stage has a single wave, or it would
    // still report a time limit for the wave it was started for.
    _waveCountdown.Stop();
    _waveArea->SetActive(stage.WaveTimes() > 1);
    if (stage.WaveTimes() <= 1) {
        return;
    }
    _waveCountText->SetText(Format("{0}/{1}", currentWave, stage.WaveTimes()));

    const bool hasNextWave = currentWave != stage.WaveTimes();
    // The last wave has no next one to count down to. With WaveTimes at 3, waves 1 and 2 can be
    // timed, and wave 3 shows its number without a timer.
    const bool isTimed = hasNextWave && stage.WaveInterval() > 0 && !TutorialManager::Instance()->IsPlayTutorial();
    _waveTimerArea->SetActive(isTimed);
    if (isTimed) {
        // The countdown may first wait for a special attack, so the old time is cleared here.
        _waveTimerText->SetText({});
        _waveCountdown = StartRoutine(WaveCountdown(stage.WaveInterval(), currentStage, currentWave, onTimeLimit));
    }
}

// Counts waveInterval, given in milliseconds, down frame by frame, then reports the stage and wave
// it was started with. A special attack holds the countdown, because remaining falls only after
// the wait for it.
Routine BattleUIView::WaveCountdown(int waveInterval, int currentStage, int currentWave, TimeLimitAction onTimeLimit) {
    Decimal remaining = Decimal(waveInterval) / MillisecondsPerSecond;
    while (true) {
        co_await PlayerManager::Instance()->WaitSpecialAttackProces();
        // Rounds up to tenths, so that 0.0 appears only when the time is up: 0.01 seconds left
        // becomes 0.1 tenths, rounds up to 1 and shows as 0.1. The floor of zero keeps an overrun
        // from showing as negative.
        const Decimal shown = (std::max(remaining, Decimal()) * TenthsPerSecond).Ceiling() / TenthsPerSecond;
        _waveTimerText->SetText(Format("{0:0.0}", shown));
        if (remaining <= 0) {
            break;
        }
        remaining -= Decimal(Time::Delta());
        co_await NextFrame();
    }
    if (onTimeLimit) {
        onTimeLimit(currentStage, currentWave);
    }
}

void BattleUIView::SetBossUI(const MasterData::Stage& stage, int maxHp, int currentHp) {
    // A boss already at 0 HP gets no bar here, whereas SetBossGauge alone lets the bar run empty
    // before it is hidden.
    ShowBossBar(currentHp > 0 && ServerUtility::IntToBool(stage.IsBoss()));
    SetBossGauge(stage, maxHp, currentHp);
}

void BattleUIView::SetBossGauge(const MasterData::Stage& stage, int maxHp, int currentHp) {
    if (maxHp <= 0 || !ServerUtility::IntToBool(stage.IsBoss())) {
        return;
    }
    // The check above rules out a division by zero, and the casts keep the fraction: 250 of 1000
    // gives 0.25, where integers would give 0.
    const float fill = static_cast<float>(currentHp) / static_cast<float>(maxHp);
    _bossGaugeTween.Kill();
    _bossGaugeTween =
        Tweens::Fill(this, _bossGaugeImage, fill, _bossGaugeDuration).SetEase(Ease::OutCubic).SetUnscaled();
    if (currentHp < 1) {
        _bossGaugeTween.OnComplete([this] { ShowBossBar(false); });
    }
}

// The boss gauge and _lvGaugeObject take turns, so showing one hides the other.
void BattleUIView::ShowBossBar(bool isShown) {
    _bossGaugeObject->SetActive(isShown);
    _lvGaugeObject->SetActive(!isShown);
}

void BattleUIView::UpdateLimitGauge() {
    if (_hasSecondAgent) {
        _limitGauge->UpdateLimitExp();
    }
}

void BattleUIView::MaxLimitGauge(bool isAnimation) {
    if (_hasSecondAgent) {
        _limitGauge->MaxLimitExp(isAnimation);
    }
}

void BattleUIView::LimitGaugeMax() {
    IsMaxLimit = true;
    _limitGauge->BlinkingGauge();
    ShowRageButtonEffects(true);
}

void BattleUIView::StartRageMode() {
    _rageGauge->GetNode()->SetActive(true);
    _rageGauge->StartGaugeAnimation();
}

void BattleUIView::ShowRageButtonEffects(bool isShown) {
    for (const Ref<Node>& effect : _rageButtonEffects) {
        effect->SetActive(isShown);
    }
}

void BattleUIView::InvisibleRageGauge() {
    _rageGauge->SetGauge();
    _rageGauge->GetNode()->SetActive(false);
    _rageGauge->SetIsOnRageMode(false);
}

// The limit is spent either way: the gauge, IsMaxLimit and the button effects are all reset. Only
// true also resets the rage gauge and starts rage mode.
void BattleUIView::SetRageMode(bool isRage) {
    if (isRage) {
        _rageGauge->Reset();
        BattleManager::Instance()->StartRageMode();
    }
    _limitGauge->Reset();
    IsMaxLimit = false;
    ShowRageButtonEffects(false);
}

int BattleUIView::RageValue() const {
    return _rageGauge->Value();
}

void BattleUIView::ResumeRageGaugeValue() {
    _rageGauge->SetGauge();
}

void BattleUIView::ResumeLimitGaugeValue() {
    _limitGauge->SetGauge();
}

void BattleUIView::SetGoldValue(int value) {
    _acquiredGold->SetGoldValue(value);
}

// Unlike SetGoldValue, which writes the number at once, this counts towards it.
void BattleUIView::SetAcquiredGold(int value) {
    _acquiredGold->StartGoldValueUpdate(value);
}

int BattleUIView::GetAcquiredGoldValue() const {
    return _acquiredGold->GetGoldValue();
}

void BattleUIView::SetActiveFadeOugiArea(bool isActive) {
    constexpr float FadeSeconds = 0.15F;
    const Ref<Node> area = _fadeOugiArea->GetNode();
    // The area must be active during a fade-out as well, and is switched off only when that fade
    // completes.
    area->SetActive(true);
    // Raycasts are blocked or let through at once, without waiting for the fade.
    _fadeOugiArea->BlocksRaycasts = isActive;
    // An earlier fade in the other direction would otherwise keep changing the same area.
    Tweens::KillAll(_fadeOugiArea);
    Tweens::Fade(this, _fadeOugiArea, isActive ? 1 : 0, FadeSeconds).OnComplete([area, isActive] {
        area->SetActive(isActive);
    });
    _damageEffectView->SetActive(isActive);
}

void BattleUIView::SetActiveTouchPenetrate(bool isActive) {
    _touchPenetrate->SetActive(isActive);
}

} // namespace Quor
