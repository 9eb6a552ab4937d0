/*
 * Works out what a unit's buffs do to a hit: critical chance and damage, added damage, head shots,
 * dodging, reduced damage and immunity to debuffs. Each answer is built from the held buff records
 * and constants of the master data, mostly as a per mille sum that is capped and then turned into
 * a fraction. The manager's own unit is the attacker for critical hits and damage increase, and
 * the defender for dodging and reduction. Several methods roll dice, so a second call for the same
 * hit may give another answer.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/growths.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

using MasterUtility::GetConstInt;

namespace {

/// A hit as its defender sees it.
struct IncomingHit {
    bool IsStop;
    bool IsCrash;
    const MasterData::Weapon& Weapon;
    Ref<UnitBulletBase> Bullet;
};

// The lower bound is applied last and would win if the two crossed. With bounds of 50 and 1000, a
// value of 1200 becomes 1000 and gives 1.0, and a value of -20 becomes 50 and gives 0.05.
float RateWithin(int perMille, std::string_view minKey, std::string_view maxKey) {
    return ThousandthRateToFloat(std::max(std::min(perMille, GetConstInt(maxKey)), GetConstInt(minKey)));
}

bool Wins(float chance) {
    // The comparison is strict, so a chance of 0 loses even against a roll of 0.
    return Random::Value() < chance;
}

bool IsBossStage() {
    return BattleManager::Instance()->IsBossStage();
}

// Height is left out, so a flying unit straight above another is at distance 0.
float GroundDistance(const UnitBase& from, const UnitBase& to) {
    return Distance(from.GetNode()->Position().WithY(0), to.GetNode()->Position().WithY(0));
}

bool IsIncreaseMet(const BuffData& buff, Ref<UnitBase> attacker, Ref<UnitBase> defender, bool isDefenderStop) {
    const BuffValues::DamageIncrease increase(buff);
    // The meaning of the limit depends on the condition: a buff effect's id, health in per mille,
    // or a distance in thousandths, where 3500 stands for 3.5. Both the "or more" and the "or
    // less" conditions include the limit itself.
    const int limit = increase.Limit();
    switch (increase.Condition()) {
        using enum LocalAppConst::BuffDamageIncreaseCondition;
    case Always:
        return true;
    case NotMove:
        return isDefenderStop;
    case Move:
        return !isDefenderStop;
    case Fly:
        return defender->IsFly;
    case NotFly:
        return !defender->IsFly;
    case BossStage:
        return IsBossStage();
    case NotBossStage:
        return !IsBossStage();
    case BuffEffect:
        return defender->BuffManager->HasBuffEffect(limit);
    case AttackerHpOrMore:
        return attacker->GetCurrentHpPerMille() >= limit;
    case AttackerHpOrLess:
        return attacker->GetCurrentHpPerMille() <= limit;
    case DefenderHpOrMore:
        return defender->GetCurrentHpPerMille() >= limit;
    case DefenderHpOrLess:
        return defender->GetCurrentHpPerMille() <= limit;
    case DistanceOrMore:
        // A missing unit makes either distance condition fail, so neither "near" nor "far" holds
        // without both units.
        return attacker && defender && GroundDistance(*attacker, *defender) >= ThousandthRateToFloat(limit);
    case DistanceOrLess:
        return attacker && defender && GroundDistance(*attacker, *defender) <= ThousandthRateToFloat(limit);
    }
    return false;
}

/// A growth row does not scale this value but replaces it.
int DirectIncrease(const BuffInfo& record) {
    const MasterData::Growth growth = MasterUtility::GetGrowth(record.Buff->ValueBGrowthGroupId, record.Level);
    return growth.IsValid() ? growth.Value() : BuffValues::DamageIncrease(*record.Buff).Amount();
}

bool ComesFrom(bool isFront, Ref<UnitBase> defender, Ref<UnitBulletBase> bullet) {
    constexpr float HalfPlane = 180;
    if (!bullet) {
        // Without a bullet there is no direction, so neither front nor back applies.
        return false;
    }
    const Vector3 direction = bullet->GetAttackMoveDirection(defender);
    if (direction == Vector3::Zero) {
        // A zero vector has no angle to compare, and such a hit counts as coming from the front
        // and from the back alike.
        return true;
    }
    // The unit's clockwise yaw is converted first, so that it can be compared with the angle
    // GetDegreeByXZ gives for the bullet. With a width of 180 degrees, front and back are each a
    // half plane.
    const float facing = MathUtility::ConvertClockwiseDegToVectorDeg(defender->GetNode()->Rotation().EulerAngles().y);
    return MathUtility::IsFacingDirection(facing, MathUtility::GetDegreeByXZ(direction), HalfPlane, isFront);
}

bool IsReductionMet(const BuffData& buff, Ref<UnitBase> defender, const IncomingHit& hit) {
    const BuffValues::DamageReduce reduction(buff);
    switch (reduction.Condition()) {
        using enum LocalAppConst::BuffDamageReduceCondition;
    case Always:
        return true;
    case Move:
        return !hit.IsStop;
    case DefenderHpOrMore:
        return defender->GetCurrentHpPerMille() >= reduction.Limit();
    case DefenderHpOrLess:
        return defender->GetCurrentHpPerMille() <= reduction.Limit();
    case LongAttack:
        // A crash is neither a long nor a short attack, whatever weapon comes with it.
        return !hit.IsCrash && MasterUtility::IsLongAttackType(hit.Weapon);
    case ShortAttack:
        return !hit.IsCrash && MasterUtility::IsShortAttackType(hit.Weapon);
    case BossStage:
        return IsBossStage();
    case NotBossStage:
        return !IsBossStage();
    case Front:
        return ComesFrom(/*isFront=*/true, defender, hit.Bullet);
    case Back:
        return ComesFrom(/*isFront=*/false, defender, hit.Bullet);
    }
    return false;
}

} // namespace

// The base constant, the weapon's bonus and the unit's buffs are added in per mille before the
// bounds apply, so a negative bonus can offset a buff. Familiars have bounds of their own.
float BuffManager::GetCriticalProbRate(const MasterData::Weapon& weapon) const {
    const int chance = GetConstInt("critical_prob") + weapon.CriticalProbBonus() + CriticalBuffProbValue;
    return IsFamiliar() ? RateWithin(chance, "critical_prob_min_pet", "critical_prob_max_pet")
                        : RateWithin(chance, "critical_prob_min", "critical_prob_max");
}

float BuffManager::GetCriticalDamageIncRate(const MasterData::Weapon& weapon) const {
    const int factor = GetConstInt("critical_inc") + weapon.CriticalIncBonus() + CriticalBuffIncValue;
    return IsFamiliar() ? RateWithin(factor, "critical_inc_min_pet", "critical_inc_max_pet")
                        : RateWithin(factor, "critical_inc_min", "critical_inc_max");
}

bool BuffManager::JudgeCritical(const MasterData::Weapon& weapon) const {
    return Wins(GetCriticalProbRate(weapon));
}

int BuffManager::CalcCriticalDamage(int damage, const MasterData::Weapon& weapon) const {
    return BuffUtility::GetBuffedValue(damage, GetCriticalDamageIncRate(weapon), false);
}

// Adds up the records whose condition holds, in two separate sums. With 150 per mille and 10
// direct, both under their limits, 200 damage becomes 200 + 30 + 10 = 240. The per mille part is
// taken from the incoming damage alone, so the direct part is not multiplied.
Decimal BuffManager::CalcDamageIncrease(Decimal damage, Ref<UnitBase> defenderUnit, bool isDefenderStop) const {
    if (!HasBuffEffect(BuffEffectId::DamageIncrease)) {
        return damage;
    }
    int perMille = 0;
    int direct = 0;
    for (const HeldBuff& record : GetBuffInfoList(BuffEffectId::DamageIncrease)) {
        if (!IsIncreaseMet(*record->Buff, _unit, defenderUnit, isDefenderStop)) {
            continue;
        }
        const BuffValues::DamageIncrease increase(*record->Buff);
        switch (increase.Kind()) {
        case LocalAppConst::BuffIncreaseType::PerMille:
            perMille += increase.Amount();
            break;
        case LocalAppConst::BuffIncreaseType::Direct:
            direct += DirectIncrease(*record);
            break;
        }
    }
    // The limits hold for the sums, not for single records, so several small buffs reach them just
    // as one large buff does.
    perMille = std::min(perMille, GetConstInt("buff_damage_inc_limit_permil"));
    direct = std::min(direct, GetConstInt("buff_damage_inc_limit_value"));
    return damage + damage * perMille / LocalAppConst::ThousandthRate + direct;
}

bool BuffManager::IsIncurHeadShot(int currentHp, int maxHp) const {
    const Buff buff = GetBuffByBuffEffectId(BuffEffectId::HeadShot);
    // Boss stages rule out head shots altogether. The health checks leave out a unit that is
    // already dead and keep a maximum of 0 from reaching the percentage below.
    if (!buff || currentHp <= 0 || maxHp <= 0 || IsBossStage()) {
        return false;
    }
    const BuffValues::HeadShot shot(*buff);
    // The roll comes last, so it is made only when the target's health is at or below the buff's
    // threshold.
    return MathUtility::CalcPercentage(currentHp, maxHp, true) <= ThousandthToPercentage(shot.MostHealth()) &&
           Utility::LotteryByThousandthRate(shot.Chance());
}

bool BuffManager::IsCheckMeleeHeadShot() const {
    return BuffUtility::IsEnableMelee(GetBuffByBuffEffectId(BuffEffectId::HeadShot));
}

float BuffManager::GetAvoidanceProbRate() const {
    const int chance = GetTotalBuffIntValue(Column::A, {BuffEffectId::Dodge});
    // Dodge chances from all records add up before the cap: two of 200 per mille give 0.4, unless
    // the limit is lower.
    return chance == 0 ? 0 : ThousandthRateToFloat(std::min(chance, GetConstInt("buff_limit_dodge_prob")));
}

bool BuffManager::JudgeAvoidance() const {
    return Wins(GetAvoidanceProbRate());
}

float BuffManager::GetReduceDamageBuffRate(bool isStop, bool isCrash, const MasterData::Weapon& weapon,
                                           Ref<UnitBulletBase> bullet, bool isInvalidDamageIncrease,
                                           bool isFixedDamage) const {
    // Fixed damage ignores every reduction, including those for standing and crashing.
    if (isFixedDamage) {
        return 0;
    }
    int total = 0;
    if (isStop) {
        total += GetTotalBuffIntValue(Column::A, {BuffEffectId::StandingDamageReduce});
    }
    if (isCrash) {
        total += GetTotalBuffIntValue(Column::A, {BuffEffectId::CrashDamageReduce});
    }
    // The flag and an invalid weapon shut out only the conditional records. The standing and crash
    // reductions above still count.
    if (!isInvalidDamageIncrease && weapon.IsValid()) {
        const IncomingHit hit{isStop, isCrash, weapon, bullet};
        for (const HeldBuff& record : GetBuffInfoList(BuffEffectId::DamageReduce)) {
            const BuffValues::DamageReduce reduction(*record->Buff);
            // Each record rolls for itself on every call, so the total can differ between calls
            // with the same arguments. Call this once per hit and keep the result.
            if (Utility::LotteryByThousandthRate(reduction.Chance()) && IsReductionMet(*record->Buff, _unit, hit)) {
                total += reduction.Reduction();
            }
        }
    }
    // The kinds add up instead of multiplying: 100 for standing and 200 from a record give 300 per
    // mille, or 0.3, if the limit allows it.
    return total == 0 ? 0 : ThousandthRateToFloat(std::min(total, GetConstInt("buff_limit_damage_reduce")));
}

Decimal BuffManager::CalcReducedDamageBuff(Decimal damage, bool isStop, bool isCrash, const MasterData::Weapon& weapon,
                                           Ref<UnitBulletBase> bullet, bool isInvalidDamageIncrease,
                                           bool isFixedDamage) const {
    if (damage <= 0) {
        return 0;
    }
    const float rate = GetReduceDamageBuffRate(isStop, isCrash, weapon, bullet, isInvalidDamageIncrease, isFixedDamage);
    // Damage is rounded down only when something was reduced: 15 at a rate of 0.3 leaves 10.5 and
    // becomes 10, while at a rate of 0 it passes through with its fraction. The lower bound of 0
    // keeps a rate above 1 from turning damage into healing.
    return rate == 0 ? damage : std::max(Decimal(0), (damage - damage * Decimal(rate)).Floor());
}

bool BuffManager::IsImmuneDebuff(const Buff& debuff) const {
    // Each immunity that lists the debuff's effect rolls its own chance, and one success is
    // enough. Two of 500 per mille therefore ward off about 75 percent.
    const auto wardsItOff = [&](const HeldBuff& immunity) {
        const BuffValues::DebuffImmunity values(*immunity->Buff);
        const std::vector<int> effects = MasterUtility::GetDelimitedIntList(values.Effects());
        return std::ranges::count(effects, debuff->BuffEffectId) > 0 &&
               Utility::LotteryByThousandthRate(values.Chance());
    };
    // The null check has to come first, because the lambda reads the debuff without asking.
    return debuff && GetBuffInfoList(BuffEffectId::DebuffImmunity).Any(wardsItOff);
}

} // namespace Quor
