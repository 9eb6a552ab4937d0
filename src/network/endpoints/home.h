#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/home.h"

namespace Quor::Server::Home {

ApiTask<Models::GetCampaignListResponse> HomeGetCampaignListPost();
ApiTask<Models::GetHomeInfoResponse> HomeGetHomeInfoPost();
ApiTask<Models::GetScenarioListResponse> HomeGetScenarioListPost();
ApiTask<Models::ReceiveTimeBonusResponse> HomeReceiveLoginBonusPost();
ApiTask<Models::ReceiveTimeBonusResponse> HomeReceiveTimeBonusPost(Models::ReceiveTimeBonusRequest request);

} // namespace Quor::Server::Home
