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

// Each of these is false when the tier is not one of its kind.

bool GrantPack(Player& player, int tierId) {
    const auto pack = player.Data.Get<MasterData::ShopPacks>().First(&MasterData::ShopPack::TierId, tierId);
    if (!pack.IsValid()) {
        return false;
    }
    DeliverPack(player, pack);
    const auto shop = player.Data.Get<MasterData::Shops>().Find(pack.ShopId());
    if (shop.Type() == static_cast<int>(LocalAppConst::ShopType::CrystalShop)) {
        player.Award(static_cast<int>(LocalAppConst::ItemId::FreeCrystal), pack.TagValue1());
    }
    return true;
}

bool GrantVeyra(Player& player, int tierId) {
    const auto veyra = player.Data.Get<MasterData::Veyras>().First(
        [&](const auto& row) { return row.RequirePriceType() == 0 && row.RequirePriceValue() == tierId; });
    if (!veyra.IsValid()) {
        return false;
    }
    Require(!FindBy(player.Account.Veyras, &Models::UserVeyra::VeyraId, veyra.Id()), Code::CantPurchaseItem);
    player.GiveVeyra(veyra.Id());
    return true;
}

bool GrantSeasonPass(Player& player, int tierId) {
    const auto season = CurrentSeason(player);
    if (season.PassPrice() != tierId) {
        return false;
    }
    const auto record = SeasonRecord(player);
    const bool isOnSale = IsInTerm(player.Now, season.PassPurchaseStartAt(), season.PassPurchaseEndAt());
    Require(isOnSale && record->BattlePassId == 0, Code::CantPurchaseItem);
    record->BattlePassId = season.Id();
    return true;
}

bool GrantGachaPlay(Player& player, int tierId) {
    const auto gacha = player.Data.Get<MasterData::Gachas>().First(
        [&](const auto& row) { return row.TierId() == tierId && !IsBox(row); });
    if (!gacha.IsValid()) {
        return false;
    }
    DrawPrizes(player, gacha, /*plays=*/1);
    return true;
}

} // namespace

void GrantStoreGoods(Player& player, int tierId) {
    Require(GrantPack(player, tierId) || GrantVeyra(player, tierId) || GrantSeasonPass(player, tierId) ||
                GrantGachaPlay(player, tierId),
            Code::CantPurchaseItem);
}

} // namespace Quor::LocalServer
