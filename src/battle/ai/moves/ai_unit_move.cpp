/*
 * Holds what the ways of moving have in common: choosing a mover for a move type, tying it to its
 * unit, and deciding when a move is over. A move opens with BeginMove, which clears the stop flag
 * and the distance covered; the movers then add to that distance, and the stop tests read it and
 * raise the flag. A test that fails later does not lower the flag again. Initialize has to run
 * first, since the helpers use the unit and its node without a check.
 */
#include "battle/ai/moves/ai_unit_move.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/ai/headings.h"
#include "battle/ai/moves/ai_unit_move_dive.h"
#include "battle/ai/moves/ai_unit_move_jump.h"
#include "battle/ai/moves/ai_unit_move_walk.h"
#include "battle/ai/moves/ai_unit_move_warp.h"
#include "battle/units/player_manager.h"
#include "engine/loop/time.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/nav_surface.h"
#include "engine/physics/collider.h"
#include "engine/physics/contacts.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/rates.h"
#include "network/server_utility.h"

namespace Quor {

using AIUnitConst::MovePattern;
using AIUnitConst::MoveType;

namespace {

// Squared, because it is compared with squared lengths: 0.01 stands for a distance of 0.1.
constexpr float SqrArrivalDistance = 0.01F;
/// After this long without progress a unit counts as arrived.
constexpr float StuckSeconds = 0.08F;

/// The stop tests compare whole units.
float WholeUnits(int thousandths) {
    return static_cast<float>(ThousandthRate(thousandths));
}

} // namespace

// Move types without a case of their own, such as Path, walk.
Owned<IAIUnitMove> IAIUnitMove::Create(MoveType moveType) {
    switch (moveType) {
    case MoveType::Jump:
        return New<AIUnitMoveJump>();
    case MoveType::Warp:
        return New<AIUnitMoveWarp>();
    case MoveType::Stay:
        return nullptr;
    case MoveType::Dive:
        return New<AIUnitMoveDive>();
    case MoveType::Reflect:
        return New<AIUnitMoveReflect>();
    default:
        return New<AIUnitMoveWalk>();
    }
}

// Takes the agent and the target over from the unit, so both have to be in place there beforehand.
// Either may be null.
void IAIUnitMove::Initialize(Ref<AIUnitBase> unit) {
    _unit = unit;
    _transform = unit->GetNode();
    _agent = unit->Agent;
    _target = unit->TargetObject();
    _familiarDistance = MasterUtility::GetConstRate("familiar_distance");
    if (_agent) {
        // The complement leaves a unit on the ground all areas but NotFly.
        _agent->AreaMask = unit->IsFly ? AllNavAreas : ~Navigation::AreaMask("NotFly");
    }
}

Vector3 IAIUnitMove::Position() const {
    return _transform->Position();
}

float IAIUnitMove::Step() const {
    return _unit->MoveSpeed * Time::Delta();
}

void IAIUnitMove::BeginMove() {
    _isStop = false;
    _movedDistance = 0;
}

// Asks the virtual IsStopped, not `_isStop`: a dive that has been told to stop underground must go
// on updating until it has come up.
bool IAIUnitMove::CanUpdate() const {
    return !IsStopped() && !PlayerManager::Instance()->IsAllDead();
}

void IAIUnitMove::ShowMotion() const {
    _unit->SetMotion(IsStopped() ? Motion::MoveEnd : Motion::MoveStart);
}

void IAIUnitMove::HeadForTarget() {
    _moveDirection = (_targetPosition - Position()).Normalized();
    UpdateHeading();
}

void IAIUnitMove::UpdateHeading() const {
    if (!_unit->CanChangeHeading()) {
        return;
    }
    const MoveHeading heading = _unit->Character.MoveHeading();
    switch (heading) {
    case MoveHeading::MoveDirection:
        Headings::FaceAlong(_transform, _moveDirection);
        break;
    case MoveHeading::TargetDirection:
        _unit->FaceNearestTarget();
        break;
    default:
        // The remaining headings name a side of the screen. One that names none leaves the unit
        // facing as it did.
        Headings::FaceScreenSide(_transform, heading);
    }
}

void IAIUnitMove::SetAgentStopped(bool isStopped) const {
    if (_agent) {
        _agent->IsStopped = isStopped;
    }
}

// Although const, this changes where the agent is going.
std::optional<Vector3> IAIUnitMove::Steer(Vector3 destination) const {
    if (!_agent || !_agent->SetDestination(destination)) {
        return std::nullopt;
    }
    return _agent->SteeringTarget();
}

void IAIUnitMove::WarpTo(Vector3 position) const {
    if (_agent) {
        _agent->Warp(position);
    } else {
        _transform->SetPosition(position);
    }
}

// A unit without a valid weapon, or one set to continue its move, is exempt from the tests that
// ask this first.
bool IAIUnitMove::CanStopSetting() const {
    return _unit->Weapon.IsValid() && !ServerUtility::IntToBool(_unit->Character.IsContinueMove());
}

// The result tells whether the test holds now; `_isStop` may already be true from an earlier test
// when this returns false.
bool IAIUnitMove::IsAbsoluteDistance() {
    const bool holds =
        CanStopSetting() && _target && Distance(Position(), _target->Position()) <= _unit->AbsoluteDistance;
    _isStop = _isStop || holds;
    return holds;
}

bool IAIUnitMove::IsChangeStayState() {
    // CanStopSetting comes before the enemy's tests because they read the weapon's range, which
    // needs a valid weapon.
    const bool holds = _unit->Type == UnitType::Enemy && CanStopSetting() && IsChangeStayStateForEnemy();
    _isStop = _isStop || holds;
    return holds;
}

// The end of a partial path and the maximum distance end the move even without a target. The tests
// after them measure the distance to the target and need one.
bool IAIUnitMove::IsChangeStayStateForEnemy() const {
    if (IsAtEndOfPartialPath() || _movedDistance >= WholeUnits(_unit->Character.MoveDistanceMax())) {
        return true;
    }
    if (!_target) {
        return false;
    }
    const float distance = Distance(Position(), _target->Position());
    // Only an approaching unit with a distance to keep stops for being close enough. With a
    // RandomSustainDistance of 0 it goes on until it can attack or another limit ends the move.
    const bool keepsDistance = _unit->MoveType != MoveType::Reflect && _unit->MovePattern == MovePattern::Approach &&
                               _unit->RandomSustainDistance > 0;
    return (keepsDistance && distance <= _unit->RandomSustainDistance) || IsReadyToAttack(distance);
}

bool IAIUnitMove::IsChangeStayStateForFamiliar() {
    const bool isNear = Distance(Position(), GetPlayerPosition()) < _familiarDistance;
    _isStop = _isStop || isNear;
    return isNear;
}

// A partial path ends at the nearest point that the agent could plan to, so its last corner is the
// end of the move. `_isNavCompletePath` starts out true, which switches this off for movers that
// do not set it.
bool IAIUnitMove::IsAtEndOfPartialPath() const {
    if (_isNavCompletePath || !_agent) {
        return false;
    }
    const std::vector<Vector3>& corners = _agent->Path().Corners;
    return !corners.empty() && (corners.back() - Position()).LengthSquared() <= SqrArrivalDistance;
}

// A dive must also cover the distance that GetRandomPosition drew. Where none was drawn it is 0
// and asks for nothing more. The raycast stands last, so it is made only when the cheaper
// conditions hold.
bool IAIUnitMove::IsReadyToAttack(float targetDistance) const {
    const bool isInRange = targetDistance <= ThousandthRateToFloat(_unit->Weapon.AttackRange());
    const bool hasMovedEnough = _movedDistance >= WholeUnits(_unit->Character.MoveDistanceMin()) &&
                                (_unit->MoveType != MoveType::Dive || _movedDistance >= _randomMoveDistance);
    return IsAttackIntervalFinish && isInRange && hasMovedEnough && !RaycastWithObstacle();
}

bool IAIUnitMove::RaycastWithObstacle() const {
    static const LayerMask obstacles = Layers::Mask({BattleLayers::Obstacle});
    return static_cast<bool>(Physics::Raycast(Position(), _target->Position() - Position(), Far, obstacles));
}

// Height is ignored. Call it once per frame and after the step: a second call in the same frame
// finds the position unchanged and counts the frame as one without progress.
bool IAIUnitMove::IsArrived(Vector3 targetPos) {
    const Vector3 position = Position();
    if ((position.XZ() - targetPos.XZ()).LengthSquared() <= SqrArrivalDistance) {
        _oldPosition = position;
        return true;
    }
    // While time stands still, neither the remembered position nor the stuck timer changes, so a
    // pause does not count as being stuck.
    if (Time::Scale() > 0) {
        const bool hasMoved = position.XZ() != std::exchange(_oldPosition, position).XZ();
        // One frame with movement starts the count again. At 60 frames a second, five still frames
        // make 0.083 seconds and pass the limit; four make 0.067 and do not.
        _stoppedSeconds = hasMoved ? 0 : _stoppedSeconds + Time::Delta();
    }
    if (_stoppedSeconds < StuckSeconds) {
        return false;
    }
    _stoppedSeconds = 0;
    return true;
}

Ref<Node> IAIUnitMove::CreateMoveTestObject() {
    if (_moveTestObject) {
        return _moveTestObject;
    }
    _moveTestObject = Node::Create("AIUnitTestMoveObject");
    _moveTestObject->SetLayer(Layers::Index("EnemyMoveObject"));
    // The copy takes its shape from the unit's capsule at the first call. Later changes to the
    // unit's collider do not reach it.
    const Ref<CapsuleCollider> model = _unit->Collider;
    const auto capsule = _moveTestObject->AddComponent<CapsuleCollider>();
    capsule->IsTrigger = model->IsTrigger;
    capsule->SetCenter(model->Center());
    capsule->SetRadius(model->Radius());
    capsule->SetHeight(model->Height());
    capsule->SetDirection(model->Direction());
    const auto body = _unit->GetComponent<RigidBody>();
    _moveTestObject->AddComponent<RigidBody>()->IsImmovable = body && body->IsImmovable;
    return _moveTestObject;
}

void IAIUnitMove::OnDestroy() {
    if (_moveTestObject) {
        _moveTestObject->Destroy();
    }
}

} // namespace Quor
