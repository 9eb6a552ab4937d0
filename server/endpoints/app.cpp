/*
 * Answers what a client asks before it has a session: where the content lies, whether the game is
 * open, what time it is, and a session to go on with. The answers come from the deployment and the
 * test scenario, and no player is loaded.
 */
#include "protocol/models/app.h"

#include "server/endpoint.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr const char* ClientVersion = "1.0.0";
constexpr int AssetBundleVersion = 1;

// The request is unused, but naming its type makes the endpoint parse the body, so malformed JSON
// is still refused.
GetServerInfoResponse GetServerInfo(Call& call, const GetServerInfoRequest&) {
    const Deployment& deployment = call.Deployment;
    GetServerInfoResponse reply;
    reply.ClientVersion = ClientVersion;
    // `Origin` has no final slash. This field gets one, while the asset and resource hosts below
    // go out without.
    reply.Hostname = deployment.Origin + "/";
    reply.ClientUpdateLocation = call.Scenario.StoreLocation;
    reply.AssetBundleHostname = deployment.Origin;
    reply.AssetBundleVersionNumber = AssetBundleVersion;
    reply.AssetBundleVersionHash = deployment.CatalogHash;
    reply.ResourcesHostname = deployment.Origin;
    // The client needs this key to decipher the master archive.
    reply.MasterCryptoKey = deployment.MasterKey;
    reply.MaintenanceState = call.Scenario.Maintenance;
    reply.ForcedUpdate = call.Scenario.ForcedUpdate;
    reply.DisplayComicButton = 1;
    reply.TermsOfUseUpdateAt = call.Scenario.TermsUpdatedAt;
    return reply;
}

GetMaintenanceTextResponse GetMaintenanceText(Call&, const GetMaintenanceTextRequest&) {
    return {.Title = "Maintenance", .Body = "The game is closed for maintenance. Please try again a little later."};
}

GetShopMaintenanceStateResponse GetShopMaintenanceState(Call& call, const GetShopMaintenanceStateRequest&) {
    return {.MaintenanceState = call.Scenario.PurchasesStopped};
}

/// Every reply carries the time.
void GetServerTime(Call&) {}

// The id and the key come from the same new session, which has no account until `Login` sets one.
MakeSessionResponse MakeSession(Call& call, const MakeSessionRequest&) {
    const Session& session = call.Sessions.Open();
    return {.SessionId = session.Id, .TemporaryCommonKey = session.Key};
}

// Open access is needed here, since `make_session` is where a session comes from, and the
// maintenance text has to arrive during maintenance.
const Endpoints AppEndpoints{
    {"/app/get_server_info", GetServerInfo, Access::Open},
    {"/app/get_maintenance_text", GetMaintenanceText, Access::Open},
    {"/app/get_shop_maintenance_state", GetShopMaintenanceState, Access::Open},
    {"/app/get_server_time", GetServerTime, Access::Open},
    {"/app/make_session", MakeSession, Access::Open},
};

} // namespace
} // namespace Quor::LocalServer
