/*
 * Answers questions about an owned piece of equipment, such as its wearer, level and upgrade
 * price, and about the slots that the player's level opens. For an upgrade, the piece's master row
 * gives the level limit and the group of level rows, and the row after the current level gives the
 * price. The HasLevelUp checks pass that full price through CampaignUtility before comparing it
 * with what the player owns. Each function that takes a piece reads through it at once, so it must
 * not be null.
 */
#include "rules/equipment_extensions.h"

#include "masterdata/queries/constants.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/equipment_slots.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "rules/agents/character_utility.h"
#include "rules/campaign_utility.h"
#include "rules/text/text_manager.h"

namespace Quor::UserEquipmentExtensions {

namespace {

// The target under which campaigns for both the gold and the material of a level-up are looked up.
constexpr auto Enhancement = CampaignUtility::TargetQuestType::EquipEnhancement;

MasterData::Equipment RowOf(const Piece& piece) {
    return MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId));
}

} // namespace

Piece GetRenew(const Piece& piece) {
    // Searches by the id of the owned piece. EquipmentId would not do, as it names the master row,
    // which several pieces may share.
    return CharacterUtility::GetUserEquipmentByUserEquipmentId(static_cast<int>(piece->Id));
}

int GetVeyraId(const Piece& piece) {
    // An id below 1 means that nobody wears the piece. Otherwise it is the id of the player's own
    // agent and still has to be translated into a master id.
    if (piece->EquipUserVeyraId < 1) {
        return 0;
    }
    return CharacterUtility::GetVeyraIdByUserVeyraId(static_cast<int>(piece->EquipUserVeyraId));
}

bool IsEquippedOther(const Piece& piece, int targetVeyraId) {
    // The comparison uses master ids on both sides, so the wearer's id is translated first. A
    // piece that nobody wears gives false.
    return targetVeyraId > 0 && piece->EquipUserVeyraId > 0 && GetVeyraId(piece) != targetVeyraId;
}

std::string GetLevelText(const Piece& piece) {
    return Format("Lv.{0}", piece->Level);
}

std::string GetLevelAndMaxText(const Piece& piece, bool isShowCaption) {
    return Format(isShowCaption ? "Lv.{0}/{1}" : "{0}/{1}", piece->Level, GetMaxLevel(piece));
}

int GetMaxLevel(const Piece& piece) {
    return RowOf(piece).LimitLevel();
}

bool IsLevelLimit(const Piece& piece) {
    return piece->Level >= GetMaxLevel(piece);
}

MasterData::EquipmentLevel GetEquipmentNextLevel(const Piece& piece) {
    // A piece at level 12 reads the row for level 13. At the limit this still asks for the row
    // beyond it, so the price functions test the limit themselves.
    return MasterUtility::GetEquipmentLevel(RowOf(piece).EquipmentLevel(), static_cast<int>(piece->Level + 1));
}

int GetLevelUpRequireGold(const Piece& piece) {
    return IsLevelLimit(piece) ? 0 : GetEquipmentNextLevel(piece).RequireGold();
}

std::map<int, int> GetLevelUpRequireItemIdDict(const Piece& piece) {
    const MasterData::EquipmentLevel next = GetEquipmentNextLevel(piece);
    // An empty map means that there is no next step to pay for, and HasLevelUpItem takes it as
    // nothing missing.
    if (IsLevelLimit(piece) || !next.IsValid()) {
        return {};
    }
    return {{next.RequireItem(), next.RequireItemQuantity()}};
}

bool HasLevelUpGold(const Piece& piece) {
    // At the level limit the price is 0, so this check passes there with no gold at all.
    const int price = CampaignUtility::GetCalcGoldValue(Enhancement, GetLevelUpRequireGold(piece));
    return GetDataStore<UserDataStore>()->AllGold.Value() >= price;
}

bool HasLevelUpItem(const Piece& piece) {
    for (const auto& [itemId, quantity] : GetLevelUpRequireItemIdDict(piece)) {
        const auto stack = CharacterUtility::GetUserItemByItemId(itemId);
        // An item without a stack counts as 0 owned.
        const std::int64_t owned = stack ? stack->ItemCount : 0;
        if (owned < CampaignUtility::GetCalcMaterialValue(Enhancement, quantity)) {
            return false;
        }
    }
    return true;
}

bool CanLevelUp(const Piece& piece) {
    // The limit test is needed here, because both of the other checks succeed at the limit.
    return !IsLevelLimit(piece) && HasLevelUpGold(piece) && HasLevelUpItem(piece);
}

} // namespace Quor::UserEquipmentExtensions

namespace Quor::EquipmentExtensions {
namespace {

int UnlockLevel(LocalAppConst::EquipmentType type, int slotNumber) {
    // The rule for slots asks for its constants by key, and this callback reads them from the
    // tables.
    return EquipmentSlots::UnlockLevel(type, slotNumber,
                                       [](const char* key) { return MasterUtility::GetConstInt(key); });
}

} // namespace

std::string GetName(const MasterData::Equipment& equipment) {
    return TextManager::Get(equipment.Name());
}

bool IsSlotOpen(LocalAppConst::EquipmentType type, int slotNumber) {
    return GetDataStore<UserDataStore>()->Level.Value() >= UnlockLevel(type, slotNumber);
}

std::string GetSlotUnlockText(LocalAppConst::EquipmentType type, int slotNumber) {
    const int level = UnlockLevel(type, slotNumber);
    // A slot that needs exactly the highest player level is still in reach. One that needs more
    // cannot be opened by levelling, so it is announced as coming later.
    const bool isInReach = level <= MasterUtility::GetConstInt("player_level_limit");
    return isInReach ? TextManager::Format("unlock_equip_level_text", level)
                     : TextManager::Get("equip_slot_coming_soon");
}

} // namespace Quor::EquipmentExtensions
