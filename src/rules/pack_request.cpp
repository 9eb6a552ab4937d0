#include "rules/pack_request.h"

#include "network/store_writers.h"
#include "persistence/stores/reply_stores.h"

namespace Quor {

void StorePurchasedPack(const Models::PurchaseItemResponse& reply) {
    StoreWriters::UpdateUser(reply.User);
    StoreWriters::UpdateSomeUserItems(reply.UserItems);
    StoreWriters::UpdateSomeUserEquipments(reply.UserEquipments);
    StoreWriters::UpdateSomeUserVeyras(reply.UserVeyras);
    StoreWriters::UpdateMonthlyPurchased(reply.MonthlyPurchased);
    StoreWriters::UpdateIsOverStackLimit(reply.IsOverStackLimit);
    GetDataStore<ShopListDataStore>()->GetShopListResponse()->UserShopPacks = reply.UserShopPacks;
}

} // namespace Quor
