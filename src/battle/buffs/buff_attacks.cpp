/*
 * Launches the attacks that buffs cause: strikes, meteors, novas, bombs and blasts. Prepare loads
 * the bullet model under the name that BulletName finds. Each attack then creates a bullet or
 * explosion with a fresh BulletInfo from PlainShot, apart from meteors, which are loaded by weapon
 * and bring their own. The buff's values are added only once creation has succeeded. Bombs and
 * blasts hit at once, whereas meteors fall after their delays.
 */
#include "battle/buffs/buff_attacks.h"

#include "battle/buffs/buff_cond.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/kinds/unit_buff_blast.h"
#include "battle/bullets/kinds/unit_explosion.h"
#include "battle/bullets/kinds/unit_remote_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "framework/tasks/task_util.h"
#include "framework/utility/math_utility.h"
#include "masterdata/buff_values.h"
#include "rules/buff_utility.h"

namespace Quor::BuffAttacks {

namespace {

constexpr Vector3 LaunchOffset{0, 0.5F, 0};

/// Empty for a buff that names none.
std::string BulletName(const BuffData& buff) {
    switch (buff.BuffEffectId) {
    case BuffEffectId::DeathBomb:
        return BuffValues::DeathBomb(buff).Template();
    case BuffEffectId::DebuffStrike:
        return BuffValues::DebuffStrike(buff).Bullet();
    case BuffEffectId::DeathNova:
        return BuffValues::DeathNova(buff).Bullet();
    case BuffEffectId::DebuffBlast:
        return BuffValues::DebuffBlast(buff).Template();
    case BuffEffectId::VoltStrike:
        return BuffValues::VoltStrike(buff).Bullet();
    default:
        return {};
    }
}

/// A shot without the modifiers of the unit's other buffs.
Shared<BulletInfo> PlainShot(Ref<UnitBase> unit, bool isHigherAtk) {
    return MakeShared<BulletInfo>(unit, unit->Weapon, /*isInitBuff=*/false, isHigherAtk);
}

std::vector<Ref<Node>> MeteorTargets(const BuffCond::AutoMeteorParameter& meteors, const UnitBase& unit) {
    using Pattern = BuffCond::AutoMeteorParameter::Pattern;
    const Vector3 position = unit.GetNode()->Position();
    switch (meteors.FallPattern) {
    case Pattern::AnyTarget:
        return BattleManager::GetNearOrderTargets(unit.TargetType, position);
    case Pattern::InRange:
        return BattleManager::GetNearOrderTargets(unit.TargetType, position,
                                                  ThousandthRateToFloat(meteors.WeaponData.AttackRange()));
    }
    // A pattern other than these two yields no targets, and MeteorVolley then drops nothing.
    return {};
}

// The parameters are taken by value because the coroutine goes on after its caller has returned,
// when references could dangle.
Task<> Meteor(Shared<const BuffData> buff, MasterData::Weapon weapon, Ref<UnitBase> unit, Vector3 target) {
    const Ref<UnitRemoteBulletBase> meteor = co_await BattleManager::LoadMeteorBullet(unit, weapon);
    if (!meteor) {
        co_return;
    }
    // The buff's effect has to be in the info before Shoot. With another effect id the meteor
    // falls with the weapon's values alone.
    if (buff->BuffEffectId == BuffEffectId::DebuffAutoMeteor) {
        meteor->Info()->InitDebuffMeteor(buff);
    } else if (buff->BuffEffectId == BuffEffectId::VoltAutoMeteor) {
        meteor->Info()->InitVoltMeteor(buff);
    }
    meteor->SetTargetPosition(target);
    meteor->Shoot();
    meteor->MarkAsBuffAttack();
}

} // namespace

void Prepare(const BuffData& buff) {
    if (const std::string name = BulletName(buff); !name.empty()) {
        BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, name);
    }
}

void Strike(const Shared<const BuffData>& buff, Ref<UnitBase> unit) {
    const bool isVolt = buff->BuffEffectId == BuffEffectId::VoltStrike;
    const Shared<BulletInfo> info = PlainShot(unit, /*isHigherAtk=*/true);
    const Ref<UnitBulletBase> bullet = BattleManager::MakeBulletToNearestTarget(
        BulletName(*buff), unit->GetNode()->Position() + LaunchOffset, unit, info);
    // Without a bullet there is nothing to set up, and the strike is dropped.
    if (!bullet) {
        return;
    }
    bullet->MarkAsBuffAttack();
    bullet->IsInvalidDamageIncrease = true;
    bullet->SetSpeed(isVolt ? BuffValues::VoltStrike(*buff).Speed() : BuffValues::DebuffStrike(*buff).Speed());
    if (isVolt) {
        info->InitVoltStrike(buff);
    } else {
        info->InitDebuffStrike(buff);
    }
}

void MeteorVolley(const BuffCond& cond, Ref<UnitBase> unit) {
    const BuffCond::AutoMeteorParameter& meteors = cond.AutoMeteorParam;
    const std::vector<Ref<Node>> targets = MeteorTargets(meteors, *unit);
    if (targets.empty()) {
        return;
    }
    // Used as an index, so Range must exclude its upper bound. The target is drawn once, and all
    // meteors of the volley share it.
    const Ref<Node> target = targets[Random::Range(0, static_cast<int>(targets.size()))];
    // The buff and the weapon are copied because the drops run after this method has returned,
    // when cond may be gone. The position is read at each drop, so later meteors follow a target
    // that moves, and a drop is skipped if the unit or the target has vanished.
    const auto drop = [buff = cond.Buff, weapon = meteors.WeaponData, unit, target] {
        if (unit && target) {
            Meteor(buff, weapon, unit, target->Position());
        }
    };
    for (int i = 0; i < meteors.FallCount; ++i) {
        // The first meteor starts without delay: three with an interval of 0.3 start at 0, 0.3 and
        // 0.6.
        const float delay = meteors.MultipleFallInterval * static_cast<float>(i);
        BattleManager::Instance()->StartRoutine(TimedRoutineUtility::DelayMethod(delay, drop));
    }
}

void DeathNova(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place) {
    const BuffValues::DeathNova nova(*buff);
    // Directions that give no angles fire nothing. The list is returned by value, so it lives as
    // long as the loop.
    for (const int angle : BuffUtility::GetDirectionAngles(nova.Directions()).value_or(std::vector<int>())) {
        // Each shot gets its own info, since the buff is written into it for that bullet.
        const Shared<BulletInfo> info = PlainShot(owner, /*isHigherAtk=*/false);
        const Vector3 direction = MathUtility::GetVectorXZByAngle(static_cast<float>(angle));
        const Ref<UnitBulletBase> bullet =
            BattleManager::MakeBullet(BulletName(*buff), place + LaunchOffset, direction, owner, owner->Weapon, info);
        if (!bullet) {
            // One failed creation ends the nova, and the remaining angles are not tried.
            return;
        }
        bullet->SetLimitDistance(nova.SquaredRange());
        bullet->SetSpeed(nova.Speed());
        bullet->MarkAsBuffAttack();
        info->InitDeathNova(buff);
    }
}

void DeathBomb(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place) {
    const Shared<BulletInfo> info = PlainShot(owner, /*isHigherAtk=*/false);
    const float radius = BuffValues::DeathBomb(*buff).Radius();
    if (const auto explosion =
            BattleManager::MakeExplosion(BulletName(*buff), place, owner, owner->Weapon, info, radius)) {
        info->InitDeathBomb(buff);
        explosion->MarkAsBuffAttack();
        // Comes last, because the hit has to find the buff's values and the mark already in place.
        explosion->OnHitExplosion();
    }
}

void DebuffBlast(const Shared<const BuffData>& buff, Ref<UnitBase> owner, Vector3 place) {
    const Shared<BulletInfo> info = PlainShot(owner, /*isHigherAtk=*/false);
    const BuffValues::DebuffBlast values(*buff);
    if (const auto blast =
            BattleManager::MakeBuffBlast(values.Template(), place, owner, owner->Weapon, info, values.Radius())) {
        // The debuff and its chance must be set before the hit below applies them.
        blast->SetBuffBlastInfo({.BuffId = values.Buff(), .Probability = values.BuffChance()});
        blast->OnHitDebuffBlast();
    }
}

} // namespace Quor::BuffAttacks
