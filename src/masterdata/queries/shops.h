/*
 * Declares the shop, season and gacha lookups. Ids, tier ids, group keys and prices are all plain
 * ints, so choose the function by the column it searches.
 */
#pragma once

#include "protocol/schema/fwd.h"

#include <string_view>
#include <vector>

namespace Quor::MasterUtility {

// The whole group in id order; `GetShopItemFirst` gives just its first entry.
std::vector<MasterData::ShopItem> GetShopItemList(int shopItemGroupKey);
MasterData::ShopItem GetShopItemFirst(int shopItemGroupKey);
MasterData::Shop GetShop(int id);
MasterData::ShopPack GetShopPackID(int id);
/// By price tier; `GetShopPackID` finds a pack by its id.
MasterData::ShopPack GetShopPack(int tierId);
std::vector<MasterData::Present> GetPresetns(int shopId);
MasterData::Tier GetTier(int id);
// Gives the same answer as `GetTierToAndroid`.
MasterData::Tier GetTier(std::string_view productId);
MasterData::Tier GetTierToAndroid(std::string_view androidProductId);
MasterData::Season GetSeason(int seasonId);
MasterData::Season GetSeasonForPassPriceValue(int value);
/// In step order.
std::vector<MasterData::SeasonReward> GetSeasonRewards(int seasonId);
MasterData::Gacha GetGacha(int gachaId);
// Takes a tier id, while `GetGacha` takes the gacha's own id.
MasterData::Gacha GetGachaData(int tierId);
std::vector<MasterData::Gacha> GetGachaPairGroup(int category, int pairGroup);
std::vector<MasterData::GachaItemSet> GetGachaItemSet(int groupId);
std::vector<MasterData::BoxGachaItemSet> GetBoxGachaItemSet(int groupId);
MasterData::Achievement GetAchievement(int achievementsId);
MasterData::PurchaseBonusCampaign GetPurchaseBonusCampaign(int id);

} // namespace Quor::MasterUtility
