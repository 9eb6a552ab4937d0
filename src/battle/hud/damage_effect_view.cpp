/*
 * Turns changes in the player's health rate into flashes of one canvas group. `SetUp` watches the
 * rate and passes each old and new pair to `OnHpRateChanged`, which kills the running flash before
 * choosing a loop or a single one, so two tweens never fight over the opacity.
 */
#include "battle/hud/damage_effect_view.h"

#include "battle/units/player.h"
#include "engine/reactive/streams.h"
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(DamageEffectView);

void DamageEffectView::SetUp(Ref<Player> player, bool isEffectActive) {
    _isShowDamageEffect = isEffectActive;
    GetNode()->SetActive(isEffectActive);
    if (!isEffectActive) {
        return;
    }
    _targetPlayer = player;
    const auto rates = Streams::ValueChanges([this] { return GetHpRate(); });
    // Pairs need two values, so the first rate alone causes no flash.
    rates.Pairwise().Subscribe(this,
                               [this](std::pair<float, float> rate) { OnHpRateChanged(rate.first, rate.second); });
}

void DamageEffectView::SetActive(bool isActive) {
    GetNode()->SetActive(isActive && _isShowDamageEffect);
}

float DamageEffectView::GetHpRate() const {
    // Counts as full health, and keeps a zero maximum out of the division.
    if (!_targetPlayer || _targetPlayer->MaxHitPoint == 0) {
        return 1;
    }
    return static_cast<float>(_targetPlayer->HitPoint) / static_cast<float>(_targetPlayer->MaxHitPoint);
}

void DamageEffectView::OnHpRateChanged(float previous, float current) {
    _flash.Kill();
    _canvasGroup->Alpha = 0;
    // Below the threshold any change restarts the loop, even healing. With 0.8, a fall from 0.9 to
    // 0.85 flashes once, and a rise back only clears the flash.
    if (current < _showEffectThresholdHPRate) {
        LoopFlash(std::max(current, 0.0F));
    } else if (current < previous) {
        OnceFlash();
    }
}

void DamageEffectView::OnceFlash() {
    // Ends fully transparent, whatever value the curve has at 1.
    const auto show = [this](float time) { _canvasGroup->Alpha = time < 1 ? _onceFlashAalphaCurve.Evaluate(time) : 0; };
    _flash = Tweens::To(this, 0.0F, 1, _onceFlashTime, show).SetEase(Ease::Linear);
}

void DamageEffectView::LoopFlash(float hpRate) {
    // At a rate of 0.4 and the default fields, the base is 1 - 0.5 = 0.5 and the period 1.3
    // seconds.
    const float baseAlpha = 1 - (hpRate + _effectAlphaOffset);
    const float period = std::lerp(_emptyHpFlashLoopTime, _fullHpFlashLoopTime, hpRate);
    const auto show = [this, baseAlpha](float time) {
        _canvasGroup->Alpha = std::clamp(baseAlpha + _alphaCurve.Evaluate(time), 0.0F, 1.0F);
    };
    show(0);
    _flash = Tweens::To(this, 0.0F, 1, period, show).SetEase(Ease::Linear).SetLoops(Tween::Endless);
}

} // namespace Quor
