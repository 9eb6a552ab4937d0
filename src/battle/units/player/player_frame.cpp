/*
 * Drives the player through one frame: freezing, special move, damage, buffs, movement, attack and
 * the way off ground it may not stand on. Update keeps a fixed order and breaks off early, since
 * later steps read what earlier ones set, above all IsDead and _isStopping. LateUpdate tends the
 * target marker on its own, so it is kept up even while the agent is frozen or in a special move.
 */
#include "app/tutorial_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/virtual_pad.h"
#include "battle/units/agent_motion.h"
#include "battle/units/attacks/unit_attack_base.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "engine/animation/animator.h"
#include "engine/loop/time.h"
#include "engine/render/world/particles.h"

namespace Quor {
namespace {

using TutorialType = TutorialManager::TutorialType;

bool IsOver(Vector3 position, std::string_view layer) {
    // Casts from y 10 down to y -10 whatever the height of the position, so only x and z matter.
    constexpr float ProbeHeight = 10;
    const CastHit hit =
        Physics::Raycast(position.WithY(ProbeHeight), Vector3::Down, 2 * ProbeHeight, Layers::Mask({layer}));
    return static_cast<bool>(hit);
}

/// Nothing leaves it to the unit's buffs.
std::optional<bool> AllowIf(bool isAllowed) {
    return isAllowed ? std::optional(true) : std::nullopt;
}

} // namespace

bool Player::CanUpdate() const {
    if (!IsInitialized || BattleManager::Instance()->IninitializingStage) {
        return false;
    }
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    const bool awaitsSwitch = tutorial->CheckReachedTutorial(TutorialType::BattleCharaChange) ||
                              tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_2);
    // Lets go once _isSpecialSkillState is set, for Update itself has to start the special move.
    const bool awaitsSpecial =
        tutorial->CheckReachedTutorial(TutorialType::BattleUseSpecialAttack) && !_isSpecialSkillState;
    return !awaitsSwitch && !awaitsSpecial;
}

void Player::Update() {
    ComponentBase::Update();
    if (!CanUpdate()) {
        return;
    }
    UpdateFrozen();
    if (_isSpecialSkillState && !IsDead) {
        StartSpecialAttack();
    }
    if (IsSpecialAttackProcess || IsDead) {
        return;
    }
    UpdateCollisionDamage();
    UpdateBuffs();
    // Contact or a buff's tick may have killed the agent just now; without this second test it
    // would still walk and shoot.
    if (IsDead || BattleManager::Instance()->IsWormholeEvent) {
        return;
    }
    if (!IsImmobilized()) {
        // Comes before CheckAttack, which reads the _isStopping set here, so an agent that stops
        // in this frame can fire in it.
        Move();
        CheckAttack();
    }
    UpdateExpelObstacle();
}

void Player::LateUpdate() {
    if (CanUpdate()) {
        ShowEffectCircle();
    }
}

bool Player::IsImmobilized() const {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    return buffs->IsFrozenCond() || buffs->IsIncurElectrifyEffect();
}

void Player::UpdateFrozen() {
    // Brought up to date first, because IsImmobilized asks about the electrify effect below.
    if (CurrentBuffManager()->IsElectrifyCond()) {
        CurrentBuffManager()->UpdateElectrifyEffect();
    }
    const bool isFrozen = !IsDead && IsImmobilized();
    // A special move calls off what the agent has begun, so it holds nothing back for afterwards.
    _heldSeconds += isFrozen && !IsSpecialAttackProcess ? Time::Delta() : 0;
    if (isFrozen != CurrentUnit()->IsFrozen) {
        SetFrozen(isFrozen);
    }
}

void Player::SetFrozen(bool isFrozen) {
    CurrentUnit()->IsFrozen = isFrozen;
    _playerAnimator->SetEnabled(!isFrozen);
}

void Player::UpdateBuffs() {
    const Ref<PlayerUnit> unit = CurrentUnit();
    unit->CheckRandomIntervalAddBuff(Time::Delta());
    unit->CheckStrikeBuff();
    unit->CheckAutoWeaponBuff();

    // Ticks are not subject to critical hits, reduction, barrier or avoidance. If the burn kills,
    // Damage returns 0 for a poison tick that follows.
    const auto takeTick = [this](const Shared<const BuffData>& buff, int damage) {
        UnitDamageParameter tick{.DamageValue = damage,
                                 .IsJudgeCritical = false,
                                 .IsEnableReduce = false,
                                 .IsInvalidBarrier = true,
                                 .IsInvalidAvoidance = true,
                                 .DamagingBuff = buff};
        Damage(tick, false);
    };
    if (unit->BuffManager->IsIncurBurnedEffect()) {
        unit->BuffManager->BurnedEffect(takeTick);
    }
    if (unit->BuffManager->IsIncurPoisonedEffect()) {
        unit->BuffManager->PoisonedEffect(takeTick);
    }
}

void Player::Move() {
    const Ref<Node> node = GetNode();
    const Vector2 stick = _virtualPad->Position();
    const Vector3 direction{stick.x, 0, stick.y};
    const bool isSteered = stick != Vector2::Zero;

    if (isSteered) {
        const Vector3 from = node->Position();
        // The stick is not normalised: at a speed of 4 and a frame of 0.02, a push of 0.5 moves
        // the agent 0.04 and a push of 1 moves it 0.08.
        const Vector3 to = from + direction * (_speed * Time::Delta());
        node->SetPosition(BattleManager::GetObstacleCheckedPosition(from, to, CurrentUnit()->CapsuleColliderInfo));
        node->SetRotation(Quaternion::LookRotation(direction));
        OnSteered();
    }
    // Runs without steering too, so a standing agent is still pushed back.
    KnockBackInfo.Move(node);
    SetRunning(isSteered);
}

void Player::OnSteered() {
    BattleManager::Instance()->IsReady = false;
    RangedAttack()->CancelAttackAnimEffect();
    if (const Ref<TutorialManager> tutorial = TutorialManager::Instance(); tutorial->IsPlayTutorial()) {
        tutorial->SetCurrentTutrialTextArrow(false);
    }
}

void Player::SetRunning(bool isRunning) {
    _playerAnimator->SetBool(AgentMotion::IsMove, isRunning);
    // _isStopping holds the former state until the last line, so the effect starts or stops only
    // on a change.
    if (isRunning && _isStopping) {
        _runEffect->Play();
    } else if (!isRunning && !_isStopping) {
        _runEffect->Stop();
    }
    _isStopping = !isRunning;
}

// An agent that stands over water or an obstacle without the buff for it may walk on until it is off.
void Player::UpdateExpelObstacle() {
    const Ref<BuffManager> buffs = CurrentBuffManager();
    const Vector3 position = GetNode()->Position();
    const bool isRideWater = !buffs->IsWaterWalkerCond() && IsOver(position, BattleLayers::Water);
    const bool isRideWall = !buffs->IsWallWalkerCond() && IsOver(position, BattleLayers::Obstacle);
    // If the water buff ends in midstream, isRideWater turns true and water is allowed; once
    // ashore it turns false and nullopt goes in again. The mask is touched only on such changes.
    if (isRideWater != _isRideWater || isRideWall != _isRideWall) {
        _isRideWater = isRideWater;
        _isRideWall = isRideWall;
        CurrentUnit()->CapsuleColliderInfo.ExpelUpdateObstacleLayerMask(AllowIf(isRideWater), AllowIf(isRideWall));
    }
}

} // namespace Quor
