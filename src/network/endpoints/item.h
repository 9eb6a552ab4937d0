#pragma once

#include "network/endpoints/api_task.h"
#include "network/models/equipment.h"
#include "network/models/home.h"

namespace Quor::Server::Item {

ApiTask<> ItemCheckAdSkipPassLimitPost();
ApiTask<Models::ComposeAttributeResponse> ItemComposeAttributePost(Models::ComposeAttributeRequest request);
ApiTask<Models::ReceiveTimeBonusResponse> ItemComposeItemPost(Models::ComposeItemRequest request);

} // namespace Quor::Server::Item
