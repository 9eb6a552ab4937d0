/*
 * Turns the buffs in force into the numbers a unit works with, such as rates for attack, health,
 * healing and attack interval. Values are summed as whole thousandths, clamped where a limit
 * applies, and only then made into a factor around 1. RecalcBuff stores the common rates in
 * fields, and the methods that apply a rate to an attack, health or healing value read those
 * fields, so they show a change of buffs only after it has run. The experience and interval rates
 * are worked out on each call instead. Familiars use their own effects and limits for attack and
 * interval.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/current_player.h"
#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/constants.h"
#include "protocol/local_app_const.h"
#include "rules/buff_utility.h"

#include <algorithm>
#include <cmath>

namespace Quor {

namespace Effect = BuffEffectId;
using MasterUtility::GetConstInt;

namespace {

constexpr int FullPercent = 100;

/// The constants that say how far a sum may fall and rise.
struct Limits {
    // Names an amount of decrease, which LimitedRate negates to get the lower bound.
    std::string_view FallKey;
    std::string_view RiseKey;
};

constexpr Limits AttackLimits{"buff_limit_atk_min", "buff_limit_atk_max"};
constexpr Limits PetAttackLimits{"buff_limit_atk_min_pet", "buff_limit_atk_max_pet"};
constexpr Limits IntervalLimits{"buff_limit_atkinterval_min", "buff_limit_atkinterval_max"};
constexpr Limits PetIntervalLimits{"buff_limit_atkinterval_min_pet", "buff_limit_atkinterval_max_pet"};
constexpr Limits AmmoSpeedLimits{"buff_limit_ammo_speed_min", "buff_limit_ammo_speed_max"};

// A sum of 0 gives 1, 200 gives 1.2 and -300 gives 0.7.
float ToRate(int sum) {
    return 1 + ThousandthRateToFloat(sum);
}

// These two look up only the limit that can matter, and none for the usual sum of 0.
float CappedRate(int sum, std::string_view riseKey) {
    // Only a gain is limited: 700 under a limit of 500 gives 1.5, while a negative sum passes
    // unchanged.
    return ToRate(sum > 0 ? std::min(sum, GetConstInt(riseKey)) : sum);
}

float LimitedRate(int sum, const Limits& limits) {
    // With a fall limit of 800, a sum of -900 is raised to -800 and gives 0.2.
    return sum < 0 ? ToRate(std::max(sum, -GetConstInt(limits.FallKey))) : CappedRate(sum, limits.RiseKey);
}

bool IsRageMode() {
    const Ref<Player> player = CurrentPlayer();
    return player && player->IsRageMode;
}

} // namespace

// Must run after the buffs change, or the stored rates stay behind. The callback comes last so
// that the unit reads the new values, and it is skipped while no callback or unit is set.
void BuffManager::RecalcBuff() {
    AttackBuffRate = GetAttackBuffRate(0, 0, /*isMelee=*/false);
    AmmoSpeedBuffRate = GetAmmoSpeedBuffRate(0, 0);
    CriticalBuffProbValue = GetCriticalBuffProbValue();
    CriticalBuffIncValue = GetCriticalBuffIncValue();
    HpBuffRate = GetHpBuffRate();
    HealBuffRate = GetHealBuffRate(/*isLvUp=*/false);
    LvUpHealBuffRate = GetHealBuffRate(/*isLvUp=*/true);
    DropHealBuffRate = GetDropHealRate();
    if (_onAddInfo && _unit) {
        _onAddInfo();
    }
}

// Adds up one value column over all records in force for the given effects. Records that are held
// but outside their stack limit do not count. With isMelee set, buffs that are not enabled for
// melee are left out.
int BuffManager::GetTotalBuffIntValue(Column column, std::initializer_list<int> buffEffectIds, bool isMelee) const {
    // Pairs each value with its growth group. The order must match Column, whose number is the
    // index.
    static constexpr std::pair<int BuffData::*, int BuffData::*> Columns[] = {
        {&BuffData::ValueAInt, &BuffData::ValueAGrowthGroupId}, {&BuffData::ValueBInt, &BuffData::ValueBGrowthGroupId},
        {&BuffData::ValueCInt, &BuffData::ValueCGrowthGroupId}, {&BuffData::ValueDInt, &BuffData::ValueDGrowthGroupId},
        {&BuffData::ValueEInt, &BuffData::ValueEGrowthGroupId}, {&BuffData::ValueFInt, &BuffData::ValueFGrowthGroupId},
        {&BuffData::ValueGInt, &BuffData::ValueGGrowthGroupId},
    };
    const auto [value, growthGroupId] = Columns[static_cast<int>(column)];

    int total = 0;
    for (const int buffEffectId : buffEffectIds) {
        if (!MayHold(buffEffectId)) {
            continue;
        }
        for (const HeldBuff& record : InForce(buffEffectId).View()) {
            if (!isMelee || BuffUtility::IsEnableMelee(record->Buff)) {
                const BuffData& buff = *record->Buff;
                // The level belongs to the record rather than the buff, so the same buff from two
                // pieces of equipment can add different amounts.
                total += BuffUtility::GetIntValue(buff.*value, buff.*growthGroupId, record->Level);
            }
        }
    }
    return total;
}

// Gains and losses are offset before the limit is applied: a gain of 500 and a loss of 200 give
// 1.3. The two arguments let a caller add amounts that do not come from held buffs.
float BuffManager::GetAttackBuffRate(int addBuffValue, int addDebuffValue, bool isMelee) const {
    const bool isFamiliar = IsFamiliar();
    const auto sumOfA = [&](std::initializer_list<int> ids) { return GetTotalBuffIntValue(Column::A, ids, isMelee); };

    int gain = addBuffValue + sumOfA({isFamiliar ? Effect::FamiliarAttackIncrease : Effect::AttackIncrease});
    // Rage mode is read from the current player, whichever unit this manager serves. Testing the
    // effect first spares that lookup for units without it.
    if (HasBuffEffect(Effect::RageModeAttack) && IsRageMode()) {
        gain += sumOfA({Effect::RageModeAttack});
    }

    // Extra shots are paid for in attack: the directional shots carry the cost in column A, the
    // multi attacks in column B.
    int loss = addDebuffValue + sumOfA({Effect::FrontShot, Effect::DiagonalShot, Effect::SideShot});
    loss += GetTotalBuffIntValue(Column::B, {Effect::MultiAttack, Effect::FamiliarMultiAttack}, isMelee);
    if (isFamiliar) {
        loss += sumOfA({Effect::FamiliarFrontShot, Effect::FamiliarDiagonalShot});
    }
    return LimitedRate(gain - loss, isFamiliar ? PetAttackLimits : AttackLimits);
}

float BuffManager::GetAmmoSpeedBuffRate(int addBuffValue, int addDebuffValue) const {
    // Held buffs can only slow the ammo here; a gain has to come in through addBuffValue.
    const int slowing = GetTotalBuffIntValue(Column::A, {Effect::AmmoSpeedDecrease});
    return LimitedRate(addBuffValue - addDebuffValue - slowing, AmmoSpeedLimits);
}

int BuffManager::GetCriticalBuffProbValue() const {
    return GetTotalBuffIntValue(Column::A,
                                {IsFamiliar() ? Effect::FamiliarCriticalIncrease : Effect::CriticalIncrease});
}

int BuffManager::GetCriticalBuffIncValue() const {
    // The same effect holds the probability in column A and the increase in column B.
    return GetTotalBuffIntValue(Column::B,
                                {IsFamiliar() ? Effect::FamiliarCriticalIncrease : Effect::CriticalIncrease});
}

float BuffManager::GetHpBuffRate() const {
    return ToRate(GetTotalBuffIntValue(Column::A, {Effect::HpIncrease}));
}

float BuffManager::GetHealBuffRate(bool isLvUp) const {
    const int levelUpBonus = isLvUp ? GetTotalBuffIntValue(Column::A, {Effect::LevelUpHealIncrease}) : 0;
    // One limit covers both parts together: 300 plus a level-up bonus of 400 under a limit of 500
    // gives 1.5.
    return CappedRate(GetTotalBuffIntValue(Column::A, {Effect::HealIncrease}) + levelUpBonus, "buff_limit_heal");
}

float BuffManager::GetDropHealRate() const {
    // Column B of the healing effect serves drops, while its column A feeds GetHealBuffRate. No
    // limit applies to this sum.
    return ToRate(GetTotalBuffIntValue(Column::B, {Effect::HealIncrease}) +
                  GetTotalBuffIntValue(Column::A, {Effect::DropHealIncrease}));
}

float BuffManager::GetExpBuffRate() const {
    return CappedRate(GetTotalBuffIntValue(Column::A, {Effect::ExpIncrease}), "buff_limit_exp");
}

// Attack speed counts as a shorter interval, so it is subtracted: a lengthening of 100 against a
// shortening of 300 gives 0.8, and an interval of 2 becomes 1.6.
float BuffManager::AttackIntervalRate(int lengthening) const {
    const bool isFamiliar = IsFamiliar();
    const int speedEffect = isFamiliar ? Effect::FamiliarAttackSpeedIncrease : Effect::AttackSpeedIncrease;
    const int shortening = GetTotalBuffIntValue(Column::A, {speedEffect});
    return LimitedRate(lengthening - shortening, isFamiliar ? PetIntervalLimits : IntervalLimits);
}

float BuffManager::CalcAttackSpeedBuff(float attackInterval) const {
    const int lengthening = GetTotalBuffIntValue(Column::C, {Effect::MultiAttack, Effect::FamiliarMultiAttack});
    return AttackIntervalRate(lengthening) * attackInterval;
}

float BuffManager::AttackSpeedRate() const {
    // Leaves out the familiar multi attack, which CalcAttackSpeedBuff includes.
    return AttackIntervalRate(GetTotalBuffIntValue(Column::C, {Effect::MultiAttack}));
}

int BuffManager::GetBuffedAttackValue(int attackValue) const {
    return BuffUtility::GetBuffedValue(attackValue, AttackBuffRate, false);
}

int BuffManager::GetBuffedHpValue(int hpValue) const {
    return BuffUtility::GetBuffedValue(hpValue, HpBuffRate, false);
}

int BuffManager::GetBuffedHealValue(int healValue, bool isLvUp) const {
    return BuffUtility::GetBuffedValue(healValue, isLvUp ? LvUpHealBuffRate : HealBuffRate, false);
}

int BuffManager::GetBuffedHpDropValue(int hpDropValue) const {
    return BuffUtility::GetBuffedValue(hpDropValue, DropHealBuffRate, false);
}

int BuffManager::GetAttackHandOver(int attackValue) const {
    const Buff buff = GetBuffByBuffEffectId(Effect::AttackHandOver);
    const float share = buff ? BuffValues::AttackHandOver(*buff).Share() : 0;
    // Rounds up, so a share of 0.25 of 10 gives 3. Without the buff the share is 0 and so is the
    // result.
    return static_cast<int>(std::ceil(share * static_cast<float>(attackValue)));
}

int BuffManager::GetRageBuffAttack() const {
    const Buff buff = GetBuffByBuffEffectId(Effect::Rage);
    if (!buff) {
        return 0;
    }
    const auto [hp, maxHp] = _unit->GetCurrentAndMaxHp();
    // Grows with missing health: at 70 percent and a gain of 2 the result is 30 times 2, which is
    // 60. A unit without health gets nothing.
    return hp < 1 || maxHp < 1 ? 0 : (FullPercent - _unit->GetCurrentHpPercentage()) * BuffValues::Rage(*buff).Gain();
}

// Gives the empty buff rather than null for another effect or one not in force, because the three
// methods below dereference the result unchecked.
BuffManager::Buff BuffManager::MultiAttackBuff(int buffEffectId) const {
    const bool isMultiAttack = buffEffectId == Effect::MultiAttack || buffEffectId == Effect::FamiliarMultiAttack;
    return isMultiAttack && HasBuffEffect(buffEffectId) ? GetBuffByBuffEffectId(buffEffectId) : BuffData::Empty();
}

float BuffManager::GetBuffAttackInterval(int buffEffectId) const {
    return BuffValues::MultiAttack(*MultiAttackBuff(buffEffectId)).Gap();
}

int BuffManager::GetBuffAttackCount(int buffEffectId) const {
    return BuffValues::MultiAttack(*MultiAttackBuff(buffEffectId)).Count();
}

bool BuffManager::IsMultiAttackLockHeading(int buffEffectId) const {
    return BuffValues::MultiAttack(*MultiAttackBuff(buffEffectId)).KeepsHeading();
}

} // namespace Quor
