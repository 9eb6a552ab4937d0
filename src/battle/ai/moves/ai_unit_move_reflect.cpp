/*
 * Walks in straight legs that turn at obstacles like a ball at a cushion. ChooseLeg draws a
 * direction, and on arrival Bounce mirrors it and plans the next leg.
 */
#include "base/numeric.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/moves/ai_unit_move_walk.h"
#include "battle/flow/battle_manager.h"
#include "engine/loop/random.h"
#include "engine/navigation/nav_surface.h"
#include "framework/utility/math_utility.h"

namespace Quor {

AIUnitMoveWalk::Leg AIUnitMoveReflect::ChooseLeg(float) const {
    const MasterData::Character& character = _unit->Character;
    const float compass = Random::Range(static_cast<float>(character.ValA()), static_cast<float>(character.ValB()));
    const float deg = MathUtility::ConvertClockwiseDegToVectorDeg(compass);
    return {deg, GetDegPosition(Position(), deg, Far, 0)};
}

bool AIUnitMoveReflect::GoesStraight() const {
    return _unit->IsFly;
}

void AIUnitMoveReflect::UpdateWalk() {
    TurnCornerIfDue();
    // After a bounce that finds no way, the unit does not walk in this frame.
    if (!IsArrived(_arrivalPosition) || Bounce()) {
        WalkLeg();
    }
}

/// False when there is no way along the new leg.
bool AIUnitMoveReflect::Bounce() {
    const Vector3 direction = MathUtility::GetVectorXZByAngle2(_randomDeg);
    const CastHit touched =
        BattleManager::CheckInvadeObstaclePosition(Position(), direction, _unit->CapsuleColliderInfo);
    // With nothing touched, the normal comes from the next obstacle ahead. If there is none it is
    // zero, and the direction stays the same.
    const Vector3 normal = touched ? touched.Normal : GetCollisionNormal(direction);
    // Rounding squares the surface to the axes: a normal of (-0.97, 0, 0.2) becomes (-1, 0, 0),
    // and a direction of (0.6, 0, 0.8) leaves as (-0.6, 0, 0.8).
    const Vector3 axisNormal{RoundHalfToEven(normal.x), 0, RoundHalfToEven(normal.z)};
    _randomDeg = MathUtility::GetDegreeByXZ(Reflect(direction, axisNormal));

    _arrivalPosition = GetDegPosition(touched ? _arrivalPosition : Position(), _randomDeg, Far, 0).WithY(0);
    // The angle and the arrival point have changed already when this fails, so the next bounce
    // starts from them.
    if (!Navigation::FindPath(Position(), _arrivalPosition, AllNavAreas, _navMeshPath)) {
        return false;
    }
    _targetPosition = _arrivalPosition;
    SetDestinationRandom(_arrivalPosition);
    LimitTargetPosition();
    return true;
}

Vector3 AIUnitMoveReflect::GetCollisionNormal(Vector3 moveDirection) const {
    CastHit hit;
    BattleManager::IsHitObstacle(Position(), Position() + moveDirection * Far, _unit->CapsuleColliderInfo, hit);
    return hit ? hit.Normal : Vector3::Zero;
}

} // namespace Quor
