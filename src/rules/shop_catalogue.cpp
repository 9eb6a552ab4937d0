/*
 * Answers questions about the shops and packs in the stored shop list, and words their prices and
 * times. `Shelf` shows the usual path: the first shop of a type, then its packs, sorted by
 * priority, without those that hold nothing. Purchase limits are judged by the player's record for
 * the pack, and end times by the event if there is one. Advertisement views are computed from the
 * moment when all of them will be back.
 */
#include "rules/shop_catalogue.h"

#include "framework/extensions/string_extensions.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/tiers.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor::ShopCatalogue {
namespace {

Shared<Models::GetShopListResponse> Stored() {
    // The callers dereference the result directly, so they rely on the store giving a response.
    return GetDataStore<ShopListDataStore>()->GetShopListResponse();
}

std::optional<DateTime> EndOfTerm(int eventManagementId, std::optional<DateTime> ownEnd) {
    const MasterData::EventManagement event = MasterUtility::GetEventManagement(eventManagementId);
    // The event's end wins even when the offer's own end is earlier.
    return event.IsValid() ? MasterUtility::DataEndTime(event.EndAt()) : ownEnd;
}

/// It serves for the seconds of a minute too.
int MinutesPerHour() {
    return MasterUtility::GetConstInt("revive_count_hour_to_minute");
}

} // namespace

std::vector<Shared<Models::Shop>> Shops() {
    // Null entries are dropped here, so later steps can read a shop's fields without a test.
    return Stored()->Shops.Where([](const auto& shop) { return static_cast<bool>(shop); }).View();
}

std::vector<Shared<Models::Shop>> ShopsOf(LocalAppConst::ShopType type) {
    std::vector<Shared<Models::Shop>> shops = Shops();
    std::erase_if(shops, [type](const auto& shop) { return shop->Type != static_cast<int>(type); });
    return shops;
}

Shared<Models::Shop> FirstShop(LocalAppConst::ShopType type) {
    const auto shops = ShopsOf(type);
    return shops.empty() ? nullptr : shops.front();
}

Packs PacksOf(const Shared<Models::Shop>& shop) {
    // The null test comes first in the condition, so a null shop matches no pack and its id is not
    // read.
    return Stored()->ShopPacks.Where([&](const Pack& pack) { return shop && pack->ShopId == shop->Id; }).View();
}

Packs ByPriority(Packs packs) {
    // The sort is stable, so packs of equal priority keep the catalogue's order: priorities 1, 3,
    // 3 become the two 3s as they stood, then the 1.
    std::ranges::stable_sort(packs, std::greater(), [](const Pack& pack) { return pack->SortPriority; });
    return packs;
}

Packs Shelf(LocalAppConst::ShopType type) {
    Packs packs = ByPriority(PacksOf(FirstShop(type)));
    std::erase_if(packs,
                  [](const Pack& pack) { return MasterUtility::GetShopItemList(pack->ShopItemGroupKey).empty(); });
    return packs;
}

Record RecordOf(const Models::ShopPack& pack) {
    return RecordOf(pack, Stored()->UserShopPacks);
}

Record RecordOf(const Models::ShopPack& pack, const SharedList<Record>& records) {
    return records.Find([&](const Record& record) { return record->ShopPackId == pack.Id; });
}

bool IsLimitReached(const Models::ShopPack& pack, const Record& record) {
    // Without a record nothing has been bought, so the limit is not reached whatever it is.
    return record && record->ResetPurchaseCount >= pack.PurchaseLimit;
}

bool IsOnOffer(const Models::ShopPack& pack) {
    const Record record = RecordOf(pack);
    // A limit of 0 means unlimited here, unlike in `IsLimitReached`. A limited pack needs a record
    // to be on offer. With a limit of 3, a total of 3 and a reset count of 0, the pack is off
    // offer although its limit for the cycle is not reached.
    return pack.PurchaseLimit == 0 || (record && record->TotalPurchaseCount < pack.PurchaseLimit);
}

bool HoldsOwnedAgent(const Models::ShopPack& pack) {
    // The agent is looked up from the pack's items; a pack without one gives an invalid row and so
    // false.
    const auto agent = MasterUtility::GetVeyraByShopItems(MasterUtility::GetShopItemList(pack.ShopItemGroupKey));
    return agent.IsValid() && GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByVeyraId(agent.Id());
}

std::string StorePriceText(const Models::ShopPack& pack) {
    return TextManager::Format("price_format_text", MasterUtility::GetTier(pack.TierId).Japanese());
}

std::string CurrencyPriceText(const Models::ShopPack& pack) {
    const std::string text = TextManager::Format("item_count_format", pack.PaymentItemQuantity1);
    // The colour is wrapped around the finished text, so the amount reads the same either way.
    return Utility::CanBuy(pack.PaymentItemId1, pack.PaymentItemQuantity1) ? text : StringExtension::Red(text);
}

std::optional<DateTime> EndOf(const Models::Shop& shop) {
    return EndOfTerm(shop.EventManagementId, shop.EndAt);
}

std::optional<DateTime> EndOf(const Models::ShopPack& pack) {
    return EndOfTerm(pack.EventManagementId, pack.EndAt);
}

std::optional<DateTime> EndOf(const Models::Gacha& gacha) {
    return EndOfTerm(gacha.EventManagementId, gacha.EndAt);
}

std::string TimeLeft(DateTime endTime) {
    return DateTimeUtility::GetRemainingTimeInFull(endTime - ServerClock().Now());
}

std::string TimeText(DateTime endTime) {
    return TextManager::Format("paidshop_limit_text_format", TimeLeft(endTime));
}

int AdViewsLeft(int limit, int intervalHours, std::optional<DateTime> recoveredAt) {
    // No recovery time means that no view is missing, so the full limit is left. The interval is
    // passed in minutes here: if the constant is 60, 4 hours become 240.
    return recoveredAt ? DateTimeUtility::GetCurrentPoint(ServerClock().Now(), *recoveredAt,
                                                          intervalHours * MinutesPerHour(), limit)
                       : limit;
}

TimeSpan TimeToNextAdView(int limit, int intervalHours, DateTime recoveredAt) {
    // The constant is applied twice because this interval is in seconds: if it is 60, 4 hours
    // become 14400.
    return DateTimeUtility::GetRecoveryTime(ServerClock().Now(), recoveredAt,
                                            intervalHours * MinutesPerHour() * MinutesPerHour(), limit);
}

std::optional<TimeSpan> AdRecoveryTime(const Models::ShopPack& pack, const Record& record) {
    // The order matters: the record and its time are tested before the time is dereferenced. A
    // recovery time that has passed means that all views are back.
    if (pack.AdsenseTimes < 1 || !record || !record->AdRecoveredAt || !ServerClock().IsBefore(*record->AdRecoveredAt)) {
        return std::nullopt;
    }
    return TimeToNextAdView(pack.AdsenseTimes, pack.AdsenseInterval, *record->AdRecoveredAt);
}

std::string AdRecoveryText(TimeSpan remaining) {
    // The second part is a fixed text that follows the time, so its key has no place for a value.
    return DateTimeUtility::GetRemainingTextForTime(remaining) + TextManager::Get("recover_free_time_text");
}

} // namespace Quor::ShopCatalogue
