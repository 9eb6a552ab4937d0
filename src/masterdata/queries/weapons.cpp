/*
 * Finds weapons, equipment and their levels, and sorts weapons into kinds by attack type, orbit
 * and ammo mobility. The kind tests go through `IsOneOf`, which turns down the empty row, so the
 * result of a failed lookup can be passed straight in and answers false.
 */
#include "masterdata/queries/weapons.h"

#include "masterdata/queries/tables.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/weapon_categories.h"
#include "protocol/schema/weapons.h"
#include "protocol/weapon_const.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;
using enum WeaponConst::AttackType;

namespace {

bool IsOneOf(const Weapon& weapon, std::initializer_list<WeaponConst::AttackType> types) {
    return weapon.IsValid() && std::ranges::count(types, weapon.AttackType()) > 0;
}

bool HasMobility(const Weapon& weapon, WeaponConst::AmmoMobility mobility) {
    // Does not check for the empty row; callers test `IsOneOf` first.
    return weapon.AmmoMobility() == mobility;
}

} // namespace

Weapon GetWeapon(int id) {
    return GetTable<Weapons>().Find(id);
}

Weapon GetWeaponByEquipmentId(int equipmentId, bool isLong) {
    const Equipment equipment = GetEquipment(equipmentId);
    const int weaponId = isLong ? equipment.LongWeaponId() : equipment.ShortWeaponId();
    // Id 0 means the equipment has no weapon of that kind, so the table is not asked.
    return weaponId != 0 ? GetWeapon(weaponId) : Weapon();
}

WeaponCategory GetWeaponCategory(int id) {
    return GetTable<WeaponCategories>().Find(id);
}

Equipment GetEquipment(int id) {
    return GetTable<Equipments>().Find(id);
}

EquipmentLevel GetEquipmentLevel(int groupId, int level) {
    // Both columns are needed, as level 3 can exist in more than one group.
    return GetTable<EquipmentLevels>().First(
        [&](const EquipmentLevel& row) { return row.GroupId() == groupId && row.Level() == level; });
}

bool IsAttackTypeShoot(const Weapon& weapon) {
    return IsOneOf(weapon, {Shoot});
}

bool IsLaser(const Weapon& weapon) {
    return IsOneOf(weapon, {Laser});
}

bool IsParabola(const Weapon& weapon) {
    return IsOneOf(weapon, {Shoot}) && weapon.Orbit() == WeaponConst::Orbit::Parabola;
}

bool IsAmmoMobilityWave(const Weapon& weapon) {
    return IsOneOf(weapon, {Shoot}) && HasMobility(weapon, WeaponConst::AmmoMobility::Wave);
}

bool IsAmmoMobilityRotate(const Weapon& weapon) {
    // Unlike the wave test, this one also accepts `SpreadShoot`.
    return IsOneOf(weapon, {Shoot, SpreadShoot}) && HasMobility(weapon, WeaponConst::AmmoMobility::Rotate);
}

bool IsLongAttackType(const Weapon& weapon) {
    return IsOneOf(weapon, {Shoot, Laser, Range, Remote, RangeSpecialAttack, AreaDamage, SpreadShoot});
}

bool IsShortAttackType(const Weapon& weapon) {
    // Not the opposite of `IsLongAttackType`: an empty row is neither.
    return IsOneOf(weapon, {Melee, Rush, JumpTread});
}

bool CanMultiAttack(const Weapon& weapon) {
    // `IsValid` is tested on its own because `IsOneOf` is false for an empty row, and the negation
    // would make that true.
    return weapon.IsValid() && !IsOneOf(weapon, {Rush, JumpTread});
}

} // namespace Quor::MasterUtility
