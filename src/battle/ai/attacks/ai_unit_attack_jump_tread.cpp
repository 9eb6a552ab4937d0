/*
 * Runs a leap as three phases that Update steps through: aim, crouch until the attack motion
 * plays, then let the move handler carry the unit. The move handler's finished signal leads to
 * OnLanded, which ends the attack and plays the landing effect. IsAttack is the common switch:
 * once it is false, Update does nothing until the attack starts again.
 */
#include "battle/ai/attacks/ai_unit_attack_jump_tread.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/ai/moves/ai_unit_move_jump.h"
#include "battle/bullets/row_effects.h"
#include "battle/map/map_manager.h"
#include "framework/extensions/number_extensions.h"
#include "network/server_utility.h"

namespace Quor {

namespace {

constexpr float EffectHeight = 0.02F;

} // namespace

// Defined here because the header only forward-declares the move handler, and destroying the owned
// pointer needs the complete type.
AIUnitAttackJumpTread::AIUnitAttackJumpTread() = default;
AIUnitAttackJumpTread::~AIUnitAttackJumpTread() = default;

void AIUnitAttackJumpTread::Initialize(Ref<AIUnitBase> unit, const Setup& setup) {
    AIUnitAttackBase::Initialize(unit, setup);
    _moveHandler = New<AIUnitMoveJumpTread>();
    _moveHandler->Initialize(unit);
    _moveHandler->OnFinishedJumpTreadAttack().Subscribe(this, [this] { OnLanded(); });
}

void AIUnitAttackJumpTread::StartAttack() {
    AIUnitAttackBase::StartAttack();
    _phase = Phase::Aim;
}

void AIUnitAttackJumpTread::Update() {
    if (!IsAttack || !CanAttackUpdate()) {
        return;
    }
    switch (_phase) {
    case Phase::Aim:
        Decide();
        break;
    case Phase::Crouch:
        // With a charging weapon the wind-up plays Charge first, so the unit stays crouched until
        // Attack takes over.
        if (_aiUnit->IsPlayingMotion(Motion::Attack)) {
            TakeOff();
        }
        break;
    case Phase::Leap:
        _moveHandler->UpdateJumpTreadAttack(ThousandthRateToFloat(_weapon.AmmoSpeed()));
        break;
    }
}

void AIUnitAttackJumpTread::Decide() {
    _currentTarget = FindTarget();
    if (!_currentTarget || !IsInReach(_currentTarget)) {
        IsAttack = false;
        return;
    }
    UpdateHeading();
    // A unit still in its damage motion stays in Aim, and looks for its target again in the next
    // update.
    if (!_aiUnit->IsPlayingMotion(Motion::Damage)) {
        _phase = Phase::Crouch;
        PlayWindUpAnimation();
    }
}

// ForceAttack waives the range. Otherwise the limit itself still counts as in reach: a range of
// 3000 allows a distance of exactly 3.
bool AIUnitAttackJumpTread::IsInReach(Ref<Node> target) const {
    return ServerUtility::IntToBool(_weapon.ForceAttack()) ||
           Distance(target->Position(), _transform->Position()) <= ThousandthRateToFloat(_weapon.AttackRange());
}

void AIUnitAttackJumpTread::TakeOff() {
    _phase = Phase::Leap;
    const float radius = _unit->CapsuleColliderInfo.Radius;
    _transform->SetPosition(MapManager::Instance()->ConvertInsideMap(_transform->Position(), radius));
    SetAttack(_currentTarget);
}

void AIUnitAttackJumpTread::AttackTo(Ref<Node> target, bool isMultiAttack) {
    // Captures the parameters by reference, so it may be called only until AttackTo returns.
    const auto makeMoveDirection = [&] { return GetAttackDirection(target, isMultiAttack); };
    if (!_moveHandler->StartJumpTreadAttackMove(makeMoveDirection)) {
        // A leap that did not start has no landing to end the attack, so it ends here.
        IsAttack = false;
    }
}

void AIUnitAttackJumpTread::OnLanded() {
    IsAttack = false;
    _aiUnit->SetMotion(Motion::Idle);
    PlayLandingEffect(_weapon.EffectImpactLanding(), _transform->Position() + Vector3::Up * EffectHeight,
                      _transform->Rotation(), ThousandthRateToFloat(_weapon.DamageRange()));
}

void AIUnitAttackJumpTread::AbortMove() {
    _moveHandler->CancelMove();
    IsAttack = false;
}

} // namespace Quor
