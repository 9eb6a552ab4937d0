/*
 * Runs a charge in phases, partly from Update and partly from coroutines. Update aims, waits for
 * the attack motion and calls SetAttack; StartAttackMove then moves the phase from Launch to
 * Charge, and the move handler's finished signal starts AfterAttackMotion, which sets Recover. The
 * area that hurts is rented as the charge starts and given up when it ends or is aborted. Clearing
 * IsAttack stops Update and also a start that is still waiting.
 */
#include "battle/ai/attacks/ai_unit_attack_rush.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/ai/moves/ai_unit_move_rush.h"
#include "battle/bullets/kinds/unit_rush_area_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/async/wait.h"
#include "framework/extensions/number_extensions.h"
#include "network/server_utility.h"
#include "protocol/shot_directions.h"

namespace Quor {

using LocalGameConstants::AttackDirection;

namespace {

// Used for both the warm-up and the rent, which have to name the same template for the warm-up to
// help.
constexpr std::string_view AreaName = "RushArea";
/// A unit whose body is this near a wall charges along it, not into it.
constexpr float AdjacentToWallJudgedDistance = 0.3F;

} // namespace

AIUnitAttackRush::AIUnitAttackRush() = default;
AIUnitAttackRush::~AIUnitAttackRush() = default;

void AIUnitAttackRush::Initialize(Ref<AIUnitBase> unit, const Setup& setup) {
    AIUnitAttackBase::Initialize(unit, setup);
    _moveHandler = New<AIUnitMoveRush>();
    _moveHandler->Initialize(unit);
    // This signal is the only way from Charge to Recover; Update itself never leaves the Charge
    // phase.
    _moveHandler->OnFinishedAttack().Subscribe(this, [this] { AfterAttackMotion(); });
    WarmUpPool(AreaName);
}

void AIUnitAttackRush::StartAttack() {
    AIUnitAttackBase::StartAttack();
    _phase = Phase::Aim;
}

void AIUnitAttackRush::Update() {
    if (!IsAttack || !CanAttackUpdate()) {
        return;
    }
    switch (_phase) {
    case Phase::Aim:
        // A unit in its damage motion keeps aiming, and winds up only once that motion is over.
        if (FollowTarget() && !_aiUnit->IsPlayingMotion(Motion::Damage)) {
            _phase = Phase::WindUp;
            PlayWindUpAnimation();
        }
        break;
    case Phase::WindUp:
        if (_aiUnit->IsPlayingMotion(Motion::Attack)) {
            // Set before SetAttack, because StartAttackMove may reach Charge within that call, and
            // a later assignment would put the phase back.
            _phase = Phase::Launch;
            SetAttack(_currentTarget);
        }
        break;
    case Phase::Launch:
        // Nothing to do here: StartAttackMove may still be waiting out its delay, and it sets the
        // next phase itself.
        break;
    case Phase::Charge:
        _moveHandler->UpdateRushAttack(ThousandthRateToFloat(_weapon.AmmoSpeed()));
        break;
    case Phase::Recover:
        // The unit keeps turning to its target, but losing the target or the free way ends the
        // attack here too.
        FollowTarget();
        break;
    }
}

/// Ends the attack when there is no free way to a target.
bool AIUnitAttackRush::FollowTarget() {
    _currentTarget = FindTarget();
    // Obstacles in the line of sight stop only units on the ground.
    if (!_currentTarget || (!_unit->IsFly && IsSightBlocked(_currentTarget, BattleTags::Obstacle))) {
        IsAttack = false;
        return false;
    }
    UpdateHeading();
    return true;
}

void AIUnitAttackRush::AttackTo(Ref<Node> target, bool isMultiAttack) {
    switch (_weapon.AttackHeading()) {
    case AttackDirection::TargetDirection:
    case AttackDirection::ForwardDirection:
        StartAttackMove(GetRushDirection(GetAttackDirection(target, isMultiAttack)));
        break;
    case AttackDirection::RandomDirection:
        StartAttackMove(_moveHandler->GetRandomDirection());
        break;
    default:
        StartAttackMove(GetAttackDirection(target, isMultiAttack));
    }
}

// Turns a charge into a near wall into one along it. Close to the right wall, the direction (0.8,
// 0, 0.6) has an approach of -0.8 and becomes (0, 0, 0.6).
Vector3 AIUnitAttackRush::GetRushDirection(Vector3 direction) const {
    struct Wall {
        float Gap;
        Vector3 InwardNormal;
    };
    const MapEdges map = BattleManager::GetMapSizePosition();
    const Vector3 position = _transform->Position();
    const Wall walls[] = {{map.Right - position.x, Vector3::Left},
                          {position.x - map.Left, Vector3::Right},
                          {map.Top - position.z, Vector3::Back},
                          {position.z - map.Bottom, Vector3::Forward}};
    for (const Wall& wall : walls) {
        // The gap is measured from the unit's centre, so the radius is added: a radius of 0.5
        // makes a wall near below 0.8.
        const bool isAdjacent = wall.Gap < _unit->CapsuleColliderInfo.Radius + AdjacentToWallJudgedDistance;
        const float approach = Dot(wall.InwardNormal, direction);
        // Straight into the wall, at -1, the projection would leave no direction at all, so the
        // charge is kept as it is. From 0 upwards it already runs along the wall or away from it.
        if (isAdjacent && approach > -1 && approach < 0) {
            return ProjectOnPlane(direction, wall.InwardNormal);
        }
    }
    return direction;
}

Task<> AIUnitAttackRush::StartAttackMove(Vector3 direction) {
    if (_weapon.ValueA() >= 1) {
        co_await Delay(ThousandthRateToFloat(_weapon.ValueA()), _attackLifetime.Token());
    }
    // AbortMove or a lost target may have ended the attack during the delay.
    if (!IsAttack) {
        co_return;
    }
    if (!_unit->CanAttack() || direction == Vector3::Zero) {
        IsAttack = false;
        co_return;
    }
    // The charge begins before the area is awaited, so the unit does not stand still while the
    // area loads.
    _phase = Phase::Charge;
    PlayAttackAnimation();
    _moveHandler->StartAttackMove(direction);
    co_await AddCollider();
}

Task<> AIUnitAttackRush::AddCollider() {
    const Ref<Node> object =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletTemplate, std::string(AreaName));
    _unitRushArea = object->GetComponent<UnitRushAreaBase>();
    _unitRushArea->InitializeRushArea(_unit, CopyBulletInfo(true));
    _unitRushArea->Play();
}

void AIUnitAttackRush::RemoveCollider() {
    // The member is emptied before the area is destroyed, so a repeated call finds nothing left to
    // do.
    if (const Ref<UnitRushAreaBase> area = std::exchange(_unitRushArea, nullptr)) {
        area->Destroy();
    }
}

void AIUnitAttackRush::AbortMove() {
    RemoveCollider();
    // With this cleared, Update no longer drives the move handler. The after-attack motion is not
    // played.
    IsAttack = false;
}

Task<> AIUnitAttackRush::AfterAttackMotion() {
    const auto finish = MakeFinishAction();
    // Taken before the wait, so that the check after it is about this attack and not a later one.
    const CancellationToken attack = _attackLifetime.Token();
    _phase = Phase::Recover;
    RemoveCollider();
    const std::optional<int> slot = GetAttackMotionIndex();
    // This motion is chosen by the weapon's slot itself, not by the pattern that Charge and Attack
    // use. A weapon outside the character's list skips it.
    if (ServerUtility::IntToBool(_weapon.AfterAnim()) && slot) {
        _aiUnit->SetMotion(Motion::AfterAttack, *slot);
        co_await _aiUnit->WaitWhileMotion(Motion::AfterAttack, true);
        attack.ThrowIfCancelled();
    }
    _aiUnit->SetIsEndAttack(true);
    co_await _aiUnit->WaitWhileMotion(Motion::Attack, false);
    finish();
}

} // namespace Quor
