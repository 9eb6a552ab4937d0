/*
 * Works out where a move should end. A pattern or an attack supplies an angle and a distance,
 * GetJumpablePosition turns them into a point, and the checks against walls and obstacles pull
 * that point back until the unit fits there. Staying put is expressed by returning the unit's own
 * position, which StartPattern then recognises as an arrival. The angles to the target need a
 * target, so the callers check for one before they ask.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/headings.h"
#include "battle/ai/moves/ai_unit_move.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "network/server_utility.h"

#include <cmath>

namespace Quor {

using AIUnitConst::MovePattern;

namespace {

// With steps of ProbeStepDegrees, 36 probes of 10 degrees go round the full circle once.
constexpr int CheckDirectionCount = 36;
constexpr float QuarterTurnDegrees = 90;

} // namespace

LayerMask IAIUnitMove::WallLayers() {
    static const LayerMask walls = Layers::Mask({BattleLayers::Wall});
    return walls;
}

void IAIUnitMove::StartPattern() {
    BeginMove();
    // The mover sets the position itself from here on, so the agent must not walk the unit
    // meanwhile.
    SetAgentStopped(true);
    if (_unit->MovePattern == MovePattern::Random) {
        _targetPosition = GetRandomPosition();
    } else if (_unit->MovePattern == MovePattern::Approach && _target) {
        _targetPosition = GetApporachPosition();
    } else if (_unit->MovePattern == MovePattern::Leave && _target) {
        _targetPosition = GetLeavePosition();
    } else {
        _targetPosition = Position();
    }
    // A destination within arrival distance ends the move before it begins; a jump then does not
    // take off.
    _isStop = IsArrived(_targetPosition);
}

Vector3 IAIUnitMove::GetRandomPosition() {
    // Kept in the member because IsReadyToAttack holds a dive to this distance before it may stop
    // to attack.
    _randomMoveDistance = GetRandomMoveDistance();
    return GetJumpablePosition(GetRandomDeg(_randomMoveDistance), _randomMoveDistance);
}

// Never goes past the distance to be kept. With the target 8 away and 3 to keep, 5 are left, so a
// drawn distance of 7 is cut to 5 and one of 4 stands.
Vector3 IAIUnitMove::GetApporachPosition() {
    const float distance = GetApproachDistance();
    if (distance <= 0) {
        return Position();
    }
    return GetJumpablePosition(GetDegToTarget(), std::min(GetRandomMoveDistance(), distance));
}

Vector3 IAIUnitMove::GetLeavePosition() {
    const float deg = GetRandomOppositeDeg();
    return GetJumpablePosition(deg, GetRandomMoveDistance());
}

Vector3 IAIUnitMove::GetTargetPosition() {
    float distance = _target ? GetApproachDistance() : 0;
    const float range = ThousandthRateToFloat(_unit->Weapon.AttackRange());
    if (_unit->Weapon.IsValid() && distance > range) {
        // With a range of 6 and 9 left to cover, the unit goes between 3 and 6.
        distance = Random::Range(range / 2, range);
    }
    return distance > 0 ? GetJumpablePosition(GetDegToTarget(), distance) : Position();
}

// Draws the distance to be kept anew first, so two calls can give different results. The result is
// negative when the unit is already closer than that.
float IAIUnitMove::GetApproachDistance() const {
    CheckUpdateSustainDistance();
    return Distance(Position(), _target->Position()) - _unit->RandomSustainDistance;
}

void IAIUnitMove::CheckUpdateSustainDistance() const {
    const MasterData::Character& character = _unit->Character;
    // A maximum of 0 leaves the unit's present distance untouched. Otherwise the new one is
    // written to the unit, where the stop tests read it too.
    if (character.SustainDistanceMax() >= 1) {
        _unit->RandomSustainDistance = Random::Range(ThousandthRateToFloat(character.SustainDistanceMin()),
                                                     ThousandthRateToFloat(character.SustainDistanceMax()));
    }
}

// The order matters: the limit to one axis moves the point, so it has to come before the check
// against walls. Obstacles are crossed on the way and count only at the landing; if something is
// in the way there, the point is pulled back a second time, now from the spot that the walls
// allowed.
Vector3 IAIUnitMove::GetJumpablePosition(float deg, float distance) {
    const Vector3 from = Position();
    const CapsuleColliderInfo& capsule = _unit->CapsuleColliderInfo;
    Vector3 landing = MathUtility::GetPositionByXZ(from, deg, distance);
    if (IsLimitMoveDirection()) {
        landing = GetLimitMoveDirectionPosition(true, landing);
    }
    landing = BattleManager::GetObstacleCheckedPosition(from, landing, capsule, false, WallLayers());

    const std::vector<int>& ownKind = BattleManager::GetUnitLayerList(_unit->Type);
    if (!BattleManager::IsOverlapObstacle(landing, capsule, ownKind)) {
        return landing;
    }
    return BattleManager::GetObstacleCheckedPosition(from, landing, capsule, false, 0, ownKind);
}

Vector3 IAIUnitMove::GetDegPosition(Vector3 from, float deg, float distance, LayerMask overrideLayerMask) const {
    const Vector3 to = MathUtility::GetPositionByXZ(from, deg, distance);
    return BattleManager::GetObstacleCheckedPosition(from, to, _unit->CapsuleColliderInfo, false, overrideLayerMask);
}

float IAIUnitMove::GetRandomMoveDistance() const {
    return Random::Range(_unit->MoveDistanceMin, _unit->MoveDistanceMax);
}

float IAIUnitMove::GetDegToTarget() const {
    return MathUtility::GetDegreeByXZ(Position(), _target->Position());
}

// With the target at 30 degrees the result lies between 120 and 300. It is not wrapped, so a
// target at 170 can give as much as 440.
float IAIUnitMove::GetRandomOppositeDeg() const {
    return GetDegToTarget() + HalfTurnDegrees + Random::Range(-QuarterTurnDegrees, QuarterTurnDegrees);
}

float IAIUnitMove::GetRandomDeg(float moveDistance) const {
    Vector3 first = MathUtility::RandomDirectionVector();
    float step = Utility::LotteryBool() ? ProbeStepDegrees : -ProbeStepDegrees;
    if (IsLeaveFamiliarDistance()) {
        // A familiar that has strayed starts near the way to the player, and searches towards it.
        const auto fan = static_cast<float>(MasterUtility::GetConstInt("random_move_direction"));
        const float offset = Random::Range(-fan, fan);
        first = MathUtility::GetVectorXZByAngle2(MathUtility::GetDegreeByXZ(Position(), GetPlayerPosition()) + offset);
        // Degrees run from +x to +z but a positive yaw turns the other way, so the sign of the
        // offset leads back to the player. An offset of 20 is probed at 20, 10, 0 and then -10
        // degrees from the way to the player.
        step = offset > 0 ? ProbeStepDegrees : -ProbeStepDegrees;
    }
    // Only a unit on the ground that moves by Path has to treat obstacles as blocking here.
    const bool crossesObstacles = _unit->IsFly || _unit->MoveType != AIUnitConst::MoveType::Path;
    const LayerMask blockers = BattleManager::GetObstacleLayerMask(crossesObstacles);
    return MathUtility::GetDegreeByXZ(FindFreeDirection(first, step, moveDistance, blockers));
}

// The first probe that meets nothing wins, so directions near `first` are preferred. If all are
// blocked, the one with the longest way before the hit is taken, and the earliest among equals.
Vector3 IAIUnitMove::FindFreeDirection(Vector3 first, float stepDegrees, float distance, LayerMask blockers) const {
    const Shape body = Shape::Sphere(Position(), _unit->CapsuleColliderInfo.Radius);
    Vector3 freest;
    float longest = 0;
    for (int probe = 0; probe < CheckDirectionCount; ++probe) {
        const Vector3 direction = Headings::Yawed(first, stepDegrees * static_cast<float>(probe));
        const CastHit hit = Physics::Cast(body, direction, distance, blockers);
        if (!hit) {
            return direction;
        }
        if (hit.Distance > longest) {
            longest = hit.Distance;
            freest = direction;
        }
    }
    return freest;
}

bool IAIUnitMove::IsLimitMoveDirection() const {
    return ServerUtility::IntToBool(_unit->Character.MoveDirection());
}

Vector3 IAIUnitMove::GetLimitMoveDirectionPosition(bool isChangeDirection, Vector3 pos) {
    const Vector3 position = Position();
    if (isChangeDirection) {
        // The longer side decides: an offset of 4 in x and 3 in z keeps x and drops z. The choice
        // stays in the member, so later calls without a change hold to the same axis. A tie goes
        // to z.
        _isHorizontal = std::abs(pos.x - position.x) > std::abs(pos.z - position.z);
    }
    return _isHorizontal ? position.WithX(pos.x) : position.WithZ(pos.z);
}

Vector3 IAIUnitMove::GetPlayerPosition() const {
    return PlayerManager::Instance()->GetPlayer()->GetNode()->Position();
}

bool IAIUnitMove::IsLeaveFamiliarDistance() const {
    return _unit->Type == UnitType::Familiar && Distance(Position(), GetPlayerPosition()) > _familiarDistance;
}

} // namespace Quor
