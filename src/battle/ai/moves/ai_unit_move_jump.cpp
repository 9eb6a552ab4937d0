/*
 * Moves units through the air along an arc, for plain hops and for the leap of an attack. The
 * start position is set from TakeOff to Land and marks a unit in flight. A hop is timed and takes
 * its destination from the unit's pattern; a leap is measured by the distance covered and signals
 * its landing.
 */
#include "battle/ai/moves/ai_unit_move_jump.h"

#include "base/numeric.h"
#include "battle/ai/ai_unit_base.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/transform_extensions.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/constants.h"
#include "protocol/shot_directions.h"

namespace Quor {

void AIUnitMoveArc::TakeOff() {
    _startPosition = Position();
}

void AIUnitMoveArc::Fly(float progress, float height) {
    // Throws when TakeOff has not been called.
    const Vector3 start = _startPosition.value();
    // The two middle points are raised to `height` as an absolute y. With both ends at 0 and a
    // height of 4, the unit is at 3 halfway.
    TransformExtension::MoveJump(_transform, start, start.WithY(height), _targetPosition.WithY(height), _targetPosition,
                                 progress);
    _moveDirection = (_targetPosition - start).Normalized();
    UpdateHeading();
}

// Sets the unit exactly on the goal, as the last progress may be past 1. Clearing the start keeps
// a later CancelMove from landing again.
void AIUnitMoveArc::Land() {
    WarpTo(_targetPosition);
    _startPosition.reset();
    _isStop = true;
}

void AIUnitMoveArc::CancelMove() {
    if (_startPosition) {
        Land();
    }
    IAIUnitMove::CancelMove();
}

void AIUnitMoveJump::StartMove() {
    _moveTime = 0;
    StartPattern();
    if (!_isStop) {
        TakeOff();
    }
}

void AIUnitMoveJump::Update() {
    if (!CanUpdate()) {
        return;
    }
    // Here the speed is a share of the hop per second: 2000 gives 2, so the hop is over in half a
    // second.
    _moveTime += ThousandthRateToFloat(_unit->Character.MoveSpeed()) * Time::Delta();
    Fly(_moveTime, ThousandthRateToFloat(_unit->Character.ValA()));
    if (_moveTime >= 1) {
        Land();
    }
    ShowMotion();
}

bool AIUnitMoveJumpTread::StartJumpTreadAttackMove(const std::function<Vector3()>& makeMoveDirection) {
    const auto heading = _unit->Weapon.AttackHeading();
    const bool isAimed = heading == LocalGameConstants::AttackDirection::TargetDirection;
    _targetPosition = isAimed ? GetTargetPosition() : FindLandingPoint(makeMoveDirection);
    _distance = Distance(Position(), _targetPosition);
    // Turned away before anything is reset, and this also keeps `_distance` from being zero when
    // UpdateJumpTreadAttack divides by it.
    if (Approximately(_distance, 0)) {
        return false;
    }
    BeginMove();
    TakeOff();
    return true;
}

/// The unit's own position when no try gets it farther than its size.
Vector3 AIUnitMoveJumpTread::FindLandingPoint(const std::function<Vector3()>& makeMoveDirection) {
    const int tries = std::max(MasterUtility::GetConstInt("jump_trial_times"), 1);
    const float size = ThousandthRateToFloat(_unit->Character.IngameScale());
    for (int i = 0; i < tries; ++i) {
        const Vector3 landing = GetSpecificDirectionPosition(makeMoveDirection());
        if (Distance(Position(), landing) > size) {
            return landing;
        }
    }
    return Position();
}

Vector3 AIUnitMoveJumpTread::GetSpecificDirectionPosition(Vector3 direction) {
    const float range = ThousandthRateToFloat(_unit->Weapon.AttackRange());
    // A range of 6 gives a leap of 3 to 6, from which the distance to be kept is then taken off.
    const Vector3 way = direction.Normalized() * Random::Range(range / 2, range);
    CheckUpdateSustainDistance();
    const float distance = way.Length() - _unit->RandomSustainDistance;
    return distance > 0 ? GetJumpablePosition(MathUtility::GetDegreeByXZ(way), distance) : Position();
}

void AIUnitMoveJumpTread::UpdateJumpTreadAttack(float moveSpeed) {
    Fly(_movedDistance / _distance, ThousandthRateToFloat(_unit->Weapon.ValueA()));
    _movedDistance += moveSpeed * Time::Delta();
    if (_movedDistance >= _distance) {
        Land();
        // Sent after the landing, so listeners find the unit on the ground and stopped.
        _finishedJumpAttackSubject.Send();
    }
}

} // namespace Quor
