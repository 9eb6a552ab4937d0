/*
 * Walks a unit step by step towards an intermediate point that a path query or a move pattern
 * supplies. StartMove chooses the first goal by the pattern; Update then refreshes the goal, turns
 * the heading and takes one step per frame until _isStop is set. _targetPosition is the point the
 * next step aims at, while _arrivalPosition is the end of a whole leg or flight, and steering
 * keeps replacing the former on the way to the latter. Random walking and the familiar's pattern
 * share the leg code and its remaining corner distance.
 */
#include "battle/ai/moves/ai_unit_move_walk.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/ai/headings.h"
#include "battle/flow/battle_manager.h"
#include "engine/loop/random.h"
#include "engine/navigation/nav_surface.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/rates.h"

#include <cmath>

namespace Quor {

using AIUnitConst::MovePattern;

void AIUnitMoveWalk::Initialize(Ref<AIUnitBase> unit) {
    IAIUnitMove::Initialize(unit);
    _targetPosition = _arrivalPosition = Position();
    if (unit->Type == UnitType::Familiar) {
        unit->SetFamiliarMoveSpeed(false);
    }
}

void AIUnitMoveWalk::StartMove() {
    BeginMove();
    SetAgentStopped(false);
    StartWalk();
}

void AIUnitMoveWalk::StartWalk() {
    switch (_unit->MovePattern) {
    case MovePattern::Approach:
        StartApproach();
        break;
    case MovePattern::Leave:
        StartLeave();
        break;
    case MovePattern::Random:
        StartRandom();
        break;
    // Nothing to prepare, as UpdateBeside works out its goal afresh in each frame.
    case MovePattern::Beside:
        break;
    case MovePattern::FamiliarBeside:
        StartFamiliarBeside();
        break;
    }
}

void AIUnitMoveWalk::Update() {
    if (!CanUpdate()) {
        return;
    }
    // A frame without a walk still passes on the stop flag and the motion below, so neither lags
    // behind the unit's state.
    if (!IsChangeStayState()) {
        UpdateWalk();
    }
    SetAgentStopped(IsStopped());
    ShowMotion();
}

void AIUnitMoveWalk::UpdateWalk() {
    switch (_unit->MovePattern) {
    case MovePattern::Approach:
        UpdateApproach();
        break;
    case MovePattern::Leave:
        UpdateLeave();
        break;
    case MovePattern::Random:
        UpdateRandom();
        break;
    case MovePattern::Beside:
        UpdateBeside();
        break;
    case MovePattern::FamiliarBeside:
        UpdateFamiliarBeside();
        break;
    }
}

// Without a target nothing is set here, and UpdateApproach stops the unit on its first frame.
void AIUnitMoveWalk::StartApproach() {
    if (_target) {
        SetOutFor(_target->Position());
        CheckUpdateSustainDistance();
    }
}

void AIUnitMoveWalk::UpdateApproach() {
    if (!_target || IsAbsoluteDistance()) {
        _isStop = true;
        return;
    }
    UpdateDestination(_target->Position());
    // A shield bearer walks where it faces rather than at the path's corner. That would take a
    // unit with limited directions off its axes, so such a unit uses the ordinary branch.
    if (_unit->CanGuardByShield() && !IsLimitMoveDirection()) {
        UpdateShieldApproach();
    } else {
        HeadForTarget();
        WalkTowards(_targetPosition);
    }
    _limitMoveDistance += Step();
}

void AIUnitMoveWalk::UpdateShieldApproach() {
    _moveDirection = TurnedTowardsTarget();
    // The turn is asked for again after this call, so the step follows the facing that
    // UpdateHeading leaves.
    UpdateHeading();
    // Its facing lags behind the path, and may point into a rock.
    const Vector3 ahead = Position() + TurnedTowardsTarget() * Step();
    WalkTowards(BattleManager::GetObstacleCheckedPosition(Position(), ahead, _unit->CapsuleColliderInfo));
}

/// The unit's facing, turned as far towards its way as its shield allows in a frame.
Vector3 AIUnitMoveWalk::TurnedTowardsTarget() const {
    // Only a share of the angle is turned, which makes the facing trail behind a target that moves
    // sideways. With an angle of 90 and a share of 0.1, the result is yawed by 9; the sign of the
    // angle decides the side.
    const Vector3 forward = _transform->Forward();
    const float angle = SignedAngle(forward, _targetPosition - Position(), Vector3::Up);
    return Headings::Yawed(forward, angle * Headings::ShareOfTurn(_unit->ShieldInfo.TurnAroundSpeed));
}

void AIUnitMoveWalk::StartLeave() {
    if (!_target) {
        return;
    }
    const Vector3 refuge = GetDegPosition(Position(), GetRandomOppositeDeg(), Far, WallLayers());
    const float scatter = MasterUtility::GetConstRate("ai_leave_random_size");
    const Vector3 direction = MathUtility::RandomDirectionVector();
    // The square root spreads the goals evenly over the disc instead of crowding its centre. A
    // draw of 0.25 gives half the radius, and a quarter of the area does lie within half the
    // radius.
    const Vector3 goal = refuge + direction * (scatter * std::sqrt(Random::Value()));
    // The scattered goal may have landed behind an obstacle. UpdateLeave ends only on arrival, so
    // the point has to be one that the unit can get to.
    _arrivalPosition = BattleManager::GetObstacleCheckedPosition(Position(), goal, _unit->CapsuleColliderInfo, false);
    SetOutFor(_arrivalPosition);
}

void AIUnitMoveWalk::UpdateLeave() {
    if (IsArrived(_arrivalPosition)) {
        _isStop = true;
        return;
    }
    UpdateDestination(_arrivalPosition);
    HeadForTarget();
    WalkTowards(_targetPosition);
}

void AIUnitMoveWalk::StartRandom() {
    if (HasRandomCornerSetting()) {
        // A familiar that has strayed takes a leg long enough to bring it back. Units without a
        // corner setting leave the rest at 0, so the leg is chosen by MoveDistanceMin instead.
        _restRandomCornerDistance = IsLeaveFamiliarDistance() ? GetToPlayerDistance() : GetRandomCornerDistance();
    }
    const Leg leg = ChooseLeg(_restRandomCornerDistance != 0 ? _restRandomCornerDistance : _unit->MoveDistanceMin);
    _randomDeg = leg.Deg;
    _targetPosition = _arrivalPosition = leg.End;
    // May replace _targetPosition with the first corner of the path, while _arrivalPosition keeps
    // the end of the leg. The axis limit comes afterwards because it has to apply to the point
    // really walked to.
    SetDestinationRandom(leg.End);
    LimitTargetPosition();
    CheckPath();
}

AIUnitMoveWalk::Leg AIUnitMoveWalk::ChooseLeg(float freeDistance) const {
    const float deg = GetRandomDeg(freeDistance);
    return {deg, GetDegPosition(Position(), deg, Far, WallLayers())};
}

void AIUnitMoveWalk::UpdateRandom() {
    TurnCornerIfDue();
    WalkLeg();
}

// The next leg starts once the corner distance is used up, even if the end of the current one is
// still far off. With 0.05 left and a step of 0.08 the rest falls to -0.03, and the next frame
// turns; the overshoot is not carried over.
void AIUnitMoveWalk::TurnCornerIfDue() {
    if (HasRandomCornerSetting() && _restRandomCornerDistance <= 0) {
        StartRandom();
    }
}

void AIUnitMoveWalk::WalkLeg() {
    UpdateDestination(_arrivalPosition);
    HeadForTarget();
    // No heading means there is nowhere left to go. A stop that was set earlier is kept, not
    // cleared by a valid heading.
    _isStop = _isStop || _moveDirection == Vector3::Zero;
    WalkTowards(_targetPosition);
    if (HasRandomCornerSetting()) {
        _restRandomCornerDistance -= Step();
    }
}

void AIUnitMoveWalk::UpdateBeside() {
    // The goal lies far beyond the player on the level line through both, so the unit does not
    // slow to a halt at the player's feet but goes on until an obstacle limits it.
    const Vector3 beyondPlayer = Position() + (GetPlayerPosition() - Position()).WithY(0).Normalized() * Far;
    _targetPosition =
        BattleManager::GetObstacleCheckedPosition(Position(), beyondPlayer, _unit->CapsuleColliderInfo, false);
    FollowPath(_targetPosition);
    HeadForTarget();
    WalkTowards(_targetPosition);
}

void AIUnitMoveWalk::StartFamiliarBeside() {
    if (IsNearPlayer()) {
        _unit->SetFamiliarMoveSpeed(_unit->IsTargetAlive());
        StartRandom();
    } else {
        FollowPlayer();
    }
}

// The order of the branches matters: a leg under way is finished first, then a living target ends
// the move once the minimum distance is walked. Only after that does the distance to the player
// decide between wandering and following.
void AIUnitMoveWalk::UpdateFamiliarBeside() {
    if (HasRandomCornerSetting() && _restRandomCornerDistance > 0) {
        UpdateRandom();
    } else if (_unit->IsTargetAlive() && _movedDistance >= _unit->MoveDistanceMin) {
        _isStop = true;
    } else if (IsNearPlayer()) {
        _unit->SetFamiliarMoveSpeed(_unit->IsTargetAlive());
        UpdateRandom();
    } else {
        FollowPlayer();
    }
}

// The shortest leg is added as a margin. With a familiar distance of 3 and a RandomCornerMin of
// 1500, the player counts as near below 4.5.
bool AIUnitMoveWalk::IsNearPlayer() const {
    const float shortestLeg = ThousandthRateToFloat(_unit->Character.RandomCornerMin());
    return Distance(Position(), GetPlayerPosition()) < _familiarDistance + shortestLeg;
}

// Also called from StartFamiliarBeside, so a familiar that starts far away takes its first step
// within StartMove.
void AIUnitMoveWalk::FollowPlayer() {
    _unit->SetFamiliarMoveSpeed(true);
    if (_unit->IsTargetAlive()) {
        UpdateRandom();
    } else {
        UpdateBeside();
    }
}

void AIUnitMoveWalk::SetOutFor(Vector3 destination) {
    // If no corner is found, the unit heads straight for the destination.
    _targetPosition = Steer(destination).value_or(destination);
    LimitTargetPosition();
    CheckPath();
}

void AIUnitMoveWalk::LimitTargetPosition() {
    if (IsLimitMoveDirection()) {
        _targetPosition = GetLimitMoveDirectionPosition(true, _targetPosition);
    }
}

// Checks the point that was finally chosen, so it has to run after LimitTargetPosition. The path
// found here does not steer the unit.
void AIUnitMoveWalk::CheckPath() {
    Navigation::FindPath(_targetPosition, Position(), AllNavAreas, _navMeshPath);
    _isNavCompletePath = _navMeshPath.Status == NavPathStatus::Complete;
}

void AIUnitMoveWalk::UpdateDestination(Vector3 pos) {
    if (!IsLimitMoveDirection()) {
        SetDestinationRandom(pos);
        return;
    }
    // A unit on limited axes picks a new point only when it still stands where it was a frame ago.
    // With a MoveDistanceMin of 2, a standstill after 2.3 of approach passes true for the change
    // of axis and restarts the count, while one after 1.2 passes false.
    if (IsArrived(_beforePosition)) {
        const bool changesAxis = _limitMoveDistance >= _unit->MoveDistanceMin;
        if (changesAxis) {
            _limitMoveDistance = 0;
        }
        if (const auto corner = Steer(pos)) {
            _targetPosition = GetLimitMoveDirectionPosition(changesAxis, *corner);
        }
    }
    _beforePosition = Position();
}

void AIUnitMoveWalk::SetDestinationRandom(Vector3 pos) {
    if (GoesStraight()) {
        _targetPosition = pos;
    } else {
        FollowPath(pos);
    }
}

void AIUnitMoveWalk::FollowPath(Vector3 pos) {
    const std::optional<Vector3> corner = Steer(pos);
    // A corner at the unit's own place would give no direction, so the previous target stays in
    // force.
    if (corner && !Approximately(*corner, Position())) {
        _targetPosition = *corner;
    }
}

void AIUnitMoveWalk::WalkTowards(Vector3 point) {
    _transform->SetPosition(MoveTowards(Position(), point, Step()));
    _movedDistance += Step();
}

bool AIUnitMoveWalk::HasRandomCornerSetting() const {
    return _unit->Character.RandomCornerMax() > 0;
}

float AIUnitMoveWalk::GetRandomCornerDistance() const {
    return Random::Range(ThousandthRateToFloat(_unit->Character.RandomCornerMin()),
                         ThousandthRateToFloat(_unit->Character.RandomCornerMax()));
}

// The random part lets the leg end at varying places short of the player. At a distance of 8 with
// a draw of 2 the leg is 6; a result below MoveDistanceMin is raised to it.
float AIUnitMoveWalk::GetToPlayerDistance() const {
    const float way = Distance(Position(), GetPlayerPosition()) - Random::Range(0.0F, _familiarDistance);
    return std::max(way, _unit->MoveDistanceMin);
}

} // namespace Quor
