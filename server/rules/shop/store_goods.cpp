/*
 * Finds what a store tier pays for and hands it over. Packs are tried first, then agents, season
 * passes and gachas, and the first match wins, so a tier shared by a pack and a gacha delivers the
 * pack. On false, Settle leaves the order unrecorded.
 */
#include "server/rules/shop/store_goods.h"

#include "protocol/schema/gachas.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/veyras.h"
#include "server/rules/rewards/season.h"
#include "server/rules/shop/gachas.h"
#include "server/rules/shop/shop_packs.h"

namespace Quor::LocalServer {
namespace {

void GrantPack(Player& player, const MasterData::ShopPack& pack) {
    DeliverPack(player, pack);
    const auto shop = player.Data.Get<MasterData::Shops>().Find(pack.ShopId());
    // In this shop TagValue1 holds the free crystals that come on top of the pack's contents.
    if (shop.Type() == LocalAppConst::ShopType::CrystalShop) {
        player.Award(LocalAppConst::ItemId::FreeCrystal, pack.TagValue1());
    }
}

void GrantVeyra(Player& player, int veyraId) {
    // The money has been taken, so an agent already owned is made good with its worth in items.
    if (FindBy(player.Account.Veyras, &Models::UserVeyra::VeyraId, veyraId)) {
        const Models::ItemObject worth = player.WorthOfAgent();
        player.Award(worth.ItemId, worth.ItemCount);
    } else {
        player.GiveVeyra(veyraId);
    }
}

/// A season has one pass. An order that comes after the sale waits for the next season's.
bool GrantSeasonPass(Player& player, int tierId) {
    const auto season = CurrentSeason(player);
    // The caller matched the tier against any season; here it has to be the current one's.
    Require(season.PassPrice() == tierId, Code::CantPurchaseItem);
    const auto record = SeasonRecord(player);
    // Tested before the term of sale, so a second order gets false and can be kept, even after the
    // sale has ended.
    if (record->BattlePassId != 0) {
        return false;
    }
    Require(IsInTerm(player.Now, season.PassPurchaseStartAt(), season.PassPurchaseEndAt()), Code::CantPurchaseItem);
    record->BattlePassId = season.Id();
    return true;
}

} // namespace

bool GrantStoreGoods(Player& player, int tierId) {
    const GameData& data = player.Data;
    if (const auto pack = data.Get<MasterData::ShopPacks>().First(&MasterData::ShopPack::TierId, tierId);
        pack.IsValid()) {
        GrantPack(player, pack);
        return true;
    }
    // With a price type of 0, the price value is a tier.
    const auto isSoldForIt = [&](const auto& row) {
        return row.RequirePriceType() == 0 && row.RequirePriceValue() == tierId;
    };
    if (const auto veyra = data.Get<MasterData::Veyras>().First(isSoldForIt); veyra.IsValid()) {
        GrantVeyra(player, veyra.Id());
        return true;
    }
    if (data.Get<MasterData::Seasons>().First(&MasterData::Season::PassPrice, tierId).IsValid()) {
        return GrantSeasonPass(player, tierId);
    }
    // Boxes are left out: DrawPrizes refuses when a box holds too few draws, which cannot happen
    // to an ordinary play.
    const auto isPlayedForIt = [&](const auto& row) { return row.TierId() == tierId && !IsBox(row); };
    if (const auto gacha = data.Get<MasterData::Gachas>().First(isPlayedForIt); gacha.IsValid()) {
        DrawPrizes(player, gacha, /*plays=*/1);
        return true;
    }
    return false;
}

} // namespace Quor::LocalServer
