/*
 * Answers shop, price, season, gacha, achievement and campaign questions from the loaded tables.
 * Lookups by the row's own id use `Find`; those by another column return the first match or the
 * whole list. No state is kept, so every call searches the current tables.
 */
#include "masterdata/queries/shops.h"

#include "masterdata/queries/tables.h"
#include "protocol/schema/achievements.h"
#include "protocol/schema/box_gacha_item_sets.h"
#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/presents.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/tiers.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

std::vector<ShopItem> GetShopItemList(int shopItemGroupKey) {
    return GetTable<ShopItems>().Where(&ShopItem::GroupKey, shopItemGroupKey);
}

ShopItem GetShopItemFirst(int shopItemGroupKey) {
    return GetTable<ShopItems>().First(&ShopItem::GroupKey, shopItemGroupKey);
}

Shop GetShop(int id) {
    return GetTable<Shops>().Find(id);
}

ShopPack GetShopPackID(int id) {
    return GetTable<ShopPacks>().Find(id);
}

ShopPack GetShopPack(int tierId) {
    // When packs share a tier, the lowest id wins. Use `GetShopPackID` to reach a certain one.
    return GetTable<ShopPacks>().First(&ShopPack::TierId, tierId);
}

std::vector<Present> GetPresetns(int shopId) {
    return GetTable<Presents>().Where(&Present::ShopId, shopId);
}

Tier GetTier(int id) {
    return GetTable<Tiers>().Find(id);
}

Tier GetTier(std::string_view productId) {
    // The text is matched against Android product ids only.
    return GetTierToAndroid(productId);
}

Tier GetTierToAndroid(std::string_view androidProductId) {
    return GetTable<Tiers>().First(&Tier::GetAndProductIdBytes, androidProductId);
}

Season GetSeason(int seasonId) {
    return GetTable<Seasons>().Find(seasonId);
}

Season GetSeasonForPassPriceValue(int value) {
    // A price need not be unique. When two seasons cost the same, the lower id is returned,
    // whichever season is running.
    return GetTable<Seasons>().First(&Season::PassPrice, value);
}

std::vector<SeasonReward> GetSeasonRewards(int seasonId) {
    std::vector<SeasonReward> rewards = GetTable<SeasonRewards>().Where(&SeasonReward::SeasonId, seasonId);
    // The sort is stable so that rewards of the same step stay in id order: rewards 4 and 9 of one
    // step remain 4, 9.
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
    // A pair group number counts only within its category, so group 2 of category 1 never mixes
    // with group 2 of category 3.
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

} // namespace Quor::MasterUtility
