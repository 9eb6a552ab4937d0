/*
 * Writes a purchase reply into the stores, where the reply's list of packs replaces the old one
 * whole.
 */
#include "rules/pack_request.h"

#include "network/store_writers.h"
#include "persistence/stores/reply_stores.h"

namespace Quor {

void StorePurchasedPack(const Models::PurchaseItemResponse& reply) {
    StoreWriters::UpdatePossessions(reply);
    GetDataStore<ShopListDataStore>()->GetShopListResponse()->UserShopPacks = reply.UserShopPacks;
}

} // namespace Quor
