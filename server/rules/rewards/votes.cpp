/*
 * Sells votes for the sides of a present event and reports the counts in the home reply.
 * `CastVotes` takes the price, awards the pack's items once for each vote and adds the votes to
 * the accounts' store, which `ReportVotes` reads for every side whose shop is open. The public
 * count moves on only at a side's counting times, while the player's own count runs up to now.
 */
#include "server/rules/rewards/votes.h"

#include "base/numeric.h"
#include "protocol/request_limits.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/presents.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace MasterData;

/// What each side starts with, so that the first vote does not fill the whole bar.
constexpr int BaseVotes = 200;

Shop ShopOf(const Player& player, const Present& side) {
    return player.Data.Get<Shops>().Find(side.ShopId());
}

// Votes count from the start of the shop's event, or of the shop itself when it has no valid
// event.
UnixTime StartOf(const Player& player, const Shop& shop) {
    const auto event = player.Data.Get<EventManagements>().Find(shop.EventManagementId());
    return event.IsValid() ? event.StartAt() : shop.StartAt();
}

UnixTime LatestCount(const Present& side, UnixTime now) {
    // At least one minute, since a cycle of 0 would divide by zero below.
    const UnixTime cycle = std::max(side.ContingCycle(), 1) * Minute;
    // Only the time of day of `CycleStartAt` is used, moved to today.
    const UnixTime todaysStart = StartOfDay(now) + side.CycleStartAt() - StartOfDay(side.CycleStartAt());
    // With a cycle of 60 minutes from 00:30, 10:45 gives 10:30. At 00:10 the difference is -20 and
    // its remainder negative; adding the cycle makes it 40, which gives 23:30 of the day before.
    return now - ((now - todaysStart) % cycle + cycle) % cycle;
}

} // namespace

void CastVotes(Player& player, int presentId, int count) {
    const Present side = player.Data.Get<Presents>().Find(presentId);
    Require(side.IsValid() && player.IsOpen(ShopOf(player, side)), Code::EventNotOpen);
    const ShopPack offer = player.Data.Get<ShopPacks>().Find(side.PresentShopPackId());
    Require(offer.IsValid() && count >= 1 && count <= MostAtOnce, Code::CantPurchaseItem);

    // Widened before the multiplication, so that a large price times the count cannot overflow an
    // int.
    player.Spend(offer.PaymentItemId1(), std::int64_t{offer.PaymentItemQuantity1()} * count);
    for (int vote = 0; vote < count; ++vote) {
        player.AwardShopItems(offer.ShopItemGroupKey());
    }
    player.Accounts.AddVotes(player.User.Id, presentId, count, player.Now);
}

void ReportVotes(const Player& player, Models::GetHomeInfoResponse& reply) {
    for (const Present& side : player.Data.Get<Presents>()) {
        const Shop shop = ShopOf(player, side);
        if (!player.IsOpen(shop)) {
            continue;
        }
        const UnixTime start = StartOf(player, shop);
        const std::int64_t counted = player.Accounts.VotesBetween(side.Id(), start, LatestCount(side, player.Now));
        // Thirty counted votes are shown as 230. The sum is limited to what an int can hold.
        reply.ItemPresentCountInfos.push_back(
            Share(Models::ItemPresentCountInfo{.PresentId = side.Id(), .Count = SaturateToInt(BaseVotes + counted)}));
        reply.UserItemPresentCounts.push_back(Share(Models::UserItemPresentCount{
            .Id = side.Id(),
            .UserId = static_cast<int>(player.User.Id),
            .PresentId = side.Id(),
            .Country = player.User.Country,
            .Count = player.Accounts.OwnVotesSince(player.User.Id, side.Id(), start),
        }));
    }
}

} // namespace Quor::LocalServer
