/*
 * Settles what follows when a bullet strikes or stops. Damage fills in the hit and sends it to an
 * enemy or to the player, and CheckBuffWhenDamaged lets a volt jump to neighbours and a spread
 * fire to both sides. SplitBullet fires pieces in a fixed pattern, PlayMistEffect winds the bullet
 * down, and an armed after-attack event can set off a chained weapon. The shared BulletInfo ties
 * these together: its buff entries decide what may still run, and new bullets get an info of their
 * own made from it.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/unit_bullet_attacks.h"
#include "battle/bullets/damage/shield_info.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/bullets/kinds/unit_area_damage.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/render/world/particles.h"
#include "framework/tasks/task_util.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/weapons.h"

#include <array>

namespace Quor {

namespace {

using SplitInfo = BulletInfo::SplitBulletBuffInfo;
using WeaponConst::AttackType;

constexpr const char* SpreadBulletName = "eff_buff_hit_sacred_02";
constexpr float RightAngle = 90;
/// Side bullets of a hit lower than this fly at the height below.
constexpr float LowestSpreadHeight = 0.1F;
constexpr float RaisedSpreadHeight = 1;
constexpr float VoltJumpDelay = 0.05F;

/// Seconds from a stop to the return, when no particles decide it.
constexpr float WallHitEffectTime = 1;
constexpr float NoEffectTime = 0.5F;

// The arrays are static, so the returned span stays valid after the call. A pattern without a case
// gives an empty span, and SplitBullet then fires nothing.
std::span<const float> SplitAngles(SplitInfo::Pattern pattern) {
    static constexpr std::array<float, 4> Tilted{45, 135, 225, 315};
    static constexpr std::array<float, 8> Eight{0, 45, 90, 135, 180, 225, 270, 315};
    static constexpr std::array<float, 4> Four{0, 90, 180, 270};
    switch (pattern) {
    case SplitInfo::Pattern::FourDirectTilt:
        return Tilted;
    case SplitInfo::Pattern::EightDirect:
        return Eight;
    case SplitInfo::Pattern::FourDirect:
        return Four;
    }
    return {};
}

// Gives the angle that is added to each split angle. For a bullet heading at 30 degrees, the
// forward pattern with four directions fires at 30, 120, 210 and 300.
float SplitBaseAngle(SplitInfo::Forward forward, Vector3 moveDirection) {
    switch (forward) {
    case SplitInfo::Forward::UpDirection:
        return RightAngle;
    case SplitInfo::Forward::ForwardDirection:
        return MathUtility::GetDegreeByXZ(moveDirection);
    }
    return 0;
}

/// Shows a bolt that starts on one unit and jumps to another.
void PlayVoltEffect(Ref<UnitBase> struck, Ref<Node> chained) {
    if (!struck || !struck->BuffManager) {
        return;
    }
    struck->BuffManager->PlayBuffEffect(
        BuffEffectId::VoltChain, struck->GetNode(), [chained](Ref<Particles>, Ref<Node> bolt) {
            // Both nodes are tested again when the delay is over, since either may be gone by
            // then. The routine runs on the battle manager and so does not depend on the bullet
            // that struck.
            const auto jump = [chained, bolt] {
                if (chained && bolt) {
                    bolt->SetPosition(chained->Position().WithY(bolt->Position().y));
                }
            };
            BattleManager::Instance()->StartRoutine(TimedRoutineUtility::DelayMethod(VoltJumpDelay, jump));
        });
}

} // namespace

int UnitBulletBase::CalcBuffAtk() const {
    if (!_unit || !_unit->BuffManager) {
        return _info->Atk;
    }
    // Asked for anew at each hit, because the points taken off change with which buffs count as
    // run, as VoltDamage makes use of.
    const int takenPoints = _info->GetDebuffAtk(_weapon.WeaponCategory());
    const float rate = _unit->BuffManager->GetAttackBuffRate(_info->GetBuffAtk(), takenPoints, false);
    return BuffUtility::GetBuffedValue(_info->Atk, rate, false);
}

// Returns what the target's own Damage gives, or 0 when nobody takes the hit. The node is read
// only for enemies; a hit on the player goes to the player manager's current player, whichever
// node is passed.
int UnitBulletBase::Damage(Ref<Node> target, bool isInvalidDamageIncrease, bool isInvalidKnockBack) {
    UnitDamageParameter hit{.AttackerUnit = _unit,
                            .Weapon = _weapon,
                            .IsInvalidDamageIncrease = isInvalidDamageIncrease,
                            .IsInvalidKnockBack = isInvalidKnockBack};
    switch (_targetType) {
    case UnitType::Enemy:
        return DamageEnemy(target->GetComponent<AIUnitBase>(), hit);
    case UnitType::Player:
        return DamagePlayer(hit);
    case UnitType::Familiar:
        break;
    }
    return 0;
}

int UnitBulletBase::DamageEnemy(Ref<AIUnitBase> enemy, UnitDamageParameter& hit) {
    if (!enemy) {
        return 0;
    }
    // Has to come before the hit is filled in, so that the attack value and the info given to the
    // enemy already reflect buffs switched off by a shield.
    HitEnemyShield(*enemy);
    hit.DamageValue = CalcBuffAtk();
    hit.BulletInfo = _info;
    hit.IsCheckHeadShot = _info->HeadShotBuffInfo.CanRun();
    hit.AttackMoveDirection = _moveDirection;
    hit.IsBuffAttack = _isBuffAttack;
    return enemy->Damage(hit);
}

int UnitBulletBase::DamagePlayer(UnitDamageParameter& hit) {
    hit.DamageValue = CalcBuffAtk();
    hit.Bullet = this;
    hit.DebuffCondBuffList = _info->DebuffCondBuffList;
    return PlayerManager::Instance()->GetPlayer()->Damage(hit, true);
}

void UnitBulletBase::HitEnemyShield(AIUnitBase& enemy) {
    if (!enemy.CanGuardByShield() || !enemy.ShieldInfo.IsGuard(enemy.GetNode(), _moveDirection, false)) {
        return;
    }
    // These changes are made on the bullet's own info, so they outlast this hit: a guarded bullet
    // no longer bounces, pierces or spreads at later targets either. Split, homing and return are
    // left as they were.
    _info->BoundBuffInfo.Disable();
    _info->PierceBuffInfo.Disable();
    _info->SpringBuffInfo.Disable();
    _info->VoltBuffInfo.Disable();
    _info->SpreadBuffInfo.Disable();
    _info->DebuffCondBuffList.clear();
}

void UnitBulletBase::CheckBuffWhenDamaged(Ref<Node> target) {
    if (_info->VoltBuffInfo.CanRun()) {
        VoltDamage(target);
    }
    if (_info->SpreadBuffInfo.CanRun()) {
        SpreadShot(target, RightAngle);
        SpreadShot(target, -RightAngle);
        // Both side bullets together count as one run.
        _info->SpreadBuffInfo.CountRun();
    }
}

void UnitBulletBase::VoltDamage(Ref<Node> target) {
    // While it counts as run, the shot is weaker by the volt's points.
    _info->VoltBuffInfo.CountRun();
    const auto struck = target->GetComponent<UnitBase>();
    // The list is complete before the first hit, so enemies that fall or leave the pool during the
    // loop do not disturb it.
    for (const Ref<Node>& chained : GetRangeTargetList(target, _info->VoltBuffInfo.SqrDistance)) {
        Damage(chained, true, true);
        PlayVoltEffect(struck, chained);
    }
    // Ends the weaker state, so that the bullet's next direct hit no longer pays the volt's
    // points.
    _info->VoltBuffInfo.ResetCount();
}

std::vector<Ref<Node>> UnitBulletBase::GetRangeTargetList(Ref<Node> otherObj, float sqrRangeDistance) const {
    std::vector<Ref<Node>> targets;
    if (_info->TargetType != UnitType::Enemy) {
        return targets;
    }
    for (Node* enemy : BattlePoolManager::Instance()->GetEnemyTemporaryPool()->Children()) {
        const float sqrDistance = (enemy->Position() - otherObj->Position()).LengthSquared();
        // Distance zero is the struck enemy itself, which has already taken the hit. The range is
        // squared, so a value of 9 reaches 3 units.
        if (sqrDistance == 0 || sqrDistance > sqrRangeDistance || !enemy->IsActiveSelf()) {
            continue;
        }
        if (const auto unit = enemy->GetComponent<UnitBase>(); unit && unit->CanAttackTarget()) {
            targets.emplace_back(enemy);
        }
    }
    return targets;
}

void UnitBulletBase::SpreadShot(Ref<Node> target, float turnDeg) {
    if (!_info->FromUnit) {
        return;
    }
    const float height = GetNode()->Position().y;
    const Vector3 position = target->Position().WithY(height < LowestSpreadHeight ? RaisedSpreadHeight : height);
    const Vector3 direction = MathUtility::GetVectorXZByAngle2(MathUtility::GetDegreeByXZ(_moveDirection) + turnDeg);
    const BulletInfo::BulletBuffInfo& spread = _info->SpreadBuffInfo;

    const auto info = MakeShared<BulletInfo>(*_info, false);
    // The side bullet gets a fresh entry that carries the points and a run count of 1, so it
    // starts as one whose spread has run. The entry of this bullet is not touched.
    info->SpreadBuffInfo = {.IsCalcBuffedAtk = true, .RunCount = 1, .DebuffAtk = spread.DebuffAtk};
    info->BoundBuffInfo = {.Remaining = _info->BoundBuffInfo.Remaining, .DebuffAtk = _info->BoundBuffInfo.DebuffAtk};
    const auto side = BattleManager::MakeBullet(SpreadBulletName, position, direction, _info->FromUnit, info);
    if (!side) {
        return;
    }
    side->IsInvalidDamageIncrease = true;
    side->IsInvalidBoundShot = true;
    // The side bullet starts at the struck target's place and would otherwise hit it at once.
    side->AddIgnoreInstanceId(target->InstanceId());
    side->SetSpeed(spread.AmmoSpeed);
    side->SetLimitDistance(spread.SqrDistance);
}

void UnitBulletBase::SplitBullet(Ref<Node> targetObj) {
    const SplitInfo& split = _info->SplitBuffInfo;
    const float baseAngle = SplitBaseAngle(split.ForwardPattern, _moveDirection);
    for (const float angle : SplitAngles(split.SplitPattern)) {
        const auto info = MakeShared<BulletInfo>(*_info, true);
        // Counted on the piece's own info, so each piece starts with one split used while this
        // bullet's count stays the same.
        info->SplitBuffInfo.CountRun();
        const Vector3 direction = MathUtility::GetVectorXZByAngle2(baseAngle + angle);
        const auto piece =
            BattleManager::MakeBullet(split.Prefab, GetNode()->Position(), direction, _unit, _weapon, info);
        if (!piece) {
            // The remaining angles are dropped too once one piece cannot be made.
            return;
        }
        piece->SetScales(split.BulletScale, split.EffectScale);
        if (targetObj) {
            piece->AddPassInstanceId(targetObj);
        }
    }
}

void UnitBulletBase::PlayMistEffect(bool isActiveWallHit) {
    // Sent before the bullet is wound down, so listeners that read its position, such as the one
    // from SetEventAfterAttack, find it where it stopped.
    _onPostProcEvent.Send();
    SetShown(_attackEffectObject, false);
    SetShown(_dropShadowEffect, false);
    SetShown(_wallHitEffectObject, isActiveWallHit);
    SetColliderEnabled(false);

    if (!_wallHitEffectObject || !isActiveWallHit) {
        DelayDestroyOverwrite(NoEffectTime);
    } else if (const Ref<Particles> particles = ParticlesOf(_wallHitEffectObject)) {
        // The wait also ends when the particles themselves are gone, or the bullet would never be
        // returned.
        DelayDestroyOverwrite([particles] { return !particles || !particles->IsAlive(); });
    } else {
        DelayDestroyOverwrite(WallHitEffectTime);
    }
}

// Arms the after-attack event for one use, so call it before the event can be raised. The child is
// placed where the bullet is when its end is announced, not where it is now, and First keeps that
// to one time.
void UnitBulletBase::SetEventAfterAttack() {
    _afterAttackEvent = true;
    if (_weapon.ChildCharacter() > 0 && MasterUtility::IsParabola(_weapon)) {
        _rentalSubscriptions += _onPostProcEvent.First().Subscribe(
            this, [this] { BattleManager::Instance()->CheckWeaponChild(_info, GetNode()->Position()); });
    }
}

void UnitBulletBase::RaiseAfterAttackEvent(WeaponConst::ChainToWeaponCondition event) {
    if (!_afterAttackEvent || !_chainWeapon || _weapon.ChainToWeaponCondition() != event) {
        return;
    }
    // Cleared before the weapon starts, so a further event does nothing until the bullet is armed
    // again. An event that does not match returns earlier and leaves it armed.
    _afterAttackEvent = false;
    const auto attackType = _chainWeapon->Weapon().AttackType();
    if (attackType == AttackType::Shoot) {
        _chainWeapon->StartAttack();
    } else if (attackType == AttackType::AreaDamage) {
        LeaveAreaDamage(GetNode()->Position(), _unit, _weapon, MakeShared<BulletInfo>(*_info, true));
    }
}

// Takes its arguments by value and reads no member of the bullet, because it goes on after the
// caller has returned and the bullet may be back in its pool before the zone is loaded.
Task<> UnitBulletBase::LeaveAreaDamage(Vector3 position, Ref<UnitBase> unit, MasterData::Weapon weapon,
                                       Shared<BulletInfo> info) {
    const auto zone =
        co_await BattlePoolManager::Instance()->RentAsync<UnitAreaDamage>(PoolType::BulletTemplate, "AreaDamage");
    if (!zone) {
        co_return;
    }
    zone->GetNode()->SetPosition(position.WithY(GroundHeight));
    co_await zone->InitializeAfterAttackBullet(unit, weapon, info);
    // The zone may have been returned during its initialization, and a returned zone must not be
    // shown.
    zone->GetNode()->SetActive(!zone->IsReturned());
}

// Gives the level direction in which the hit drives the defender: away from the bullet for ranged
// attacks, away from the attacker for close ones, and otherwise along the bullet's path. It is
// zero when the weapon is invalid, or when a needed source or the defender is missing.
Vector3 UnitBulletBase::GetAttackMoveDirection(Ref<UnitBase> defender) const {
    if (!_weapon.IsValid()) {
        return Vector3::Zero;
    }
    const auto towardsDefenderFrom = [&](Ref<Node> source) {
        return source && defender ? (defender->GetNode()->Position() - source->Position()).WithY(0).Normalized()
                                  : Vector3::Zero;
    };
    switch (_weapon.AttackType()) {
    case AttackType::Remote:
    case AttackType::RangeSpecialAttack:
        return towardsDefenderFrom(GetNode());
    case AttackType::Melee:
    case AttackType::Rush:
    case AttackType::JumpTread:
        return towardsDefenderFrom(_unit ? _unit->GetNode() : nullptr);
    default:
        // A landed parabola acts outwards from its landing point instead of along its flight.
        return _isLanding && MasterUtility::IsParabola(_weapon) ? towardsDefenderFrom(GetNode()) : _moveDirection;
    }
}

} // namespace Quor
