/*
 * Works out when a held buff's effect acts. The constructor picks a schedule by effect: a plain
 * interval, a cycle with an acting phase, or a random wait. The first two are moments on the buff
 * clock, asked about through IsIncurBuffEffect and moved on by UpdateNextBuffTime. The random wait
 * is instead compared with the time gathered by AddCountInterval.
 */
#include "battle/buffs/buff_cond.h"

#include "battle/flow/battle_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/weapons.h"
#include "rules/buff_utility.h"

namespace Quor {

// A Time below 1 makes the buff permanent, and IsEnd then ignores EndTime.
BuffCond::BuffCond(const BuffInfo& buffInfo)
    : Buff(buffInfo.Buff), Source(buffInfo), IsPermanent(Buff->Time < 1),
      EndTime(Now() + ThousandthRateToFloat(Buff->Time)) {
    switch (EffectId()) {
    case BuffEffectId::Burned:
    case BuffEffectId::Poisoned:
    case BuffEffectId::DebuffStrike:
    case BuffEffectId::VoltStrike:
        StartInterval(BuffValues::Recurring(*Buff).Interval());
        break;
    case BuffEffectId::Electrify:
        StartInterval(BuffValues::Electrify(*Buff).Cycle());
        _persistenceBuffEffectTimeInCycle = BuffValues::Electrify(*Buff).TimeHeld();
        // The acting phase opens the cycle. With a cycle of 5 and 2 held, a buff that starts at 10
        // acts until 12, and its next phase begins at 15.
        _persistenceBuffEffectFinishTimeInCycle = Now() + _persistenceBuffEffectTimeInCycle;
        break;
    case BuffEffectId::AutoMeteor:
    case BuffEffectId::DebuffAutoMeteor:
    case BuffEffectId::VoltAutoMeteor:
        StartMeteors();
        break;
    case BuffEffectId::RandomIntervalAddBuff:
        UpdateRandomIntervalNextBuffTime();
        break;
    default:
        break;
    }
}

float BuffCond::Now() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    return battle ? battle->BuffTime : 0;
}

void BuffCond::StartInterval(float seconds) {
    _buffEffectInterval = seconds;
    NextBuffEffectTime = Now() + _buffEffectInterval;
}

void BuffCond::StartMeteors() {
    const BuffValues::AutoMeteor meteors(*Buff);
    AutoMeteorParam = {.WeaponData = MasterUtility::GetWeapon(meteors.Weapon()),
                       .FallPattern = meteors.Pattern(),
                       .FallCount = meteors.Count(),
                       .MultipleFallInterval = meteors.Gap()};
    // AutoMeteorParam has to be filled first, as the wait comes from its weapon row.
    StartInterval(ThousandthRateToFloat(AutoMeteorParam.WeaponData.AttackInterval()));
}

bool BuffCond::IsIncurBuffEffect() const {
    if (IsEnd()) {
        return false;
    }
    return HasActivePhase() ? Now() <= _persistenceBuffEffectFinishTimeInCycle : Now() >= NextBuffEffectTime;
}

// Moves on by one interval a call, so after a long stall the effect stays due until repeated calls
// catch up.
void BuffCond::UpdateNextBuffTime() {
    if (HasActivePhase()) {
        if (Now() < NextBuffEffectTime) {
            return;
        }
        // Must come before the due time moves: due at 15 with 2 held gives 17, and only then does
        // 15 become 20.
        _persistenceBuffEffectFinishTimeInCycle = NextBuffEffectTime + _persistenceBuffEffectTimeInCycle;
    }
    NextBuffEffectTime += _buffEffectInterval;
}

void BuffCond::UpdateRandomIntervalNextBuffTime() {
    const BuffValues::RandomIntervalAddBuff gift(*Buff);
    // Time counted beyond the old wait is dropped, not carried into the new one.
    _countInterval = 0;
    _buffEffectInterval = Random::Range(gift.ShortestWait(), gift.LongestWait());
}

bool BuffCond::ServesWeaponCategory(int weaponCategoryId) const {
    const int wanted = BuffValues::RandomIntervalAddBuff(*Buff).WeaponCategory();
    // A wanted category of 0 accepts every weapon.
    return wanted == 0 || wanted == weaponCategoryId;
}

bool BuffCond::IsMeetConditionsWeaponCategory(const UnitBase& unit) const {
    return ServesWeaponCategory(unit.Weapon.WeaponCategory()) ||
           ServesWeaponCategory(unit.ChainWeapon.WeaponCategory()) ||
           ServesWeaponCategory(unit.ChainWeapon2.WeaponCategory());
}

bool BuffCond::IsMeetConditionsHPPerMille(const UnitBase& unit) const {
    const BuffValues::RandomIntervalAddBuff gift(*Buff);
    const int hpPerMille = unit.GetCurrentHpPerMille();
    // Both bounds are inclusive: with 0 to 300, a unit at exactly 300 per mille still qualifies.
    return gift.LeastHealth() <= hpPerMille && hpPerMille <= gift.MostHealth();
}

int BuffCond::TickDamage() const {
    return BuffUtility::CalcDebuffEffectDamage(Source.DamageValue, BuffValues::Burned(*Buff).Share());
}

} // namespace Quor
