/*
 * Decides which weapons a unit holds and swaps them. `InitWeaponCondition` turns the character's
 * weapon slots into conditions, from which `GetWeaponId` draws one by weight among those that fit
 * the current health. `ChangeWeapon` and `LoadAllWeaponsBullet` both end in `SetWeapon`, which
 * exchanges the weapon buffs and refreshes attack, fire interval and attack handler. The
 * conditions must therefore be built before any weapon is drawn.
 */
#include "battle/buffs/buff_manager.h"
#include "battle/units/unit_base.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/weapons.h"
#include "protocol/local_app_const.h"

#include <algorithm>

namespace Quor {
namespace {

Decimal CorrectionFactor(const MasterData::Weapon& weapon, int perMille) {
    // Made a `Decimal` before dividing, so 1500 over a rate of 1000 gives 1.5 and not 1. Without a
    // weapon the factor is neutral.
    return weapon.IsValid() ? Decimal(perMille) / LocalAppConst::ThousandthRate : 1;
}

} // namespace

bool UnitBase::WeaponCondition::Holds(int hpPercentage) const {
    // Two zeros mean no condition. Otherwise both ends count, so the bands 0 to 50 and 50 to 100
    // both hold at 50.
    const bool isAlways = ConditionHighPercentage == 0 && ConditionLowPercentage == 0;
    return isAlways || (ConditionLowPercentage <= hpPercentage && hpPercentage <= ConditionHighPercentage);
}

// The six lists run in parallel by slot, so each must be at least as long as the weapon list.
// Empty slots are left out.
void UnitBase::InitWeaponCondition() {
    const auto weapons = Character.WeaponList();
    const auto chains = Character.WeaponChainToList();
    const auto secondChains = Character.WeaponChainTo2List();
    const auto weights = Character.WeaponWeightList();
    const auto highs = Character.WeaponConditionHighList();
    const auto lows = Character.WeaponConditionLowList();

    _weaponConditionList.clear();
    for (std::size_t slot = 0; slot < weapons.size(); ++slot) {
        if (weapons[slot] != 0) {
            _weaponConditionList.push_back({.Weapons = {weapons[slot], chains[slot], secondChains[slot]},
                                            .Weight = weights[slot],
                                            .ConditionHighPercentage = ThousandthToPercentage(highs[slot]),
                                            .ConditionLowPercentage = ThousandthToPercentage(lows[slot])});
        }
    }
}

bool UnitBase::HasMultiWeapon() const {
    const auto weapons = Character.WeaponList();
    // Looks past the first slot, which takes for granted that the list has at least one entry.
    return Type == UnitType::Enemy && std::any_of(weapons.begin() + 1, weapons.end(), [](int id) { return id != 0; });
}

UnitBase::WeaponIds UnitBase::GetWeaponId() {
    if (!HasMultiWeapon()) {
        return {Character.Weapon1(), Character.Weapon1ChainTo(), Character.Weapon1ChainTo2()};
    }
    const int hpPercentage = GetCurrentHpPercentage();
    OrderedMap<int, int> weights;
    for (const WeaponCondition& condition : _weaponConditionList) {
        if (condition.Holds(hpPercentage)) {
            // Keyed by weapon id, so a weapon that fits in two slots is one entry, with the later
            // slot's weight.
            weights[condition.Weapons.WeaponId] = condition.Weight;
        }
    }
    std::vector<int> drawn;
    Utility::Lottery(weights, drawn, 1);
    // When no band fits there is nothing to draw, and the ids stay 0.
    if (drawn.empty()) {
        return {};
    }
    const auto isDrawn = [&](const WeaponCondition& condition) { return condition.Weapons.WeaponId == drawn.front(); };
    return std::ranges::find_if(_weaponConditionList, isDrawn)->Weapons;
}

void UnitBase::ChangeWeapon() {
    const WeaponIds ids = GetWeaponId();
    if (ids.WeaponId != Weapon.Id() && MasterUtility::GetWeapon(ids.WeaponId).IsValid()) {
        SetWeapon(ids);
    }
}

// An enemy with several weapons is left holding the last in the list until `ChangeWeapon` next
// draws.
void UnitBase::LoadAllWeaponsBullet() {
    if (!HasMultiWeapon()) {
        ChangeWeapon();
        return;
    }
    for (const WeaponCondition& condition : _weaponConditionList) {
        SetWeapon(condition.Weapons);
    }
}

void UnitBase::SetWeapon(const WeaponIds& ids) {
    SetWeapon(MasterUtility::GetWeapon(ids.WeaponId), MasterUtility::GetWeapon(ids.ChainWeaponId),
              MasterUtility::GetWeapon(ids.ChainWeapon2Id));
}

// The old weapons go first, while their buffs can still be removed. The new one must be in place
// before the fire interval is read from it, and `RecalcBuff` comes last to take in both the new
// base values and the new buffs. Parameters are taken by value, so that clearing the members can't
// affect them.
void UnitBase::SetWeapon(MasterData::Weapon weapon, MasterData::Weapon chain, MasterData::Weapon chain2) {
    DropWeapons();
    Weapon = weapon;
    ChainWeapon = chain;
    ChainWeapon2 = chain2;
    UnitStatus.Atk = GetAtk(WeaponTakeType::Higher);
    UnitStatus.DefaultBulletFireInterval = GetDefaultBulletFireInterval();
    SetAttackHandler();
    if (BuffManager) {
        BuffManager->AddWeaponBuff(Weapon);
    }
    RecalcBuff();
}

void UnitBase::DropWeapons() {
    // Works on a reference to empty the member itself, after the buffs have been removed by means
    // of it.
    const auto drop = [this](MasterData::Weapon& weapon) {
        if (weapon.IsValid() && BuffManager) {
            BuffManager->RemoveWeaponBuff(weapon);
        }
        weapon = {};
    };
    drop(Weapon);
    drop(ChainWeapon);
    drop(ChainWeapon2);
    std::ranges::for_each(SlaveWeapons, drop);
    SlaveWeapons.clear();
}

float UnitBase::GetDefaultBulletFireInterval() const {
    // An `AttackInterval` of 1500 gives 1.5 seconds.
    return ThousandthRateToFloat(Weapon.AttackInterval());
}

Decimal UnitBase::GetAttackCorrectionGround(const MasterData::Weapon& weapon) {
    return CorrectionFactor(weapon, weapon.AttackCorrectionGround());
}

Decimal UnitBase::GetAttackCorrectionAir(const MasterData::Weapon& weapon) {
    return CorrectionFactor(weapon, weapon.AttackCorrectionAir());
}

} // namespace Quor
