/*
 * Works out how many of an item the player receives at the current level. A shop line marked for
 * growth goes through GetItemValue, which takes the level from the user store and the growth row
 * from the item, and CalcGrowth then scales the quantity. Other lines keep the quantity of the
 * table. The results hold for the level at the time of the call, so a list kept across a level-up
 * goes out of date.
 */
#include "rules/growth_utility.h"

#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/growth_curve.h"
#include "protocol/models/inventory.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "rules/queries/skills.h"

namespace Quor::GrowthUtility {

int GetShopItemValue(const MasterData::ShopItem& shopItem, int itemQuantity) {
    // The line decides, not the item: without its mark, even an item that has a growth row keeps
    // the plain quantity.
    return shopItem.IsQuantityGrowth() != 0 ? GetItemValue(shopItem.ItemId(), itemQuantity) : itemQuantity;
}

SharedList<Shared<Models::ItemObject>> GetShopItemObjects(const std::vector<MasterData::ShopItem>& lines) {
    auto items = SharedList<Shared<Models::ItemObject>>::Empty();
    // Makes one object for each line, in order. Two lines with the same item stay separate.
    for (const MasterData::ShopItem& line : lines) {
        items.push_back(Share(
            Models::ItemObject{.ItemId = line.ItemId(), .ItemCount = GetShopItemValue(line, line.ItemQuantity())}));
    }
    return items;
}

int GetItemValue(int itemId, int itemQuantity) {
    const int level = GetDataStore<UserDataStore>()->Level.Value();
    return CalcGrowth(itemQuantity, MasterUtility::GetGrowth(MasterUtility::GetItem(itemId).QuantityGrowth(), level));
}

int CalcGrowth(int baseValue, const MasterData::Growth& growth) {
    return MasterData::GrowQuantity(baseValue, growth);
}

std::vector<int> GetBuyItemCountList(const Server::Models::ShopPack& shopPack, bool isSetGrowth) {
    std::vector<int> counts;
    for (const MasterData::ShopItem& line : MasterUtility::GetShopItemList(shopPack.ShopItemGroupKey)) {
        // Without isSetGrowth the counts are those of the table, whatever the player's level.
        counts.push_back(isSetGrowth ? GetShopItemValue(line, line.ItemQuantity()) : line.ItemQuantity());
    }
    return counts;
}

} // namespace Quor::GrowthUtility
