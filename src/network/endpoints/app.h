/*
 * Binds the paths for server state, session and master data to their types.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/app.h"

namespace Quor::Server::App {

constexpr Endpoint<Models::GetMaintenanceTextResponse, Models::GetMaintenanceTextRequest> AppGetMaintenanceTextPost{
    "/app/get_maintenance_text"};
// A function and not an `Endpoint`, because the reply is a file for `savePath` and not a record to
// parse.
inline ApiTask<std::string> AppGetMasterDataPost(std::string savePath) {
    return Kestrel::Network::Api::PostBinaryRequest("/app/get_master_data", std::move(savePath));
}
constexpr Endpoint<Models::GetServerInfoResponse, Models::GetServerInfoRequest> AppGetServerInfoPost{
    "/app/get_server_info"};
// With both defaults, there is no request and the reply is an `ApiModel`.
constexpr Endpoint<> AppGetServerTimePost{"/app/get_server_time"};
constexpr Endpoint<Models::GetShopMaintenanceStateResponse, Models::GetShopMaintenanceStateRequest>
    AppGetShopMaintenanceStatePost{"/app/get_shop_maintenance_state"};
constexpr Endpoint<Models::MakeSessionResponse, Models::MakeSessionRequest> AppMakeSessionPost{"/app/make_session"};

} // namespace Quor::Server::App
