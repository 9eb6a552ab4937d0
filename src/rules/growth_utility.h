#pragma once

#include "protocol/schema/fwd.h"

#include <vector>

namespace Quor::Server::Models {
struct ShopPack;
}

/// Item quantities that grow with the player's level.
namespace Quor::GrowthUtility {

int GetShopItemValue(const MasterData::ShopItem& shopItem, int itemQuantity);
int GetItemValue(int itemId, int itemQuantity);
int CalcGrowth(int baseValue, const MasterData::Growth& growth);
/// The quantity of each line of the pack.
std::vector<int> GetBuyItemCountList(const Server::Models::ShopPack& shopPack, bool isSetGrowth);

} // namespace Quor::GrowthUtility
