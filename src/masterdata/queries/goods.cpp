/*
 * Answers questions about items, shops, prices, seasons, gachas, achievements and recipes from the
 * loaded master tables. Lookups by the row's own id use `Find`; those by another column use
 * `First` for one row or `Where` for a list. Two helpers hold the tests that several lookups
 * share: which item stands for an equipment or comic, and whether a recipe uses an item. No
 * answers are remembered here.
 */
#include "masterdata/master_utility.h"

#include "protocol/local_app_const.h"
#include "protocol/schema/achievements.h"
#include "protocol/schema/box_gacha_item_sets.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/items.h"
#include "protocol/schema/presents.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "protocol/schema/rarities.h"
#include "protocol/schema/recipes.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/tiers.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

// Category and `Value1` must both match, because an equipment and a comic can carry the same
// number: for comic 7, an item with `Value1` 7 but the equipment category is passed over.
Item FindItemStandingFor(int category, int valueId) {
    return GetTable<Items>().First(
        [&](const Item& item) { return item.Category() == category && item.Value1() == valueId; });
}

bool UsesMaterial(const Recipe& recipe, int itemId) {
    // Only presence matters, not how often the item is listed.
    return std::ranges::count(recipe.MaterialItemList(), itemId) > 0;
}

} // namespace

Item GetItem(int id) {
    return GetTable<Items>().Find(id);
}

Item GetItemEquipment(int valueId) {
    return FindItemStandingFor(LocalAppConst::ItemCategory::EquipmentId, valueId);
}

Item GetItemComic(int comicId) {
    return FindItemStandingFor(LocalAppConst::ItemCategory::ComicId, comicId);
}

std::vector<ShopItem> GetShopItemList(int shopItemGroupKey) {
    return GetTable<ShopItems>().Where(&ShopItem::GroupKey, shopItemGroupKey);
}

ShopItem GetShopItemFirst(int shopItemGroupKey) {
    // A group can hold several shop items; the one with the lowest id is returned.
    return GetTable<ShopItems>().First(&ShopItem::GroupKey, shopItemGroupKey);
}

Shop GetShop(int id) {
    return GetTable<Shops>().Find(id);
}

ShopPack GetShopPackID(int id) {
    return GetTable<ShopPacks>().Find(id);
}

ShopPack GetShopPack(int tierId) {
    return GetTable<ShopPacks>().First(&ShopPack::TierId, tierId);
}

std::vector<Present> GetPresetns(int shopId) {
    return GetTable<Presents>().Where(&Present::ShopId, shopId);
}

Tier GetTier(int id) {
    return GetTable<Tiers>().Find(id);
}

Tier GetTier(std::string_view productId) {
    // A product id given as text is taken to be an Android one.
    return GetTierToAndroid(productId);
}

Tier GetTierToAndroid(std::string_view androidProductId) {
    return GetTable<Tiers>().First(&Tier::GetAndProductIdBytes, androidProductId);
}

Season GetSeason(int seasonId) {
    return GetTable<Seasons>().Find(seasonId);
}

Season GetSeasonForPassPriceValue(int value) {
    return GetTable<Seasons>().First(&Season::PassPrice, value);
}

std::vector<SeasonReward> GetSeasonRewards(int seasonId) {
    std::vector<SeasonReward> rewards = GetTable<SeasonRewards>().Where(&SeasonReward::SeasonId, seasonId);
    // The rows arrive in id order, and a stable sort keeps that order among equal steps: ids 1, 2,
    // 3 with steps 2, 1, 2 come out as 2, 1, 3.
    std::ranges::stable_sort(rewards, {}, &SeasonReward::Step);
    return rewards;
}

Gacha GetGacha(int gachaId) {
    return GetTable<Gachas>().Find(gachaId);
}

Gacha GetGachaData(int tierId) {
    return GetTable<Gachas>().First(&Gacha::TierId, tierId);
}

std::vector<Gacha> GetGachaPairGroup(int category, int pairGroup) {
    return GetTable<Gachas>().Where(
        [&](const Gacha& gacha) { return gacha.Category() == category && gacha.PairGroup() == pairGroup; });
}

std::vector<GachaItemSet> GetGachaItemSet(int groupId) {
    return GetTable<GachaItemSets>().Where(&GachaItemSet::GroupId, groupId);
}

std::vector<BoxGachaItemSet> GetBoxGachaItemSet(int groupId) {
    return GetTable<BoxGachaItemSets>().Where(&BoxGachaItemSet::GroupId, groupId);
}

Achievement GetAchievement(int achievementsId) {
    return GetTable<Achievements>().Find(achievementsId);
}

PurchaseBonusCampaign GetPurchaseBonusCampaign(int id) {
    return GetTable<PurchaseBonusCampaigns>().Find(id);
}

Recipe GetRecipe(int itemId) {
    return GetTable<Recipes>().First([&](const Recipe& recipe) { return UsesMaterial(recipe, itemId); });
}

std::vector<Recipe> GetRecipes(int itemId) {
    return GetTable<Recipes>().Where([&](const Recipe& recipe) { return UsesMaterial(recipe, itemId); });
}

std::optional<std::vector<Recipe>> GetRecipe(const std::vector<int>& itemIds) {
    // `all_of` is true for an empty list, so without this exit every recipe would match. The
    // caller can tell an empty request (`nullopt`) from no match (an empty vector).
    if (itemIds.empty()) {
        return std::nullopt;
    }
    return GetTable<Recipes>().Where([&](const Recipe& recipe) {
        // Each item is looked for by itself: {5, 7} matches a recipe of 5, 7 and 9 but not one of
        // 5 and 9.
        return std::ranges::all_of(itemIds, [&](int itemId) { return UsesMaterial(recipe, itemId); });
    });
}

Disassembly GetDisassembly(int equipmentId) {
    // Compares with `BaseItemId`, not with the row's own id.
    return GetTable<Disassemblies>().First(&Disassembly::BaseItemId, equipmentId);
}

Rarity GetRarity(int id) {
    return GetTable<Rarities>().Find(id);
}

} // namespace Quor::MasterUtility
