#pragma once

#include "engine/animation/curve.h"
#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/view_base.h"

namespace Quor {

class CanvasGroup;
class Player;

/// Reddens the edges of the screen: once for a hit, and in a pulse that quickens as health runs low.
class DamageEffectView final : public Kestrel::ViewBase<> {
public:
    /// Without `isEffectActive` it stays hidden for good.
    void SetUp(Ref<Player> player, bool isEffectActive);
    void SetActive(bool isActive);

private:
    float GetHpRate() const;
    void OnHpRateChanged(float previous, float current);
    void OnceFlash();
    void LoopFlash(float hpRate);

    Ref<CanvasGroup> _canvasGroup;
    float _showEffectThresholdHPRate = 0.8F;
    /// Lowers the pulse's base opacity, to which `_alphaCurve` adds.
    float _effectAlphaOffset = 0.1F;
    AnimationCurve _alphaCurve;
    float _fullHpFlashLoopTime = 2.5F;
    float _emptyHpFlashLoopTime = 0.5F;
    AnimationCurve _onceFlashAalphaCurve;
    float _onceFlashTime = 1;
    FIELDS(_canvasGroup, _showEffectThresholdHPRate, _effectAlphaOffset, _alphaCurve, _fullHpFlashLoopTime,
           _emptyHpFlashLoopTime, _onceFlashAalphaCurve, _onceFlashTime)

    Ref<Player> _targetPlayer;
    bool _isShowDamageEffect = true;
    Tween _flash;
};

} // namespace Quor
