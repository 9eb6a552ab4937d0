/*
 * Works out what a store tier sells by probing the master tables, and builds the store's product
 * list from the result. Everything goes through one lookup that yields both the purchase type and
 * the text key of the name, so the type used for a purchase and the title shown come from the same
 * row. Nothing is cached; each call reads the tables again.
 */
#include "purchases/store_goods.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/tiers.h"
#include "protocol/schema/veyras.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

// The default value, `Non` with an empty key, stands for a tier that sells nothing known.
struct Goods {
    PurchaseType Type = PurchaseType::Non;
    std::string NameKey;
};

// The first match wins, so the order matters: shop pack, agent, season pass, gacha. An id found in
// both the shop packs and the gachas counts as the shop pack.
Goods GoodsOf(int tierId) {
    if (!MasterUtility::GetTier(tierId).IsValid()) {
        return {};
    }
    if (const auto pack = MasterUtility::GetShopPack(tierId); pack.IsValid()) {
        const auto shop = MasterUtility::GetShop(pack.ShopId());
        // A pack whose shop row is missing keeps its name but gets the type `Non`, and the search
        // stops here.
        return {shop.IsValid() ? StoreGoods::GetPurchaseShopType(shop.Type()) : PurchaseType::Non,
                std::string(pack.Name())};
    }
    if (const auto veyra = MasterUtility::GetVeyraForRequirePriceValue(tierId); veyra.IsValid()) {
        return {PurchaseType::Veyra, std::string(veyra.Name())};
    }
    if (MasterUtility::GetSeasonForPassPriceValue(tierId).IsValid()) {
        return {PurchaseType::SeasonPass, "store_season_pass_title"};
    }
    if (const auto gacha = MasterUtility::GetGachaData(tierId); gacha.IsValid()) {
        return {PurchaseType::Gacha, std::string(gacha.Name())};
    }
    return {};
}

} // namespace

PurchaseType StoreGoods::GetPurchaseType(int tierId) {
    return GoodsOf(tierId).Type;
}

PurchaseType StoreGoods::GetPurchaseShopType(LocalAppConst::ShopType shopType) {
    using LocalAppConst::ShopType;
    switch (shopType) {
    case ShopType::ResoucePack:
    case ShopType::CrystalShop:
    case ShopType::PaidStoneShop:
    case ShopType::EventShop:
    case ShopType::VeyraShop:
        return PurchaseType::ShopItem;
    // These three pack shops share one purchase type, so the result no longer tells which of them
    // it came from.
    case ShopType::SpecialPack:
    case ShopType::DailyPack:
    case ShopType::WeeklyPack:
        return PurchaseType::DailyPack;
    case ShopType::SeasonPass:
        return PurchaseType::SeasonPass;
    case ShopType::TreasureBox:
        return PurchaseType::Gacha;
    case ShopType::ADSkip:
        return PurchaseType::ADSkip;
    default:
        return PurchaseType::Non;
    }
}

std::vector<StoreProduct> StoreGoods::Products() {
    std::vector<StoreProduct> products;
    for (const MasterData::Tier& tier : MasterUtility::GetTable<MasterData::Tiers>()) {
        // A tier without known goods is still listed; its key is empty, and the title falls back
        // to an empty string when no text exists for the key.
        const std::string nameKey = GoodsOf(tier.Id()).NameKey;
        products.push_back({
            .Id = std::to_string(tier.Id()),
            .StoreSpecificId = std::string(tier.AndProductId()),
            .LocalizedTitle = TextManager::Has(nameKey) ? TextManager::Get(nameKey) : "",
            .LocalizedPriceString = TextManager::Format("price_format_text", tier.Japanese()),
        });
    }
    return products;
}

} // namespace Quor
