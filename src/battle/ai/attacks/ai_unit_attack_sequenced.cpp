/*
 * Turns the unit until its gates pass, then starts one wind-up whose end attacks or gives up.
 */
#include "battle/ai/attacks/ai_unit_attack_sequenced.h"

#include "battle/ai/ai_unit_base.h"

namespace Quor {

void AIUnitAttackSequenced::Update() {
    if (!IsAttack || !CanAttackUpdate()) {
        return;
    }
    UpdateHeading();
    if (PassesObstacleCheck(ChecksObstacles()) && !_isShoot && PassesChargeGate()) {
        _isShoot = true;
        PrepareShot();
        AttackSequence();
    }
}

Task<> AIUnitAttackSequenced::AttackSequence() {
    return AttackAfter(_aiUnit->AttackToDelayTime);
}

Task<> AIUnitAttackSequenced::AttackAfter(float delay) {
    // The target is read only after the wait, so it is whoever is nearest then; with nobody there,
    // clearing IsAttack ends the attack.
    co_await DelayWhileFree(delay, _attackLifetime.Token());
    if (const Ref<Node> target = _aiUnit->NearestTargetObject) {
        SetAttack(target);
    } else {
        IsAttack = false;
    }
}

} // namespace Quor
