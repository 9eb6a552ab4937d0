#pragma once

#include "base/shared.h"
#include "base/shared_list.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"
#include "rules/agents/weapon_take_type.h"

#include <string>
#include <vector>

/// The stats of agents, their equipment and other characters. Every call reads the tables and stores afresh, and what
/// is missing gives 0, null or an empty list.
///
/// `veyraId` names an agent's master row, `userVeyraId` the player's copy of it, and `characterId` its character row.
namespace Quor::CharacterUtility {

using WeaponTakeType = Quor::WeaponTakeType;

// Growth

/// Grows a stat. Rates are applied in double precision before rounding up, so 100 at 1100 per mille is 111.
/// The empty row changes nothing.
int CalcGrowth(int baseValue, const MasterData::Growth& growth);
/// `bonus` is per mille, and rounds as above.
int CalcSpecialWeapon(int weaponAttack, double bonus);
int GetEquipGrowthStatus(int status, int growthGroupId, int level);

// What the player owns

Shared<Server::Models::UserVeyra> GetUserVeyra(int veyraId);
Shared<Server::Models::UserVeyra> GetUserVeyraByUserVeyraId(int userVeyraId);
Shared<Server::Models::UserVeyra> GetUserVeyraByCharacterId(int characterId);
int GetUserVeyraId(int veyraId);
int GetVeyraIdByUserVeyraId(int userVeyraId);
int GetVeyraIdByCharacterId(int characterId);

/// What the agent wears, in the store's order.
SharedList<Shared<Server::Models::UserEquipment>> GetUserEquipmentList(int veyraId);
SharedList<Shared<Server::Models::UserEquipment>> GetUserEquipmentList(int veyraId, LocalAppConst::EquipmentType type);
Shared<Server::Models::UserEquipment> GetUserEquipment(int veyraId, LocalAppConst::EquipmentType type);
Shared<Server::Models::UserEquipment> GetUserEquipmentByUserEquipmentId(int userEquipmentId);
bool IsEquipment(int veyraId, int userEquipmentId);
/// An empty weapon slot gives the agent's starting weapon.
MasterData::Equipment GetEquipment(int veyraId, LocalAppConst::EquipmentType type);
/// Worn or not.
int GetEquipmentItemCount(int equipId);
Shared<Server::Models::UserAbility> GetUserAbility(int abilityId);
Shared<Server::Models::UserItem> GetUserItemByItemId(int itemId);

// Agents. `level` is the level within a battle, and 0 leaves it out.

/// Without equipment. An agent that is not owned counts as of grade 1.
int GetUserVeyraHp(int veyraId, int level = 0);
int GetUserVeyraAttack(int veyraId, int level = 0, bool isRage = false);
int GetUserVeyraTotalHp(int veyraId, int level = 0);
int GetUserVeyraTotalAttack(int veyraId, WeaponTakeType takeType, int level = 0, bool isRage = false);
/// What the next grade adds.
int GetUserVeyraGradeUpHp(int veyraId);
int GetUserVeyraGradeUpAttack(int veyraId);

// Equipment

int GetUserVeyraEquipHp(int veyraId, LocalAppConst::EquipmentType type);
int GetUserVeyraEquipAttack(int veyraId, LocalAppConst::EquipmentType type, WeaponTakeType takeType);
/// Only a weapon that is worn counts.
int GetUserVeyraEquipWeaponAttack(int veyraId, WeaponTakeType takeType);
/// All slots, with the bonus of the player's abilities.
int GetUserVeyraAllEquipHp(int veyraId);
int GetUserVeyraAllEquipAttack(int veyraId, WeaponTakeType takeType);
/// With the bonus or penalty for an agent's hand, unless `specialWeaponCategory` is negative.
int GetWeaponAttackByEquipmentId(int equipmentId, bool isLong, int level, int specialWeaponCategory = -1,
                                 int veyraId = 0);
int GetEquipAttackByEquipmentId(int equipmentId, int level);
int GetEquipHpByEquipmentId(int equipmentId, int level);
int GetEquipAttackByUserEquipment(const Shared<Server::Models::UserEquipment>& userEquipment);
int GetEquipHpByUserEquipment(const Shared<Server::Models::UserEquipment>& userEquipment);
/// Whether it is one of the agent's signature pieces.
bool IsSpecialEquipment(int veyraId, int equipmentId);
/// Of the agent's shots, in whole units a second.
float GetEquipmentSpeed(int veyraId);

// Enemies and familiars

int GetCharacterHp(const MasterData::Character& character, int grade);
int GetCharacterWeaponAttack(const MasterData::Character& character, const MasterData::Weapon& weapon, int grade);

// Grades, the roster and the player's level

int GetMaxGrade();
/// "3/10".
std::string GetGradeText(int grade);
/// Owned agents first, and each group in its display order.
std::vector<MasterData::Veyra> SortVeyraList(std::vector<MasterData::Veyra> veyraList,
                                             const SharedList<Shared<Server::Models::UserVeyra>>& userVeyraList);
/// The levels that the latest update of the player's record reached.
std::vector<MasterData::PlayerLevel> GetPlayerLevel();
bool IsPlayerLevelLimit(int level);
/// How full the player's experience gauge is. All three amounts count from the start of the game.
float GetExpRate(int exp, int nowLevelExp, int nextLevelExp, int level);

} // namespace Quor::CharacterUtility

/// Questions about an owned agent, which may be null.
namespace Quor::UserVeyraExtensions {

/// The store's current record of the same agent.
Shared<Server::Models::UserVeyra> GetRenew(const Shared<Server::Models::UserVeyra>& model);
std::string GetGradeText(const Shared<Server::Models::UserVeyra>& model);
/// At the full price, whatever campaign runs.
bool CanGradeUp(const Shared<Server::Models::UserVeyra>& model);
bool CanGradeUpLevel(const Shared<Server::Models::UserVeyra>& model);
/// These two take campaigns into account.
bool HasGradeUpItem(const Shared<Server::Models::UserVeyra>& model);
bool HasGradeUpGold(const Shared<Server::Models::UserVeyra>& model);
/// Below the game's limit, even if the player's level holds it back.
bool NotMaxGradeUp(const Shared<Server::Models::UserVeyra>& model);

} // namespace Quor::UserVeyraExtensions

namespace Quor::UserAbilityExtensions {

int GetRarity(const Shared<Server::Models::UserAbility>& model);
/// "Lv.3" or "Lv.Max".
std::string GetLevelText(const Shared<Server::Models::UserAbility>& model);

} // namespace Quor::UserAbilityExtensions
