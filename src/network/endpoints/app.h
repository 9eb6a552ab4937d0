#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/app.h"

namespace Quor::Server::App {

ApiTask<Models::GetMaintenanceTextResponse> AppGetMaintenanceTextPost(Models::GetMaintenanceTextRequest request);
ApiTask<std::string> AppGetMasterDataPost(std::string savePath);
ApiTask<Models::GetServerInfoResponse> AppGetServerInfoPost(Models::GetServerInfoRequest request);
ApiTask<> AppGetServerTimePost();
ApiTask<Models::GetShopMaintenanceStateResponse>
AppGetShopMaintenanceStatePost(Models::GetShopMaintenanceStateRequest request);
ApiTask<Models::MakeSessionResponse> AppMakeSessionPost(Models::MakeSessionRequest request);

} // namespace Quor::Server::App
