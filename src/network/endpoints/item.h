#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/equipment.h"
#include "protocol/models/home.h"

namespace Quor::Server::Item {

constexpr Endpoint<> ItemCheckAdSkipPassLimitPost{"/item/check_ad_skip_pass_limit"};
constexpr Endpoint<Models::ComposeAttributeResponse, Models::ComposeAttributeRequest> ItemComposeAttributePost{
    "/item/compose_attribute"};
constexpr Endpoint<Models::ReceiveTimeBonusResponse, Models::ComposeItemRequest> ItemComposeItemPost{
    "/item/compose_item"};

} // namespace Quor::Server::Item
