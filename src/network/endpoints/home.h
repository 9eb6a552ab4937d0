#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/home.h"

namespace Quor::Server::Home {

constexpr Endpoint<Models::GetCampaignListResponse> HomeGetCampaignListPost{"/home/get_campaign_list"};
constexpr Endpoint<Models::GetHomeInfoResponse> HomeGetHomeInfoPost{"/home/get_home_info"};
constexpr Endpoint<Models::GetScenarioListResponse> HomeGetScenarioListPost{"/home/get_scenario_list"};
constexpr Endpoint<Models::ReceiveTimeBonusResponse> HomeReceiveLoginBonusPost{"/home/receive_login_bonus"};
constexpr Endpoint<Models::ReceiveTimeBonusResponse, Models::ReceiveTimeBonusRequest> HomeReceiveTimeBonusPost{
    "/home/receive_time_bonus"};

} // namespace Quor::Server::Home
