/*
 * Works out what the player holds of an item, whether that covers a price, and how the price
 * reads. Item ids are first sorted into gold, crystal and ordinary items, with gold and crystal
 * split into free and paid. HeldAmount uses that sorting to pick the source of the amount, and the
 * item checks, counts and texts build on it. GetDisassembleItem stands apart and computes what a
 * piece of equipment yields.
 */
#include "base/format.h"
#include "base/numeric.h"
#include "framework/extensions/string_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "protocol/workshop_rules.h"
#include "rules/queries/player_holdings.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using LocalAppConst::ItemId;

bool IsPaid(int itemId) {
    return Utility::IsPaidCrystal(itemId) || Utility::IsPaidGold(itemId);
}

/// Nothing for an item of which the player has no record.
std::optional<std::int64_t> HeldAmount(int itemId) {
    const bool isGold = Utility::IsCurrencyGold(itemId);
    // Must come before the next check: paid gold and paid crystal count as gold and crystal there
    // too, and would be read through GetCurrency instead.
    if (IsPaid(itemId)) {
        return MasterUtility::GetPaidOnlyCurrency(isGold);
    }
    if (isGold || Utility::IsCurrencyCrystal(itemId)) {
        return MasterUtility::GetCurrency(isGold);
    }
    const auto item = GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(itemId);
    return item ? std::optional<std::int64_t>(item->ItemCount) : std::nullopt;
}

std::string QuantityText(std::string_view formatKey, int itemId, int quantity) {
    const std::string text = Format(TextManager::Get(formatKey), quantity);
    // The colour follows CanItemBuy, so for a paid item only the paid amount decides it.
    return Utility::CanItemBuy(itemId, quantity) ? text : StringExtension::Red(text);
}

} // namespace

bool Utility::IsCurrencyGold(int itemId) {
    return itemId == ItemId::FreeGold || IsPaidGold(itemId);
}

bool Utility::IsCurrencyCrystal(int itemId) {
    return itemId == ItemId::FreeCrystal || IsPaidCrystal(itemId);
}

bool Utility::IsPaidCrystal(int itemId) {
    return itemId == ItemId::Crystal;
}

bool Utility::IsPaidGold(int itemId) {
    return itemId == ItemId::Gold;
}

bool Utility::CanBuy(int currencyItemId, int price) {
    // An id that is not gold is treated as crystal, so this is for currency ids. Ordinary items go
    // through CanItemBuy.
    return MasterUtility::GetCurrency(IsCurrencyGold(currencyItemId)) >= price;
}

bool Utility::CanOnlyPaidBuy(int currencyItemId, int price) {
    return MasterUtility::GetPaidOnlyCurrency(IsCurrencyGold(currencyItemId)) >= price;
}

bool Utility::CanItemBuy(int itemId, int price) {
    const auto held = HeldAmount(itemId);
    // No record fails even at price 0, while a record with a count of 0 passes it.
    return held && *held >= price;
}

int Utility::GetItemCount(int itemId) {
    // The 64-bit amount is limited to the int range, and an item without a record counts as 0.
    return SaturateToInt(HeldAmount(itemId).value_or(0));
}

std::string Utility::GetItemPriceText(int paymentItemId, int paymentItemQuantity) {
    const char* formatKey = IsPaid(paymentItemId) ? "paid_item_count_format" : "item_count_format";
    return QuantityText(formatKey, paymentItemId, paymentItemQuantity);
}

std::string Utility::GetItemText(int paymentItemId, int paymentItemQuantity) {
    // Unlike GetItemPriceText, this uses the same wording for paid currency as for other items.
    return QuantityText("item_count_format", paymentItemId, paymentItemQuantity);
}

std::optional<OrderedMap<int, int>> Utility::GetDisassembleItem(const Server::Models::UserEquipment& userEquipment) {
    const int equipmentId = WrapToInt(userEquipment.EquipmentId);
    const MasterData::Disassembly row = MasterUtility::GetDisassembly(equipmentId);
    // Equipment without a disassembly row gives nullopt, which callers must tell apart from a
    // yield.
    if (!row.IsValid()) {
        return std::nullopt;
    }
    const int groupId = MasterUtility::GetEquipment(equipmentId).EquipmentLevel();
    const auto levels = MasterUtility::GetTable<MasterData::EquipmentLevels>();
    // The yield combines the row with the level costs summed for the equipment's level group and
    // current level.
    return WorkshopRules::DisassemblyYield(
        row, WorkshopRules::SumLevelCosts(levels, groupId, WrapToInt(userEquipment.Level)));
}

} // namespace Quor
