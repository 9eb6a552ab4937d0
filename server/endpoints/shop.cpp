/*
 * Lists the shops and their packs, sells packs, previews the gold in a pack and restores store
 * purchases. Packs are sold through two requests: one for the special, daily and weekly kinds, the
 * other for the remaining shops except merchant and vote shops. Both share Purchase, which takes
 * either a store receipt or the in-game price. After a sale the pack records are gathered again,
 * so the client sees the result of its purchase.
 */
#include "protocol/models/shop.h"

#include "base/numeric.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "server/endpoint.h"
#include "server/rules/rewards/season.h"
#include "server/rules/shop/gachas.h"
#include "server/rules/shop/purchases.h"
#include "server/rules/shop/shop_packs.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::ShopType;

GetShopListResponse GetShopList(Player& player) {
    GetShopListResponse reply;
    for (const auto& shop : OpenShops(player)) {
        reply.Shops.push_back(FromRow<Shop>(shop));
        ListPacks(player, shop.Id(), reply.ShopPacks, reply.UserShopPacks);
    }
    // Outside a season the reply's season stays unset.
    if (const auto season = CurrentSeason(player); season.IsValid()) {
        reply.Season = FromRow<Season>(season);
    }
    ListGachas(player, reply);
    return reply;
}

// Returns the packs of one shop type, while the player's records are added to the list passed in.
// Several calls can therefore collect into the same list.
Records<ShopPack> PacksOfType(Player& player, ShopType type, Records<UserShopPack>& records) {
    Records<ShopPack> packs;
    for (const auto& shop : OpenShops(player)) {
        if (shop.Type() == type) {
            ListPacks(player, shop.Id(), packs, records);
        }
    }
    return packs;
}

/// For the daily and weekly tabs the client reads a pack's start as the time of its next renewal.
void SetRenewal(const Records<ShopPack>& packs, UnixTime renewal) {
    // The list is const but its packs are shared, so this changes the packs that the reply holds.
    for (const auto& pack : packs) {
        pack->StartAt = ToDate(renewal);
    }
}

// Takes the reply by value and adds the three pack lists to what it already holds, so it serves
// both a fresh list and the reply of a finished purchase.
template <class Reply>
Reply WithDailyPacks(Player& player, Reply reply) {
    reply.SpecialShopPacks = PacksOfType(player, ShopType::SpecialPack, reply.UserShopPacks);
    reply.DailyShopPacks = PacksOfType(player, ShopType::DailyPack, reply.UserShopPacks);
    reply.WeeklyShopPacks = PacksOfType(player, ShopType::WeeklyPack, reply.UserShopPacks);
    // Daily packs renew at the end of the day and weekly ones at the end of the week. Special
    // packs keep their own start.
    SetRenewal(reply.DailyShopPacks, EndOfDay(player.Now));
    SetRenewal(reply.WeeklyShopPacks, EndOfWeek(player.Now));
    return reply;
}

GetDailyPackListResponse GetDailyPackList(Player& player) {
    return WithDailyPacks(player, GetDailyPackListResponse());
}

GetAvailablePurchaseResponse GetAvailablePurchase(Player& player) {
    return {.Available = !player.Scenario.PurchasesStopped};
}

MasterData::ShopPack PackOf(const Player& player, int packId) {
    return player.Data.Get<MasterData::ShopPacks>().Find(packId);
}

ShopType ShopTypeOf(const Player& player, const MasterData::ShopPack& pack) {
    return player.Data.Get<MasterData::Shops>().Find(pack.ShopId()).Type();
}

// These kinds make up the daily pack list. PurchaseDailyPack accepts only them and PurchaseItem
// refuses them, so both rely on this test.
bool IsDailyKind(ShopType type) {
    return type == ShopType::SpecialPack || type == ShopType::DailyPack || type == ShopType::WeeklyPack;
}

// A receipt decides the path: with one, the pack's store tier is redeemed and count plays no part;
// without one, the pack is sold for its in-game price, count times.
template <class Reply, class Request>
Reply Purchase(Player& player, const Request& request, const MasterData::ShopPack& pack, int count) {
    if (!request.Receipt.empty()) {
        return RedeemReceipt<Reply>(player, request, pack.TierId());
    }
    SellPack(player, pack, count, request.IsSkipAd);
    auto reply = player.Report<Reply>();
    reply.MonthlyPurchased = MonthlyPurchased(player);
    return reply;
}

PurchaseItemResponse PurchaseItem(Player& player, const PurchaseItemRequest& request) {
    const auto pack = PackOf(player, request.ShopPackId);
    const ShopType type = ShopTypeOf(player, pack);
    // A battle's own request sells the merchant's wares.
    Require(type != ShopType::MerchantShop && type != ShopType::VoteShop && !IsDailyKind(type), Code::CantPurchaseItem);
    auto reply = Purchase<PurchaseItemResponse>(player, request, pack, request.Count);
    // The whole shop list is built again after the sale, but only the player's pack records are
    // taken from it.
    reply.UserShopPacks = GetShopList(player).UserShopPacks;
    return reply;
}

PurchaseDailyPackResponse PurchaseDailyPack(Player& player, const PurchaseDailyPackRequest& request) {
    const auto pack = PackOf(player, request.ShopPackId);
    Require(IsDailyKind(ShopTypeOf(player, pack)), Code::CantPurchaseItem);
    // The purchase is an argument, so it is finished before the packs are listed. This request has
    // no count; it buys one pack.
    return WithDailyPacks(player, Purchase<PurchaseDailyPackResponse>(player, request, pack, 1));
}

GetEarnGoldInfoResponse GetEarnGoldInfo(Player& player, const GetEarnGoldInfoRequest& request) {
    // Asks for the amount of one kind of gold in Count packs, and nothing is sold. The total is
    // narrowed to an int for the reply.
    const auto quantityOf = [&](LocalAppConst::ItemId gold) {
        return SaturateToInt(
            QuantityInPack(player, PackOf(player, request.ShopPackId), static_cast<int>(gold), request.Count));
    };
    return {.FreeGold = quantityOf(LocalAppConst::ItemId::FreeGold),
            .PremiumGold = quantityOf(LocalAppConst::ItemId::Gold)};
}

IapRestoreResponse IapRestore(Player& player, const IapRestoreRequest& request) {
    // A restore names no product, so the tier is read from the receipt itself. From there it is
    // redeemed like a new purchase.
    const int tierId = TierOfReceipt(player, request.Receipt, request.Signature);
    auto reply = RedeemReceipt<IapRestoreResponse>(player, request, tierId);
    // The restored tier may be that of a battle pass, so the season record goes along.
    reply.UserSeason = SeasonRecord(player);
    return reply;
}

const Endpoints ShopEndpoints{
    {"/shop/get_shop_list", GetShopList},
    {"/shop/get_daily_pack_list", GetDailyPackList},
    {"/shop/get_available_purchase", GetAvailablePurchase},
    {"/shop/purchase_item", PurchaseItem},
    {"/shop/purchase_daily_pack", PurchaseDailyPack},
    {"/shop/get_earn_gold_info", GetEarnGoldInfo},
    {"/shop/iap_restore", IapRestore},
};

} // namespace
} // namespace Quor::LocalServer
