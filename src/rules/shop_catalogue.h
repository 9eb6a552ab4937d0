#pragma once

#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/models/shop_catalog.h"

#include <string>
#include <vector>

/// Questions about the shops and packs that the server last listed, and the texts that offers share.
namespace Quor::ShopCatalogue {

using Pack = Shared<Models::ShopPack>;
using Packs = std::vector<Pack>;
using Record = Shared<Models::UserShopPack>;

/// Lists are in the catalogue's order.
std::vector<Shared<Models::Shop>> Shops();
std::vector<Shared<Models::Shop>> ShopsOf(LocalAppConst::ShopType type);
/// Null without one.
Shared<Models::Shop> FirstShop(LocalAppConst::ShopType type);
/// None for a null shop.
Packs PacksOf(const Shared<Models::Shop>& shop);

/// The highest `SortPriority` first.
Packs ByPriority(Packs packs);
/// The packs of the first such shop that hold anything, by priority.
Packs Shelf(LocalAppConst::ShopType type);

/// The player's purchases of a pack; null when the server sent no record.
Record RecordOf(const Models::ShopPack& pack);
Record RecordOf(const Models::ShopPack& pack, const SharedList<Record>& records);
/// For the present cycle. A limit of 0 counts as reached.
bool IsLimitReached(const Models::ShopPack& pack, const Record& record);
/// Whether the pack is still on offer. Here its limit counts all purchases.
bool IsOnOffer(const Models::ShopPack& pack);

/// Whether it holds an agent whom the player has. The server sells none twice.
bool HoldsOwnedAgent(const Models::ShopPack& pack);

/// The price of the pack's tier.
std::string StorePriceText(const Models::ShopPack& pack);
/// The price in currency, red when the player's crystals or gold do not cover it.
std::string CurrencyPriceText(const Models::ShopPack& pack);
/// The end of its event, or else its own; none for one that stays.
std::optional<DateTime> EndOf(const Models::Shop& shop);
std::optional<DateTime> EndOf(const Models::ShopPack& pack);
std::optional<DateTime> EndOf(const Models::Gacha& gacha);
/// The days, hours and minutes until then.
std::string TimeLeft(DateTime endTime);
/// How long an offer that ends at `endTime` is still on sale.
std::string TimeText(DateTime endTime);

/// Advertisement views, of which one comes back every `intervalHours` until all are there at `recoveredAt`.
int AdViewsLeft(int limit, int intervalHours, std::optional<DateTime> recoveredAt);
TimeSpan TimeToNextAdView(int limit, int intervalHours, DateTime recoveredAt);
/// None while all views are there.
std::optional<TimeSpan> AdRecoveryTime(const Models::ShopPack& pack, const Record& record);
std::string AdRecoveryText(TimeSpan remaining);

} // namespace Quor::ShopCatalogue
