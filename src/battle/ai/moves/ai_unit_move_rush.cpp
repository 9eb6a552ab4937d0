/*
 * Moves a unit straight ahead without an agent, both as its ordinary move and as a charging
 * attack. StartAttackMove sets a far goal, then Update or UpdateRushAttack takes the steps through
 * Advance, which keeps the unit out of obstacles.
 */
#include "battle/ai/moves/ai_unit_move_rush.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/flow/battle_manager.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"

namespace Quor {

namespace {

/// A charge aims at a point this far away.
constexpr float ChargeHorizon = 1000;

} // namespace

Vector3 AIUnitMoveRush::GetRandomDirection() const {
    return FindFreeDirection(MathUtility::RandomDirectionVector(), ProbeStepDegrees, _unit->MoveDistanceMin,
                             BattleManager::GetObstacleLayerMask(_unit->IsFly));
}

void AIUnitMoveRush::StartAttackMove(Vector3 moveDirection) {
    BeginMove();
    // Dropping y from the direction keeps the goal at the unit's own height.
    _targetPosition = Position() + moveDirection.WithY(0) * ChargeHorizon;
    if (IsLimitMoveDirection()) {
        _targetPosition = GetLimitMoveDirectionPosition(true, _targetPosition);
    }
}

void AIUnitMoveRush::Update() {
    using AIUnitConst::MovePattern;
    if (!CanUpdate()) {
        return;
    }
    if (!IsChangeStayState()) {
        const MovePattern pattern = _unit->MovePattern;
        // IsAbsoluteDistance is asked only when approaching, because it also ends the move.
        if (pattern == MovePattern::Random || (pattern == MovePattern::Approach && !IsAbsoluteDistance())) {
            Advance(Step(), _unit->CapsuleColliderInfo.ObstacleLayerMask);
        }
    }
    ShowMotion();
}

void AIUnitMoveRush::UpdateRushAttack(float moveSpeed) {
    // Touching these layers does not end the charge.
    static const LayerMask passable = Layers::Mask({BattleLayers::SpecialObstacle, BattleLayers::EnemyBullet, "Floor"});
    const bool isCollisionObstacle =
        Advance(moveSpeed * Time::Delta(), _unit->CapsuleColliderInfo.ObstacleLayerMask & ~passable);
    if (isCollisionObstacle || _movedDistance >= ThousandthRateToFloat(_unit->Weapon.AttackRange())) {
        _finishedAttackSubject.Send();
    }
}

// The hit test and the heading use the position before the step, so both come ahead of
// SetPosition. The whole step is counted even when an obstacle holds the unit back, so the
// distance is what was attempted, not what was gained.
bool AIUnitMoveRush::Advance(float step, LayerMask blockers) {
    const CapsuleColliderInfo& capsule = _unit->CapsuleColliderInfo;
    const Vector3 next = MoveTowards(Position(), _targetPosition, step);
    CastHit hit;
    const bool isBlocked = BattleManager::IsHitObstacle(Position(), next, capsule, hit, blockers);
    HeadForTarget();
    _transform->SetPosition(BattleManager::GetObstacleCheckedPosition(Position(), next, capsule));
    _movedDistance += step;
    return isBlocked;
}

} // namespace Quor
