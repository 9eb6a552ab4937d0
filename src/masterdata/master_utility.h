#pragma once

#include "base/shared.h"
#include "protocol/schema/fwd.h"
#include "protocol/schema/table_set.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Quor {

class BuffManager;
class DateTime;
class PlayerUnit;
template <class Key, class Value>
class OrderedMap;
template <class T>
class Ref;

namespace LocalAppConst {
enum class AttributeType;
enum class TriggerHelpScene;
} // namespace LocalAppConst

namespace MasterConst {
enum class MapWallAttribute;
}

namespace MasterData::Wrapper {
struct BuffData;
class SystemVoiceWrapperData;
} // namespace MasterData::Wrapper

using MasterData::Wrapper::BuffData;

/// Every question that the game asks of the master tables. Main thread only.
///
/// A miss gives the empty row (`IsValid` is false) or an empty list. Of several matches the lowest id wins, and lists
/// are in id order. Asking about a table that is not loaded throws. To read a row, include its table's header, as in
/// "protocol/schema/items.h".
namespace MasterUtility {

constexpr int TimeBonusAbilityId = 111;

enum class WaveMode { Enemy = 0, NPC = 1 };

// Whole tables

/// The tables that `MasterDataManager` holds.
const MasterData::TableSet& LoadedTables();

template <class TRoot>
TRoot GetTable() {
    return LoadedTables().Get<TRoot>();
}

/// Forgets remembered answers. Call it whenever the tables are released.
void ClearCache();

// Constants. One that is missing or malformed reads as 0, the empty text or the default.

int GetConstInt(std::string_view key);
float GetConstFloat(std::string_view key);
std::string GetConstString(std::string_view key);
/// The first answer for a key is kept, whatever default later calls pass.
bool GetConstBoolOrDefault(std::string_view key, bool defaultValue);
std::string GetLocalConstString(std::string_view key);

/// The numbers of a ";" list. Pieces that are not numbers are skipped.
std::vector<int> GetDelimitedIntList(std::string_view val);

// Terms and events. Times are Unix seconds, and a default `DateTime` means the server's now.

/// (0, 0) is always open; any other term is open strictly between its ends.
bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt);
bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt, DateTime now);
bool IsLeftPastTime(std::int64_t time1, std::int64_t time2);
/// The time as a local date-time.
DateTime DataEndTime(std::int64_t time);
bool IsTargetCountry(int eventManagementId);
/// Tests the event's term, or the given one when the event id is 0.
bool IsHoldEvent(int eventManagementId, std::int64_t startAt, std::int64_t endAt, DateTime dateTime);
/// Whether a dated row is on offer to this player now.
bool IsCheckLimitTimeAndCountry(std::int64_t startAt, std::int64_t endAt, int eventManagementId);
/// The events held in the player's country.
std::vector<MasterData::EventManagement> GetCheckLimitTimeAndCountryEventList();
std::vector<MasterData::EventManagement> GetCheckLimitTimeAndCountryEventList(DateTime dateTime);
MasterData::EventManagement GetEventManagement(int id);
std::vector<MasterData::EventLoginBonus> GetEventLoginBonusList();
MasterData::EventLoginBonus GetEventLoginBonus(int id);
std::vector<MasterData::EventLoginBonusReward> GetEventLoginBonusRewardList(int groupId);
MasterData::EventQuest GetEventQuest(int id);
std::vector<MasterData::EventQuestLevel> GetEventQuestLevels();
/// Whether a box gacha is still open although its event is over.
bool ShowBoxEvent();

// Items, shops, seasons and gachas

MasterData::Item GetItem(int id);
MasterData::Item GetItemEquipment(int valueId);
MasterData::Item GetItemComic(int comicId);
int GetCurrency(bool isGold);
int GetPaidOnlyCurrency(bool isGold);
std::vector<MasterData::ShopItem> GetShopItemList(int shopItemGroupKey);
MasterData::ShopItem GetShopItemFirst(int shopItemGroupKey);
MasterData::Shop GetShop(int id);
MasterData::ShopPack GetShopPackID(int id);
/// By price tier; `GetShopPackID` finds a pack by its id.
MasterData::ShopPack GetShopPack(int tierId);
/// Only the packs on sale now.
std::vector<MasterData::ShopPack> GetShopPackList(int shopId);
std::vector<MasterData::Present> GetPresetns(int shopId);
MasterData::Tier GetTier(int id);
MasterData::Tier GetTier(std::string_view productId);
MasterData::Tier GetTierToAndroid(std::string_view androidProductId);
MasterData::Season GetSeason(int seasonId);
MasterData::Season GetSeasonForPassPriceValue(int value);
/// In step order.
std::vector<MasterData::SeasonReward> GetSeasonRewards(int seasonId);
MasterData::Gacha GetGacha(int gachaId);
MasterData::Gacha GetGachaData(int tierId);
std::vector<MasterData::Gacha> GetGachaPairGroup(int category, int pairGroup);
std::vector<MasterData::GachaItemSet> GetGachaItemSet(int groupId);
std::vector<MasterData::BoxGachaItemSet> GetBoxGachaItemSet(int groupId);
MasterData::Achievement GetAchievement(int achievementsId);
MasterData::PurchaseBonusCampaign GetPurchaseBonusCampaign(int id);
/// Recipes are found by their materials.
MasterData::Recipe GetRecipe(int itemId);
std::vector<MasterData::Recipe> GetRecipes(int itemId);
/// The recipes that use all of the items; nothing at all when no item is given.
std::optional<std::vector<MasterData::Recipe>> GetRecipe(const std::vector<int>& itemIds);
MasterData::Disassembly GetDisassembly(int equipmentId);

// Languages, resources and story

std::vector<MasterData::Language> GetLanguageList();
MasterData::Language GetLanguage(std::string_view language);
MasterData::ResourceBgm GetResourceBgm(int id);
MasterData::ResourceSe GetResourceSe(int id);
MasterData::ResourceVoice GetResourceVoice(int id);
MasterData::PrefabConfiguration GetPrefabConfiguration(std::string_view prefab);
MasterData::PrefabConfiguration GetPrefabConfigurationByKeyname(std::string_view keyname);
MasterData::Scenario GetScenario(int id);
MasterData::AdvCharacter GetAdvCharacterByKeyName(std::string_view keyName);
std::vector<MasterData::Comic> GetComics();
MasterData::Comic GetComic(int id);
std::vector<MasterData::ComicText> GetComicTextList(int comicId);
std::vector<MasterData::TriggerHelp> GetTriggerHelperData(LocalAppConst::TriggerHelpScene scene);
MasterData::ClearRankInfo GetClearRankInfo(int id);
std::vector<MasterData::Item> GetSystemVoiceItems();
/// Agents' system voices are not offered: both lookups answer with no record.
Shared<MasterData::Wrapper::SystemVoiceWrapperData> GetSystemVoiceById(int id);
Shared<MasterData::Wrapper::SystemVoiceWrapperData> GetSystemVoiceByVeyraId(int veyraId);

// Agents, characters, weapons and equipment

MasterData::Veyra GetVeyra(int id);
MasterData::Veyra GetVeyraByCharacterId(int characterId);
MasterData::Veyra GetVeyraByUserVeyraId(int userVeyraId);
MasterData::Veyra GetVeyraForRequirePriceValue(int value);
/// Throws `FormatError` for a malformed list.
std::vector<int> GetShopPackIdsByVeyra(const MasterData::Veyra& veyra);
MasterData::Veyra GetVeyraByShopItems(const std::vector<MasterData::ShopItem>& shopItems);
int GetVeyraTimeBonus(int id, int veyraLevel);
MasterData::VeyraGrade GetVeyraGrade(int grade);
MasterData::Character GetCharacter(int id);
MasterData::Character GetCharacterByVeyraId(int veyraId);
MasterData::CharacterLevel GetCharacterLevel(int id);
int GetCharacterLevelExp(int id);
MasterData::Weapon GetWeapon(int id);
MasterData::Weapon GetWeaponByEquipmentId(int equipmentId, bool isLong);
MasterData::WeaponCategory GetWeaponCategory(int id);
MasterData::Equipment GetEquipment(int id);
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

// Abilities and specs

MasterData::Ability GetAbility(int id);
int GetAbilityMaxLevel(int abilityId);
bool CheckAvailableAbility(int abilityId);
/// Whether every ability is at its limit.
bool IsLevelLimitAbility();
/// Whether the player can pay for the upgrade, and its price.
std::pair<bool, int> CheckLevelUpAbilityGold(int levelUpAbilityCount);
MasterData::AbilitySpec GetAbilitySpec(int abilityId, int level);
std::string GetAbilitySpecDesctiption(int abilityId, int level);
MasterData::Spec GetSpec(int id);
MasterData::Spec GetSpecOfUserAbilityBySpecEffectId(int specEffectId);

// Buffs, skills and effects

/// Empty when there is no such buff. One id always gives the same object.
Shared<const BuffData> GetBuff(int id);
/// The buffs that a battle-buff spec lists. Ids without a buff are skipped.
std::vector<Shared<const BuffData>> GetBuffList(const MasterData::Spec& spec);
Shared<const BuffData> GetRageBuff();
/// Value B at the level.
int GetBuffValue(int buffId, int level);
std::string GetBuffText(int buffId, int level, bool isLevelLimit);
std::string ReplaceBuffValueText(int level, bool isLevelLimit, const std::string& buffText, int value,
                                 int growthGroupId, int textType, std::string_view replaceKey);
MasterData::BuffPriority GetBuffPriority(int id);
MasterData::Growth GetGrowth(int groupId, int level);
MasterData::BuffEffect GetBuffEffect(int id);
std::string GetBuffGuageIconByBuffEffectId(int id);
MasterData::Skill GetSkill(int id);
MasterData::BuffEffect GetBuffEffectFindBySkill(int skillId);
bool IsEffectBuffTargetWeaponCategory(int skillId, const std::vector<int>& targetWeaponCategoryList);
bool IsEffectBuffTargetWeaponCategory(int skillId, int targetWeaponCategory);
/// Whether the stat that the skill raises has reached its cap.
bool IsEffectBuffUpperLimitValue(int skillId, const std::vector<Ref<PlayerUnit>>& unitList);
bool IsEffectBuffUpperLimitValue(int skillId, Ref<PlayerUnit> unit);
/// Skill id to weight, for the skills that `buffManager` can still take; an empty handle takes all.
OrderedMap<int, int> GetSkillSelectList(int groupId, Ref<BuffManager> buffManager);
OrderedMap<int, int> GetSkillSelectListByChapterId(int chapterId, Ref<BuffManager> buffManager);
MasterData::Rarity GetRarity(int id);
MasterData::Effect GetEffect(int id);
MasterData::SpecialSkill GetSpecialSkill(int id);
std::vector<MasterData::ChapterBuff> GetChapterBuffs();
/// The agent's event bonuses as of `dateTime`.
std::vector<MasterData::ChapterBuff> GetChapterBuffList(int veyraId, DateTime dateTime);

// Chapters and stages

MasterData::Chapter GetChapter(int id);
MasterData::Stage GetStageByStageNumber(int chapterId, int stageNumber);
std::vector<MasterData::Stage> GetStages(int chapterId);
int GetMaxStage(int chapterId);
/// The elements of the chapter's stages: first those they are weak to (true), then those they resist.
std::vector<std::pair<LocalAppConst::AttributeType, bool>> GetStageAttributeFromChapter(int chapterId);
std::string GetAttributeText(LocalAppConst::AttributeType type);
MasterData::Floor GetFloor(int id);
/// One of the floor's walls for that side, at random.
MasterData::Wall GetWall(int floorId, MasterConst::MapWallAttribute attribute);
MasterData::Wave GetWave(int id);
WaveMode GetWaveMode(const MasterData::Wave& wave);
MasterData::Npc GetNpc(int id);
MasterData::Npc GetNpcByStageNumber(int chapterId, int stageNumber);
MasterData::Roulette GetRoulette(int id);
std::vector<MasterData::Roulette> GetRouletteList(int groupId);
bool HasRespawn(const MasterData::Character& character);

} // namespace MasterUtility
} // namespace Quor
