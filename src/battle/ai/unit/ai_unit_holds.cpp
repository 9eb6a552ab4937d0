/*
 * Stops a unit from acting while it is hidden, frozen, electrified or paused, and deals its burn
 * and poison damage. Debuffs and the pause during a player's special attack both hold the same
 * animation, so each side checks the other before it lets the animation run. The debuff update and
 * the special attack observer compare the current conditions with stored flags, so they are meant
 * to be called again and again.
 */
#include "battle/ai/ai_status.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/ai/moves/ai_unit_move.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player_manager.h"
#include "engine/animation/animator.h"

namespace Quor {

void AIUnitBase::SetHide(bool isHide) {
    HpGauge->SetHide(isHide);
    SetIsHide(isHide);
    BuffManager->DisplayEffectActive(!isHide);
}

void AIUnitBase::SetFrozen(bool isFrozen) {
    // Acts only on a change, so repeated calls do not pause the animation anew. IsHeld is asked
    // after the new flag is stored and can thus take it into account.
    if (std::exchange(IsFrozen, isFrozen) != isFrozen) {
        SetAnimationHeld(IsHeld());
    }
}

void AIUnitBase::SetElectrify(bool isElectrify) {
    if (std::exchange(IsElectrify, isElectrify) != isElectrify) {
        SetAnimationHeld(IsHeld());
    }
}

void AIUnitBase::SetAnimationHeld(bool isHeld) {
    // The animation already stands still during a pause. Play looks at the remaining holds when
    // the pause ends, so nothing is lost by returning.
    if (_isPause) {
        return;
    }
    if (isHeld) {
        PauseAnimation();
    } else {
        CancelPauseAnimation();
    }
}

void AIUnitBase::Pause() {
    _isPause = true;
    if (!IsAnimationHeld()) {
        PauseAnimation();
    }
}

void AIUnitBase::Play() {
    _isPause = false;
    // A unit that a debuff still holds stays still when the pause is over.
    if (!IsAnimationHeld()) {
        CancelPauseAnimation();
    }
}

void AIUnitBase::UpdateDebuffStateEffect() {
    UpdateDebuffIcons();
    SetFrozen(CanAttackTarget() && BuffManager->IsFrozenCond());
    if (BuffManager->IsElectrifyCond()) {
        BuffManager->UpdateElectrifyEffect();
    }
    // The icon follows the condition itself, while the hold needs the effect to be due as well.
    SetElectrify(CanAttackTarget() && BuffManager->IsIncurElectrifyEffect());
    UpdateDamageOverTime();
}

void AIUnitBase::UpdateDebuffIcons() {
    const bool isAlive = !IsDead();
    HpGauge->SetFrozenIcon(isAlive && BuffManager->IsFrozenCond());
    HpGauge->SetBurnedIcon(isAlive && BuffManager->IsBurnedCond());
    HpGauge->SetPoisonedIcon(isAlive && BuffManager->IsPoisonedCond());
    HpGauge->SetElectrifyIcon(isAlive && BuffManager->IsElectrifyCond());
}

void AIUnitBase::UpdateDamageOverTime() {
    // A tick goes through Damage like a hit, but without an attacker and with critical, reduction,
    // barrier and avoidance switched off. Passing the buff along keeps VisualKnockBack from
    // jolting the model.
    const auto tick = [this](const Shared<const BuffData>& buff, int damage) {
        Damage({.DamageValue = damage,
                .IsJudgeCritical = false,
                .IsEnableReduce = false,
                .IsInvalidBarrier = true,
                .IsInvalidAvoidance = true,
                .IsInvalidDamageIncrease = true,
                .DamagingBuff = buff});
    };
    if (BuffManager->IsIncurBurnedEffect()) {
        BuffManager->BurnedEffect(tick);
    }
    if (BuffManager->IsIncurPoisonedEffect()) {
        BuffManager->PoisonedEffect(tick);
    }
}

void AIUnitBase::PlayerSpecialAttackObserver() {
    const bool isSpecialAttack = PlayerManager::Instance()->IsSpecialAttackProcess();
    // Both being equal means nothing has changed, so the code below runs only when a special
    // attack begins or ends.
    if (isSpecialAttack == _isPause) {
        return;
    }
    if (isSpecialAttack) {
        Pause();
        return;
    }
    // A hidden unit is resumed without a reset, so it goes on with what it was doing.
    if (!_isHide) {
        ResetAfterSpecialAttack();
    }
    Play();
}

// Makes the unit start over from idle: attacks and their shots go first, then movement and the
// state handler's knowledge, and the state changes last. Without a mover, the interval and the
// state handler are left alone.
void AIUnitBase::ResetAfterSpecialAttack() {
    CancelAttacks();
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->DropShots();
    }
    _fireIntervalTimer = 0;
    if (_moveHandler) {
        _moveHandler->CancelMove();
        Animator->SetBool(AIUnitConst::IsMove, false);
        StartInterval();
        _stateHandler->Initialize(this);
    }
    SetMotion(Motion::Idle);
    ChangeState(State::Stay);
}

} // namespace Quor
