#include "battle/buffs/buff_cond.h"

#include "battle/flow/battle_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/weapons.h"
#include "rules/buff_utility.h"

namespace Quor {

BuffCond::BuffCond(const BuffInfo& buffInfo)
    : Buff(buffInfo.Buff), Source(buffInfo), IsPermanent(Buff->Time < 1),
      EndTime(Now() + ThousandthRateToFloat(Buff->Time)) {
    switch (EffectId()) {
    case BuffEffectId::Burned:
    case BuffEffectId::Poisoned:
    case BuffEffectId::DebuffStrike:
    case BuffEffectId::VoltStrike:
        StartInterval(Buff->ValueAInt);
        break;
    case BuffEffectId::Electrify:
        StartInterval(Buff->ValueAInt);
        _persistenceBuffEffectTimeInCycle = ThousandthRateToFloat(Buff->ValueBInt);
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

void BuffCond::StartInterval(int milliseconds) {
    _buffEffectInterval = ThousandthRateToFloat(milliseconds);
    NextBuffEffectTime = Now() + _buffEffectInterval;
}

void BuffCond::StartMeteors() {
    AutoMeteorParam = {.WeaponData = MasterUtility::GetWeapon(Buff->ValueAInt),
                       .FallPattern = static_cast<AutoMeteorParameter::Pattern>(Buff->ValueBInt),
                       .FallCount = Buff->ValueCInt,
                       .MultipleFallInterval = ThousandthRateToFloat(Buff->ValueDInt)};
    StartInterval(AutoMeteorParam.WeaponData.AttackInterval());
}

bool BuffCond::IsIncurBuffEffect() const {
    if (IsEnd()) {
        return false;
    }
    return HasActivePhase() ? Now() <= _persistenceBuffEffectFinishTimeInCycle : Now() >= NextBuffEffectTime;
}

void BuffCond::UpdateNextBuffTime() {
    if (HasActivePhase()) {
        if (Now() < NextBuffEffectTime) {
            return;
        }
        _persistenceBuffEffectFinishTimeInCycle = NextBuffEffectTime + _persistenceBuffEffectTimeInCycle;
    }
    NextBuffEffectTime += _buffEffectInterval;
}

void BuffCond::UpdateRandomIntervalNextBuffTime() {
    const float shortest = ThousandthRateToFloat(Buff->ValueBInt);
    const float longest = ThousandthRateToFloat(Buff->ValueCInt);
    _countInterval = 0;
    _buffEffectInterval = Random::Range(shortest, longest);
}

bool BuffCond::ServesWeaponCategory(int weaponCategoryId) const {
    const int wanted = Buff->ValueDInt;
    return wanted == 0 || wanted == weaponCategoryId;
}

bool BuffCond::IsMeetConditionsWeaponCategory(const UnitBase& unit) const {
    return ServesWeaponCategory(unit.Weapon.WeaponCategory()) ||
           ServesWeaponCategory(unit.ChainWeapon.WeaponCategory()) ||
           ServesWeaponCategory(unit.ChainWeapon2.WeaponCategory());
}

bool BuffCond::IsMeetConditionsHPPerMille(const UnitBase& unit) const {
    const int minHpPerMille = Buff->ValueEInt;
    const int maxHpPerMille = Buff->ValueFInt;
    const int hpPerMille = unit.GetCurrentHpPerMille();
    return minHpPerMille <= hpPerMille && hpPerMille <= maxHpPerMille;
}

int BuffCond::TickDamage() const {
    return BuffUtility::CalcDebuffEffectDamage(Source.DamageValue, ThousandthRateToFloat(Buff->ValueBInt));
}

} // namespace Quor
