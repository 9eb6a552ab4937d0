#pragma once

#include "masterdata/queries/shops.h"
#include "protocol/models/fwd.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/tiers.h"

namespace Quor {

/// A request to buy a pack. Receipt, signature and currency go only with a pack that the store sells.
template <class Request>
Request PackRequest(const Server::Models::ShopPack& pack, const std::string& receipt, const std::string& signature,
                    bool isSkipAd) {
    Request request;
    request.ShopPackId = pack.Id;
    request.CurrencyPrice = 0;
    request.IsSkipAd = isSkipAd;
    if (const MasterData::Tier tier = MasterUtility::GetTier(pack.TierId); tier.IsValid()) {
        request.Receipt = receipt;
        request.Signature = signature;
        request.Currency = "JPY";
        request.CurrencyPrice = static_cast<float>(tier.Japanese());
    }
    return request;
}

/// Puts what a purchase has brought and cost into the stores.
void StorePurchasedPack(const Server::Models::PurchaseItemResponse& reply);

} // namespace Quor
