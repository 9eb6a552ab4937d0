#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/shop.h"

namespace Quor::Server::Shop {

ApiTask<Models::GetAvailablePurchaseResponse> ShopGetAvailablePurchasePost();
ApiTask<Models::GetDailyPackListResponse> ShopGetDailyPackListPost();
ApiTask<Models::GetEarnGoldInfoResponse> ShopGetEarnGoldInfoPost(Models::GetEarnGoldInfoRequest request);
ApiTask<Models::GetShopListResponse> ShopGetShopListPost();
ApiTask<Models::IapRestoreResponse> ShopIapRestorePost(Models::IapRestoreRequest request);
ApiTask<Models::PresentItemResponse> ShopPresentItemPost(Models::PresentItemRequest request);
ApiTask<Models::PurchaseDailyPackResponse> ShopPurchaseDailyPackPost(Models::PurchaseDailyPackRequest request);
ApiTask<Models::PurchaseItemResponse> ShopPurchaseItemPost(Models::PurchaseItemRequest request);

} // namespace Quor::Server::Shop

namespace Quor::Server::DailyPack {

ApiTask<Models::GetDailyPackListResponse> ShopGetDailyPackListPost();

} // namespace Quor::Server::DailyPack
