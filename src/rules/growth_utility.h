#pragma once

#include "base/shared.h"
#include "base/shared_list.h"
#include "protocol/schema/fwd.h"

#include <vector>

namespace Quor::Server::Models {
struct ItemObject;
struct ShopPack;
} // namespace Quor::Server::Models

/// Item quantities that grow with the player's level.
namespace Quor::GrowthUtility {

int GetShopItemValue(const MasterData::ShopItem& shopItem, int itemQuantity);
int GetItemValue(int itemId, int itemQuantity);
int CalcGrowth(int baseValue, const MasterData::Growth& growth);
/// What these lines give the player now.
SharedList<Shared<Server::Models::ItemObject>> GetShopItemObjects(const std::vector<MasterData::ShopItem>& lines);
/// The quantity of each line of the pack.
std::vector<int> GetBuyItemCountList(const Server::Models::ShopPack& shopPack, bool isSetGrowth);

} // namespace Quor::GrowthUtility
