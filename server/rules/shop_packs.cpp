/*
 * Keeps the player's purchase counts and awards a pack's contents within its limit. DeliverPack
 * reads the count through PackRecord, which first clears one left over from an earlier day or
 * week.
 */
#include "server/rules/shop_packs.h"

#include "protocol/schema/shop_packs.h"

namespace Quor::LocalServer {
namespace {

/// The values of `ShopPack::LimitCycle`: how often a pack's purchase count starts again.
enum class LimitCycle { Never, Daily, Weekly };

} // namespace

Shared<Models::UserShopPack> PackRecord(Player& player, const MasterData::ShopPack& pack) {
    auto record = player.FindOrAdd(player.Account.ShopPacks, &Models::UserShopPack::ShopPackId, pack.Id());
    const auto cycle = static_cast<LimitCycle>(pack.LimitCycle());
    const UnixTime cycleStart = cycle == LimitCycle::Daily ? StartOfDay(player.Now) : StartOfWeek(player.Now);
    // A pack never bought has no date, which ToUnix turns into 0, so its count is set to 0 as
    // well.
    if (cycle != LimitCycle::Never && ToUnix(record->LastPurchaseAt) < cycleStart) {
        record->ResetPurchaseCount = 0;
    }
    return record;
}

void DeliverPack(Player& player, const MasterData::ShopPack& pack) {
    const auto record = PackRecord(player, pack);
    // Stands before the changes, so a refusal leaves the counts as they are. With a limit of 3, a
    // count of 2 passes and 3 does not.
    Require(pack.PurchaseLimit() == 0 || record->ResetPurchaseCount < pack.PurchaseLimit(), Code::CantPurchaseItem);
    ++record->ResetPurchaseCount;
    ++record->TotalPurchaseCount;
    record->LastPurchaseAt = ToDate(player.Now);
    player.AwardShopItems(pack.ShopItemGroupKey());
}

} // namespace Quor::LocalServer
