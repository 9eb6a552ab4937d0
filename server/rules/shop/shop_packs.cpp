/*
 * Lists the packs of a shop, sells those that are not paid for in the store, and delivers their
 * contents. SellPack makes its checks, takes an advertisement view or the payment items, and hands
 * over to DeliverPack, which counts and awards without looking at the limit. The purchase count
 * and the advertisement stock share one record for each pack. Counts should be read through
 * PackRecord, since an outdated one is cleared there and nowhere else.
 */
#include "server/rules/shop/shop_packs.h"

#include "protocol/request_limits.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using MasterConst::LimitCycle;

std::vector<MasterData::ShopItem> LinesOf(const Player& player, const MasterData::ShopPack& pack) {
    return player.Data.Get<MasterData::ShopItems>().Where(&MasterData::ShopItem::GroupKey, pack.ShopItemGroupKey());
}

MasterData::Shop ShopOf(const Player& player, const MasterData::ShopPack& pack) {
    return player.Data.Get<MasterData::Shops>().Find(pack.ShopId());
}

// Both the pack and its shop have to be open. Validity is tested first, so no shop is looked up
// for a pack that does not exist.
bool IsOnSale(const Player& player, const MasterData::ShopPack& pack) {
    return pack.IsValid() && player.IsOpen(pack) && player.IsOpen(ShopOf(player, pack));
}

void RequireOffer(const Player& player, const MasterData::ShopPack& pack, int count) {
    // The count is bounded before it is multiplied into a price or added to a record; zero and
    // negative counts are refused.
    Require(IsOnSale(player, pack) && count >= 1 && count <= MostAtOnce, Code::CantPurchaseItem);
}

/// The same agent twice would be paid for and given once.
bool RepeatsVeyra(const Player& player, const MasterData::ShopPack& pack, int count) {
    return std::ranges::any_of(LinesOf(player, pack), [&](const MasterData::ShopItem& line) {
        const auto item = player.Data.Get<MasterData::Items>().Find(line.ItemId());
        // For an item of this category Value1 is the agent's id. A count of 2 is refused even if
        // the player does not own the agent yet, as the second copy would be the repeat.
        return item.Category() == LocalAppConst::ItemCategory::VeyraId &&
               (count > 1 || FindBy(player.Account.Veyras, &Models::UserVeyra::VeyraId, item.Value1()));
    });
}

bool IsWithinLimit(Player& player, const MasterData::ShopPack& pack, int count) {
    // A limit of 0 means none. With a limit of 5 and 3 bought, 2 more pass and 3 do not.
    return pack.PurchaseLimit() == 0 || PackRecord(player, pack)->ResetPurchaseCount + count <= pack.PurchaseLimit();
}

/// The special shop's packs only show the way to the one with the same contents, which is what can be bought.
bool IsSignpost(const Player& player, const MasterData::ShopPack& pack) {
    return ShopOf(player, pack).Type() == LocalAppConst::ShopType::SpecialPack;
}

// Looks for a pack with the same contents that can be bought at least once more, so a signpost
// disappears when its target sells out. Leaving out signposts also keeps one from finding itself.
bool LeadsSomewhere(Player& player, const MasterData::ShopPack& signpost) {
    const auto isOffer = [&](const MasterData::ShopPack& pack) {
        return pack.ShopItemGroupKey() == signpost.ShopItemGroupKey() && !IsSignpost(player, pack) &&
               IsOnSale(player, pack) && IsWithinLimit(player, pack, 1);
    };
    return player.Data.Get<MasterData::ShopPacks>().First(isOffer).IsValid();
}

void TakeAdView(Player& player, const MasterData::ShopPack& pack, int count, std::optional<int> isSkipAd) {
    // One view pays for one purchase.
    Require(count == 1, Code::CantPurchaseItem);
    player.CheckAdSkip(isSkipAd);
    // The interval is given in hours. The stock keeps no count of views, just the time when all
    // are back: with an interval of 8, each view taken moves AdRecoveredAt 8 hours further.
    const Stock views{pack.AdsenseTimes(), pack.AdsenseInterval() * Hour};
    views.TakeOne(player.Now, PackRecord(player, pack)->AdRecoveredAt, Code::CantPurchaseItem);
}

// The count is 64 bits wide so that the products are too. Buying 3 at a quantity of 200 spends 600
// of that item.
void TakePrice(Player& player, const MasterData::ShopPack& pack, std::int64_t count) {
    player.Spend(pack.PaymentItemId1(), count * pack.PaymentItemQuantity1());
    player.Spend(pack.PaymentItemId2(), count * pack.PaymentItemQuantity2());
    player.Spend(pack.PaymentItemId3(), count * pack.PaymentItemQuantity3());
}

} // namespace

Shared<Models::UserShopPack> PackRecord(Player& player, const MasterData::ShopPack& pack) {
    auto record = player.FindOrAdd(player.Account.ShopPacks, &Models::UserShopPack::ShopPackId, pack.Id());
    const auto cycle = pack.LimitCycle();
    // The week's start is also computed for a pack that never resets, where the next test ignores
    // it.
    const UnixTime cycleStart = cycle == LimitCycle::Daily ? player.Account.DayStart : StartOfWeek(player.Now);
    // Nothing resets counts at midnight; it happens here, on the first read in a new cycle. A pack
    // bought on Sunday with a weekly limit reads 0 on Monday. The total count is left alone, and a
    // pack never bought has no date, which counts as time 0.
    if (cycle != LimitCycle::Never && ToUnix(record->LastPurchaseAt) < cycleStart) {
        record->ResetPurchaseCount = 0;
    }
    return record;
}

std::vector<MasterData::Shop> OpenShops(const Player& player) {
    return player.Data.Get<MasterData::Shops>().Where([&](const auto& shop) { return player.IsOpen(shop); });
}

void ListPacks(Player& player, int shopId, Records<Models::ShopPack>& packs, Records<Models::UserShopPack>& records) {
    for (const auto& row : player.Data.Get<MasterData::ShopPacks>().Where(&MasterData::ShopPack::ShopId, shopId)) {
        // The limit matters for signposts alone: an ordinary pack that is sold out stays listed.
        // Both lists grow together, so the entries at one index belong to the same pack.
        if (player.IsOpen(row) && (!IsSignpost(player, row) || LeadsSomewhere(player, row))) {
            packs.push_back(FromRow<Models::ShopPack>(row));
            records.push_back(PackRecord(player, row));
        }
    }
}

void DeliverPack(Player& player, const MasterData::ShopPack& pack, int count) {
    // Must be fetched before LastPurchaseAt is set. With the new date in place, a count from an
    // earlier cycle would pass for a current one and not be cleared.
    const auto record = PackRecord(player, pack);
    record->ResetPurchaseCount += count;
    record->TotalPurchaseCount += count;
    record->LastPurchaseAt = ToDate(player.Now);
    for (int bought = 0; bought < count; ++bought) {
        player.AwardShopItems(pack.ShopItemGroupKey());
    }
    CountDeed(player, Deed::TakePack, count, static_cast<int>(ShopOf(player, pack).Type()));
}

void SellPack(Player& player, const MasterData::ShopPack& pack, int count, std::optional<int> isSkipAd) {
    RequireOffer(player, pack, count);
    // All of these tests come before anything is taken, so a pack refused here costs the player
    // nothing. A tier other than 0 marks a pack sold for money, which is delivered through the
    // store order instead.
    Require(pack.TierId() == 0 && !IsSignpost(player, pack) && !RepeatsVeyra(player, pack, count) &&
                IsWithinLimit(player, pack, count),
            Code::CantPurchaseItem);
    // A pack with advertisement views costs a view and none of its payment items.
    if (pack.AdsenseTimes() > 0) {
        TakeAdView(player, pack, count, isSkipAd);
    } else {
        TakePrice(player, pack, count);
    }
    DeliverPack(player, pack, count);
}

std::int64_t QuantityInPack(const Player& player, const MasterData::ShopPack& pack, int itemId, int count) {
    RequireOffer(player, pack, count);
    std::int64_t quantity = 0;
    for (const MasterData::ShopItem& line : LinesOf(player, pack)) {
        // An item may stand on several lines, so they are added up: lines of 20 and 30 in a
        // purchase of 2 give 100.
        quantity += line.ItemId() == itemId ? player.QuantityOf(line) : 0;
    }
    return quantity * count;
}

bool HasFreeDailyPack(Player& player) {
    return std::ranges::any_of(player.Data.Get<MasterData::ShopPacks>(), [&](const MasterData::ShopPack& pack) {
        return pack.AdsenseTimes() != 0 && IsOnSale(player, pack) &&
               ShopOf(player, pack).Type() == LocalAppConst::ShopType::DailyPack &&
               ToUnix(PackRecord(player, pack)->AdRecoveredAt) <= player.Now;
    });
}

} // namespace Quor::LocalServer
