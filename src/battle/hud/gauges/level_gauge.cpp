/*
 * Animates the player's level bar from a queue of steps. The presenter initialises the view on
 * first use and passes gains to ReductionGauge, where the first caller becomes the worker and
 * later callers only add to the queue. A step fills the bar, plays the level-up effect if the fill
 * reaches 1, announces the level, and then resets the bar for the next step.
 */
#include "battle/hud/gauges/level_gauge.h"

#include "battle/hud/gauges/gauge_hold.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/queries/rates.h"

namespace Quor {

REGISTER_COMPONENT(LevelGaugeView);
REGISTER_COMPONENT(LevelGaugePresenter);

namespace {

constexpr double LevelUpEffectSeconds = 0.5;

bool IsMaxLevel(int level) {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    return player && level >= player->PlayerMaxLevel;
}

} // namespace

void LevelGaugeView::Initialize() {
    const float seconds = MasterUtility::GetConstRate("level_up_gauge_speed");
    // A rate of zero or less falls back to 1, so the tween gets a positive duration.
    _gaugeSpeed = seconds > 0 ? seconds : 1;
    _levelText->SetText({});
    _levelGaugeSlider->SetFillAmount(0);
}

void LevelGaugeView::SetGauge(float valueTo, int level) {
    _levelGaugeSlider->SetFillAmount(valueTo);
    SetLevelText(level);
}

void LevelGaugeView::ResetSlider(int level) {
    SetLevelText(level);
    // At the top level the bar stays full. Otherwise it is emptied only while the effect object is
    // active, so a plain gain to 0.4 keeps its 0.4. The effect must therefore be switched off
    // last.
    if (IsMaxLevel(level)) {
        _levelGaugeSlider->SetFillAmount(1);
    } else if (_levelUpEffect->IsActiveSelf()) {
        _levelGaugeSlider->SetFillAmount(0);
    }
    _levelUpEffect->SetActive(false);
}

Task<> LevelGaugeView::ReductionGauge(float valueTo, int level) {
    _levelUpList.push_back({valueTo, level});
    if (std::exchange(_isDirection, true)) {
        co_return;
    }
    while (!_levelUpList.empty()) {
        const Step step = _levelUpList.front();
        _levelUpList.pop_front();
        co_await PlayStep(step);
    }
    _isDirection = false;
}

Task<> LevelGaugeView::PlayStep(Step step) {
    co_await FillTo(step.Fill);
    if (step.Fill >= 1) {
        co_await PlayLevelUpEffect();
        // Sent before ResetSlider, so listeners run while the bar is still full.
        _onLevelUp.Send(step.Level);
    }
    ResetSlider(step.Level);
}

/// The gauge never runs backwards.
Task<> LevelGaugeView::FillTo(float fill) {
    if (fill <= _levelGaugeSlider->FillAmount()) {
        return NextFrame();
    }
    return HoldWhile(Tweens::Fill(this, _levelGaugeSlider, fill, _gaugeSpeed).SetUnscaled(), IsStageChanging);
}

Task<> LevelGaugeView::PlayLevelUpEffect() {
    _isLvUpEffect = true;
    _levelUpEffect->SetActive(true);
    co_await DelayUnscaled(LevelUpEffectSeconds);
    // The unscaled delay may run out during a stage change, and this wait keeps _isLvUpEffect set
    // until the change is over.
    co_await WaitWhile(IsStageChanging);
    _isLvUpEffect = false;
}

void LevelGaugeView::SetLevelText(int level) {
    _levelText->SetText(IsMaxLevel(level) ? "MAX" : std::to_string(level));
}

void LevelGaugePresenter::Initialize() {
    // StartGaugeReduction and SetGauge also come through here. Without the guard, each call would
    // empty the bar.
    if (!std::exchange(IsInitialized, true)) {
        _view->Initialize();
    }
}

Task<> LevelGaugePresenter::StartGaugeReduction(float value, int level) {
    Initialize();
    return _view->ReductionGauge(value, level);
}

void LevelGaugePresenter::SetGauge(float value, int level) {
    Initialize();
    _view->SetGauge(value, level);
}

} // namespace Quor
