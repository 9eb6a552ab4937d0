/*
 * Asks the shop endpoint for its Available value and turns a failed call into 0, so callers cannot
 * tell the two apart.
 */
#include "outgame/home/home_model.h"

#include "network/endpoints/shop.h"
#include "protocol/models/shop.h"

namespace Quor {

Task<int> HomeModel::RequestGetAvailablePurchase() {
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetAvailablePurchasePost);
    co_return ok ? response.Data->Available : 0;
}

} // namespace Quor
