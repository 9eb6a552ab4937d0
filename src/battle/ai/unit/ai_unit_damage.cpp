/*
 * Turns one hit into lost hit points and everything that follows from them. Damage first lets the
 * hit miss or kill outright, then takes its value through correction, barrier, critical, buffs,
 * weakness and shield in that order, and rounds the result before it lowers Hp. Display, sound and
 * gauge come next, then buffs, debuffs and knock-back. The hit is passed by value, so later steps
 * see the changed damage while the caller's copy stays as it was.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/moves/ai_unit_move.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/damage/damage_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player_unit.h"
#include "engine/reactive/streams.h"
#include "framework/components/animator_finish_callback.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/local_app_const.h"
#include "protocol/models/inventory.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"
#include "sound/sound_player.h"

#include <algorithm>

namespace Quor {

using LocalAppConst::WeakSystemType;

namespace {

constexpr int Percent = 100;

/// 0 for anyone but an agent who wears a weapon.
std::int64_t GetAttackAttribute(Ref<UnitBase> attackerUnit) {
    const Ref<PlayerUnit> agent = attackerUnit.As<PlayerUnit>();
    return agent && agent->UserEquipmentWeapon ? agent->UserEquipmentWeapon->Attribute : 0;
}

// A rate of 0 or less counts as not set and leaves the damage unchanged instead of wiping it out;
// 150 gives 1.5.
Decimal PercentageOrOne(int percentage) {
    return percentage > 0 ? Decimal(percentage) / Percent : Decimal(1);
}

void PlayHitSound(const UnitDamageParameter& hit) {
    // A crowd's hits leave half of the queue to the sounds that tell the player more.
    constexpr int MostWaiting = 5;
    const Ref<SEPlayer> effects = SoundManager::Instance()->SE();
    // With five or more sounds waiting, TryPlayHitSE is not even asked. The general sound steps in
    // only when the hit has none of its own to play.
    if (effects->Player()->WaitingCount() < MostWaiting && !hit.TryPlayHitSE()) {
        effects->Play(SoundDefine::SEType::QuorSeBatEnemyDamage);
    }
}

} // namespace

// Returns 0 for a unit that is dead, hidden or avoids the hit, and otherwise the damage dealt,
// which may exceed the hit points that were left. A head shot returns the incoming value, though
// it takes all hit points.
int AIUnitBase::Damage(UnitDamageParameter parameter) {
    // TryAvoid comes last because it draws a chance and shows a miss, neither of which suits a
    // dead or hidden unit.
    if (UnitStatus.Hp < 1 || _isHide || TryAvoid(parameter)) {
        return 0;
    }
    if (TryHeadShot(parameter)) {
        return parameter.DamageValue;
    }
    // The shield wears by the uncorrected damage, which has to be kept because DamageValue is
    // overwritten below.
    const int incomingDamage = parameter.DamageValue;
    // Settled once, before BreakShield can take the shield away, so the hit that breaks it is
    // still reduced and booked as guarded.
    const bool isGuarded =
        CanGuardByShield() && ShieldInfo.IsGuard(GetNode(), parameter.AttackMoveDirection, parameter.IsOugi);

    Decimal damage = CorrectedDamage(parameter);
    // A barrier that holds also rules out the critical roll, which could otherwise raise the
    // damage from 0 again.
    const bool isCritical = !TryBarrier(parameter, damage) && TryCritical(parameter, damage);
    WeakSystemType weakSystemType = WeakSystemType::None;
    // The factors multiply: 100 damage with a correction of 1.2, no critical, no buffs and a
    // weakness rate of 1.5 comes to 180 before the shield takes its part. The call also fills in
    // weakSystemType for the display.
    damage = BuffedDamage(parameter, damage) * GetWeakDamageRate(parameter.AttackerUnit, weakSystemType);
    if (isGuarded) {
        damage = ShieldInfo.CalcReducedDamageByShield(damage);
    }
    parameter.DamageValue = damage.RoundAwayFromZero().ToInt();

    // Asks whether this hit will break the shield, so it has to come before ShieldInfo.Damage
    // books the hit. The motion for a lost shield takes precedence over a flinch.
    if (isGuarded && ShieldInfo.WillCrashShield(incomingDamage, parameter.IsOugi)) {
        BreakShield();
    } else if (isCritical && CanFlinch()) {
        SetMotion(Motion::Damage, static_cast<int>(AIUnitConst::AnimatorShieldType::Equip));
    }
    if (IsCountDamage()) {
        // Counts no more than the unit had left, so it must run before CalcDamage lowers Hp. A hit
        // of 100 on a unit with 30 adds 30.
        BattleManager::Instance()->EnemyDamage(std::min(UnitStatus.Hp, parameter.DamageValue));
    }
    if (isGuarded) {
        ShieldInfo.Damage(incomingDamage, parameter.IsOugi);
    }
    CalcDamage(parameter.DamageValue);
    ShowHit(parameter, isCritical, weakSystemType);
    SufferAfterEffects(parameter);
    return parameter.DamageValue;
}

bool AIUnitBase::TryAvoid(const UnitDamageParameter& parameter) {
    // The chance is drawn only for hits that can be avoided at all, since the flags are tested
    // first.
    if (parameter.IsCrash || parameter.IsInvalidAvoidance || !BuffManager->JudgeAvoidance()) {
        return false;
    }
    DamageManager::Instance()->ViewDamage(GetNode()->Position(), 0, false, WeakSystemType::None, true, false);
    return true;
}

bool AIUnitBase::TryHeadShot(const UnitDamageParameter& parameter) {
    const Ref<UnitBase> attacker = parameter.AttackerUnit;
    if (!parameter.IsCheckHeadShot || !attacker ||
        !attacker->BuffManager->IsIncurHeadShot(UnitStatus.Hp, UnitStatus.MaxHp)) {
        return false;
    }
    UnitStatus.Hp = 0;
    // A head shot skips ShowHit, which otherwise brings the gauge up to date.
    HpGauge->SetHitPointCurrent(0);
    BuffManager->PlayBuffEffect(BuffEffectId::HeadShot, GetNode());
    return true;
}

Decimal AIUnitBase::CorrectedDamage(const UnitDamageParameter& parameter) const {
    // Damage without an attacker, such as a burn or poison tick, has no weapon to correct it by.
    if (!parameter.AttackerUnit) {
        return parameter.DamageValue;
    }
    const MasterData::Weapon& weapon = parameter.Weapon;
    return parameter.DamageValue * (IsFly ? GetAttackCorrectionAir(weapon) : GetAttackCorrectionGround(weapon));
}

bool AIUnitBase::TryBarrier(UnitDamageParameter& parameter, Decimal& damage) const {
    if (parameter.IsInvalidBarrier || !BuffManager->IsBarrierCond()) {
        return false;
    }
    // Keeps BuffedDamage from applying the attacker's increase to a hit that the barrier has
    // brought to 0.
    parameter.IsInvalidDamageIncrease = true;
    damage = 0;
    return true;
}

bool AIUnitBase::TryCritical(const UnitDamageParameter& parameter, Decimal& damage) const {
    const Ref<UnitBase> attacker = parameter.AttackerUnit;
    if (!parameter.IsJudgeCritical || !attacker || !attacker->BuffManager->JudgeCritical(parameter.Weapon)) {
        return false;
    }
    BattleManager::Instance()->VibrationCamera();
    // The critical calculation starts from a whole number, so the corrected damage is rounded here
    // as well as at the end.
    damage = attacker->BuffManager->CalcCriticalDamage(damage.RoundAwayFromZero().ToInt(), parameter.Weapon);
    return true;
}

Decimal AIUnitBase::BuffedDamage(const UnitDamageParameter& parameter, Decimal damage) {
    // A unit without a mover counts as standing still, and so does one that is held. Both the
    // unit's own reduction and the attacker's increase depend on this.
    const bool isStopped = !_moveHandler || _moveHandler->IsStopped() || IsHeld();
    if (parameter.IsEnableReduce) {
        damage = BuffManager->CalcReducedDamageBuff(damage, isStopped, parameter.IsCrash, {}, nullptr, false, false);
    }
    if (!parameter.IsInvalidDamageIncrease && parameter.AttackerUnit) {
        damage = parameter.AttackerUnit->BuffManager->CalcDamageIncrease(damage, this, isStopped);
    }
    return damage;
}

Decimal AIUnitBase::GetWeakDamageRate(Ref<UnitBase> attackerUnit, WeakSystemType& weakSystemType) {
    weakSystemType = WeakSystemType::None;
    if (!attackerUnit) {
        return 1;
    }
    const auto battle = BattleManager::Instance();
    const std::int64_t attribute = GetAttackAttribute(attackerUnit);
    // The stronger weakness is looked up first, so an attribute found in both lists gets the hyper
    // rate. Attackers other than armed agents are looked up with attribute 0.
    if (std::ranges::count(battle->StageHyperWeakAttributeList, attribute) > 0) {
        weakSystemType = WeakSystemType::HyperWeakAttribute;
        return PercentageOrOne(battle->ChapterMaster.HyperWeakDamageRate());
    }
    if (std::ranges::count(battle->StageWeakAttributeList, attribute) > 0) {
        weakSystemType = WeakSystemType::WeakAttribute;
        return PercentageOrOne(battle->ChapterMaster.WeakDamageRate());
    }
    return 1;
}

void AIUnitBase::CalcDamage(int damageValue) {
    // Hp never falls below 0: a hit of 50 on a unit with 30 leaves 0.
    UnitStatus.Hp = std::max(0, UnitStatus.Hp - damageValue);
}

// Keeps a critical hit from cutting off an attack, its charge or the hide and show animations with
// the damage motion.
bool AIUnitBase::CanFlinch() const {
    return !IsHideAnimPlay && !IsShowAnimPlay && _state != State::Attack &&
           !IsPlayingMotion({Motion::Attack, Motion::AfterAttack, Motion::Charge});
}

void AIUnitBase::ShowHit(const UnitDamageParameter& parameter, bool isCritical, WeakSystemType weakSystemType) {
    const Vector3 position = GetNode()->Position();
    DamageManager::Instance()->ViewDamage(position, parameter.DamageValue, isCritical, weakSystemType, false, false);
    EffectManager::Instance()->ShowEffect(EffectManager::EnemyHitEffectName, position,
                                          {_hitEffectSize, 1, _hitEffectSize}, GetNode()->InstanceId());
    PlayHitSound(parameter);
    EmmissionMaterials();
    // Reads Hp after CalcDamage has lowered it, so ShowHit must not be moved ahead of that call.
    HpGauge->SetHitPointCurrent(UnitStatus.Hp);
}

void AIUnitBase::SufferAfterEffects(const UnitDamageParameter& parameter) {
    const Ref<UnitBase> attacker = parameter.AttackerUnit;
    if (attacker) {
        // Comes before the death check, so the attacker gains its buffs from a killing hit too.
        // Debuffs and knock-back are left to survivors.
        attacker->BuffManager->AddTempBuffBySuccessfulAttack(parameter.Weapon);
    }
    if (IsDead()) {
        _killedByUnit = attacker;
        return;
    }
    if (attacker && parameter.BulletInfo) {
        CheckDebuffCond(parameter.BulletInfo->DebuffCondBuffList, attacker->UnitStatus.GetHigherAtk());
    }
    if (!parameter.IsInvalidKnockBack) {
        CheckKnockBack(parameter.Weapon, parameter.BulletInfo, parameter.AttackMoveDirection, false);
    }
    VisualKnockBack(parameter);
}

void AIUnitBase::BreakShield() {
    SetMotion(Motion::Damage, static_cast<int>(AIUnitConst::AnimatorShieldType::Lose));
    PlayShieldCrashEffect();
    SetShield(false, true);
    MoveSpeed = ThousandthRateToFloat(Character.MoveSpeed());
}

void AIUnitBase::PlayShieldCrashEffect() {
    if (!_shieldObject || !_crashShieldEffect) {
        return;
    }
    const Ref<Node> effect = _crashShieldEffect->GetNode();
    // Place and facing are taken at the moment of the break and captured by value, so later
    // movement of the unit does not alter them.
    const Vector3 place = GetNode()->Position().WithY(0);
    const Quaternion facing = Quaternion::LookRotation(GetNode()->Forward().WithY(0));
    _shieldObject->SetActive(false);
    effect->SetActive(true);

    // The pieces stay behind when the unit walks on.
    _crashShieldDisposables += Streams::NowAndEveryFrame().Subscribe(this, [effect, place, facing] {
        effect->SetPosition(place);
        effect->SetRotation(facing);
    });
    _crashShieldDisposables += _crashShieldEffect->OnFinishCallback().Subscribe(this, [this, effect] {
        effect->SetActive(false);
        // Ends both the pinning of the pieces and this subscription, so the next break starts with
        // an empty set.
        _crashShieldDisposables.Clear();
    });
}

} // namespace Quor
