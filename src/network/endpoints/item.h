#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/equipment.h"
#include "protocol/models/home.h"

namespace Quor::Server::Item {

ApiTask<> ItemCheckAdSkipPassLimitPost();
ApiTask<Models::ComposeAttributeResponse> ItemComposeAttributePost(Models::ComposeAttributeRequest request);
ApiTask<Models::ReceiveTimeBonusResponse> ItemComposeItemPost(Models::ComposeItemRequest request);

} // namespace Quor::Server::Item
