/*
 * Finds master-data rows by id and sorts weapons by kind: the lookups return a row by value, and
 * the predicates take such a row, so one lookup serves several questions.
 */
#pragma once

#include "protocol/schema/fwd.h"

namespace Quor::MasterUtility {

MasterData::Weapon GetWeapon(int id);
MasterData::Weapon GetWeaponByEquipmentId(int equipmentId, bool isLong);
MasterData::WeaponCategory GetWeaponCategory(int id);
MasterData::Equipment GetEquipment(int id);
// A level has no single id here: it takes the group and the level together to name a row.
MasterData::EquipmentLevel GetEquipmentLevel(int groupId, int level);

/// The kinds of weapon. All are false for the empty row.
bool IsAttackTypeShoot(const MasterData::Weapon& weapon);
bool IsLaser(const MasterData::Weapon& weapon);
bool IsParabola(const MasterData::Weapon& weapon);
bool IsAmmoMobilityWave(const MasterData::Weapon& weapon);
bool IsAmmoMobilityRotate(const MasterData::Weapon& weapon);
bool IsLongAttackType(const MasterData::Weapon& weapon);
bool IsShortAttackType(const MasterData::Weapon& weapon);
bool CanMultiAttack(const MasterData::Weapon& weapon);

} // namespace Quor::MasterUtility
