#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/shop.h"

namespace Quor::Server::Shop {

constexpr Endpoint<Models::GetAvailablePurchaseResponse> ShopGetAvailablePurchasePost{"/shop/get_available_purchase"};
constexpr Endpoint<Models::GetDailyPackListResponse> ShopGetDailyPackListPost{"/shop/get_daily_pack_list"};
constexpr Endpoint<Models::GetEarnGoldInfoResponse, Models::GetEarnGoldInfoRequest> ShopGetEarnGoldInfoPost{
    "/shop/get_earn_gold_info"};
constexpr Endpoint<Models::GetShopListResponse> ShopGetShopListPost{"/shop/get_shop_list"};
constexpr Endpoint<Models::IapRestoreResponse, Models::IapRestoreRequest> ShopIapRestorePost{"/shop/iap_restore"};
constexpr Endpoint<Models::PresentItemResponse, Models::PresentItemRequest> ShopPresentItemPost{"/shop/present_item"};
constexpr Endpoint<Models::PurchaseDailyPackResponse, Models::PurchaseDailyPackRequest> ShopPurchaseDailyPackPost{
    "/shop/purchase_daily_pack"};
constexpr Endpoint<Models::PurchaseItemResponse, Models::PurchaseItemRequest> ShopPurchaseItemPost{
    "/shop/purchase_item"};

} // namespace Quor::Server::Shop

namespace Quor::Server::DailyPack {

constexpr Endpoint<Models::GetDailyPackListResponse> ShopGetDailyPackListPost{"/shop/get_daily_pack_list"};

} // namespace Quor::Server::DailyPack
