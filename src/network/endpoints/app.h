#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/app.h"

#include <memory>

namespace Quor::Http {
struct Progress;
}

namespace Quor::Server::App {

ApiTask<Models::GetMaintenanceTextResponse> AppGetMaintenanceTextPost(Models::GetMaintenanceTextRequest request);
ApiTask<std::string> AppGetMasterDataPost(std::string savePath, std::shared_ptr<Http::Progress> progress = {});
ApiTask<Models::GetServerInfoResponse> AppGetServerInfoPost(Models::GetServerInfoRequest request);
ApiTask<> AppGetServerTimePost();
ApiTask<Models::GetShopMaintenanceStateResponse>
AppGetShopMaintenanceStatePost(Models::GetShopMaintenanceStateRequest request);
ApiTask<Models::MakeSessionResponse> AppMakeSessionPost(Models::MakeSessionRequest request);

} // namespace Quor::Server::App
