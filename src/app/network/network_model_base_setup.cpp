/*
 * Asks the server for its current settings, copies them into the `Api` statics and the asset
 * loader's address, and then loads the master data with the key from the same answer.
 * `SetupRemoteData` drives the sequence and goes round again only if the tables were not found and
 * the player chooses to retry. The server info has to come first, since it supplies both the key
 * and the hosts. Hosts named by the server are checked against `Http::Boundary` before use.
 */
#include "app/application.h"
#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "app/network/network_model_base.h"
#include "base/log.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/utility/utility.h"
#include "network/api.h"
#include "network/endpoints/app.h"
#include "platform/http/address.h"
#include "platform/http/boundary.h"

namespace Quor {

using Kestrel::Network::Api;
using Server::AppResultCode;

namespace {

/// A server's files may be on any host to which it may lead. Otherwise they are sought on its own. Without a final "/".
std::string FileHost(const std::string& named) {
    if (!Http::Boundary::Allows(named)) {
        // A refused host does not stop the setup: files are then sought at the site's own address.
        Log::Warning("The server names a host for its files that is not allowed: " + named);
        return Api::SiteAddress();
    }
    return Http::WithoutFinalSlash(named);
}

} // namespace

Task<NetworkModelBase::SetupResult> NetworkModelBase::SetupRemoteData() {
    // Held until the coroutine returns, so it spans each retry and the error dialog as well.
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    while (true) {
        // A retry asks anew, since the tables and their key may have changed while the player read of the failure.
        const ServerInfo info = co_await RequestGetServerInfo(true);
        if (info.ResultCode != AppResultCode::Success) {
            co_return {false, info.ResultCode};
        }
        const int result = co_await RequestGetRemoteData(info.MasterCryptoKey);
        // Only missing master data is handled here with a dialog. Success and other failures go
        // straight back to the caller, and the first member is true for success alone.
        if (result != AppResultCode::MasterDataNotFound) {
            co_return {result == AppResultCode::Success, result};
        }
        const Reaction reaction = co_await ShowApiErrorDialog(result);
        if (reaction.Type != ReactionType::Retry) {
            FollowReaction(reaction.Type, reaction.JumpSceneName);
            co_return {false, result};
        }
    }
}

Task<NetworkModelBase::ServerInfo> NetworkModelBase::RequestGetServerInfo(bool canRecursive) {
    // Each request starts without a session, including the second one to a host that the server
    // has named.
    Api::ClearSession();
    const auto [response, ok] = co_await CallApi(
        Server::App::AppGetServerInfoPost, {.PlatformId = Utility::GetPlatformId(), .Version = Application::Version});
    if (!ok) {
        // The key and the update type keep their defaults here. `Data` is read only once the call
        // has succeeded.
        co_return {response.ResultCode};
    }

    const Models::GetServerInfoResponse& info = *response.Data;
    const std::string baseUri = info.Hostname.Text() + "api";
    // Follows the server to another host at most once. The inner call passes false, so two servers
    // that name each other cannot keep this going. A host that is the current one or is not
    // allowed leads to no second call, and the answer at hand is applied.
    if (canRecursive && baseUri != Api::BaseUri && Http::Boundary::Allows(baseUri)) {
        Api::BaseUri = baseUri;
        // Only the second answer is applied; the first serves just to find the host. `BaseUri`
        // keeps the new address even if this call fails.
        co_return co_await RequestGetServerInfo(false);
    }

    ApplyServerInfo(info);
    using MasterConst::ClientUpdateType;
    // Exactly 1 requires an update. Other values, such as 0 or 2, give `None`.
    const auto updateType = info.ForcedUpdate == 1 ? ClientUpdateType::Require : ClientUpdateType::None;
    co_return {AppResultCode::Success, info.MasterCryptoKey, updateType};
}

Task<int> NetworkModelBase::RequestGetRemoteData(std::string masterCryptoKey) {
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    const int result = co_await GameManager::SetupMasterData(std::move(masterCryptoKey));
    // The assets are set up anew only after the master data has loaded; on failure they are left
    // as they were.
    if (result == AppResultCode::Success) {
        co_await Kestrel::RemoteAssetUtility::Reinitialize();
    }
    co_return result;
}

// Overwrites all these settings together, so they stem from one answer. Both file hosts pass
// through `FileHost`, which may replace them.
void NetworkModelBase::ApplyServerInfo(const Models::GetServerInfoResponse& info) {
    Api::ClientVersion = info.ClientVersion;
    Api::AssetBundleVersion = info.AssetBundleVersionNumber;
    Api::ServerAssetBundleVersionHash = info.AssetBundleVersionHash;
    Kestrel::RemoteAssetUtility::RuntimeUrl = FileHost(info.AssetBundleHostname);
    Api::StoreLocation = info.ClientUpdateLocation;
    Api::ForcedUpdate = info.ForcedUpdate;
    Api::MaintenanceState = info.MaintenanceState;
    Api::ResourcesHostName = FileHost(info.ResourcesHostname);
    Api::TermsOfUseUpdateAt = info.TermsOfUseUpdateAt;
    Api::DisplayComicSiteButton = info.DisplayComicButton;
}

} // namespace Quor
