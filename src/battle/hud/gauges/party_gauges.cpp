/*
 * Drives two gauges through one base, which turns a player's value into a fill from 0 to 1 and
 * moves it by tween. The views write to the player first and then redraw or animate from the value
 * they read back. Events come from the tween's updates, while Draw is silent. A tween is held, not
 * ended, by CanPlayAnimation or a stage change.
 */
#include "battle/hud/gauges/party_gauges.h"

#include "battle/hud/gauges/gauge_hold.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(LimitGaugeView);
REGISTER_COMPONENT(RageGaugeView);
REGISTER_COMPONENT(LimitGaugePresenter);
REGISTER_COMPONENT(RageGaugePresenter);

namespace {

Ref<Player> GetPlayer() {
    return PlayerManager::Instance()->GetPlayer();
}

} // namespace

GaugeViewBase::GaugeViewBase() = default;

void GaugeViewBase::SetParameter(int max, float seconds) {
    // A maximum of at least 1 keeps FillOf from dividing by zero.
    _max = std::max(max, 1);
    _gaugeSpeed = seconds > 0 ? seconds : 1;
    Draw(0);
}

float GaugeViewBase::FillOf(int value) const {
    // With a maximum of 200, a value of 50 gives 0.25, and 250 is cut to 1.
    return std::clamp(static_cast<float>(value) / static_cast<float>(_max), 0.0F, 1.0F);
}

void GaugeViewBase::Draw(int value) {
    // A tween left running would overwrite this fill on its next update.
    _gaugeTween.Kill();
    _gaugeSlider->SetFillAmount(FillOf(value));
}

void GaugeViewBase::ReductionGauge(int value, Ease ease) {
    _gaugeTween.Kill();
    const float from = _gaugeSlider->FillAmount();
    if (from >= 1 && value != 0) {
        return;
    }
    const auto draw = [this](float fill) { UpdateFillamount(fill); };
    _gaugeTween = Tweens::To(this, from, FillOf(value), _gaugeSpeed, draw).SetEase(ease);
    // Not awaited: the hold runs beside the tween, and the caller goes on at once.
    HoldWhile(_gaugeTween, [this] { return !CanPlayAnimation || IsStageChanging(); });
}

void GaugeViewBase::UpdateFillamount(float fill) {
    _gaugeSlider->SetFillAmount(fill);
    if (fill >= 1) {
        _onGaugeMax.Send();
    } else if (fill <= 0) {
        _onGaugeMin.Send();
    }
}

void LimitGaugeView::Initialize() {
    SetParameter(MasterUtility::GetConstInt("limit_gauge_exp_max"), MasterUtility::GetConstRate("limit_gauge_speed"));
    _additionalExp = MasterUtility::GetConstInt("limit_gauge_exp");
    SetBlinking(false);
}

void LimitGaugeView::SetGauge() {
    const int value = GetPlayer()->CurrentLimit;
    Draw(value);
    if (value >= _max) {
        // Draw sends nothing, so a gauge that is already full must be announced here.
        _onGaugeMax.Send();
    } else {
        SetBlinking(false);
    }
}

void LimitGaugeView::Reset() {
    GetPlayer()->SetLimitExp(0);
    SetGauge();
}

void LimitGaugeView::UpdateLimitExp() {
    GetPlayer()->AddLimitExp(_additionalExp, _max);
    ReductionGauge(GetPlayer()->CurrentLimit, Ease::OutQuad);
}

void LimitGaugeView::MaxLimitExp(bool isAnimation) {
    GetPlayer()->AddLimitExp(_max, _max);
    if (isAnimation) {
        ReductionGauge(GetPlayer()->CurrentLimit, Ease::OutQuad);
    } else {
        SetGauge();
    }
}

void LimitGaugeView::SetBlinking(bool isBlinking) {
    _gaugeSlider->GetNode()->SetActive(!isBlinking);
    _bringEffect->SetActive(isBlinking);
}

void RageGaugeView::Initialize() {
    const int max = MasterUtility::GetConstInt("rage_gauge_exp_max");
    const float secondsPerPoint = MasterUtility::GetConstRate("rage_gauge_dec_time");
    // The rate is per point, but the tween takes a whole duration: 0.1 seconds for each of 100
    // points makes a drain of 10 seconds.
    SetParameter(max, secondsPerPoint * static_cast<float>(max));
}

void RageGaugeView::SetGauge() {
    Draw(GetPlayer()->CurrentRage);
}

void RageGaugeView::Reset() {
    GetPlayer()->SetRageValue(_max);
    SetGauge();
}

int RageGaugeView::Value() const {
    // Read from the drawn fill, so it follows the running drain, and rounded down: 0.759 of 100
    // gives 75.
    return static_cast<int>(_gaugeSlider->FillAmount() * static_cast<float>(_max));
}

void RageGaugePresenter::Reset() {
    // Refilling stops the drain. Unless it may start again, rage mode would never end.
    _isOnRageMode = false;
    GaugePresenterBase::Reset();
}

void RageGaugePresenter::StartGaugeAnimation() {
    // Comes before the check, so that a paused drain resumes even though no new one is started.
    Play();
    if (!std::exchange(_isOnRageMode, true)) {
        _view->StartGaugeDownAnimation();
    }
}

} // namespace Quor
