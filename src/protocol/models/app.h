#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// Sent to /app/get_server_info.
struct GetServerInfoRequest : ApiModel {
    int PlatformId = 0;
    NullableText Version;
    std::optional<int> UserId;
    RECORD(PlatformId, Version, UserId)
};

/// The reply of /app/get_server_info.
struct GetServerInfoResponse : ApiModel {
    NullableText ClientVersion;
    NullableText Hostname; ///< With "api" appended, the base address of every endpoint.
    NullableText ClientUpdateLocation;
    NullableText AssetBundleHostname;
    int AssetBundleVersionNumber = 0;
    NullableText AssetBundleVersionHash;
    NullableText ResourcesHostname;
    NullableText SourceVersion;
    NullableText CommitHash;
    NullableText MasterCryptoKey;
    int MaintenanceState = 0;
    int ForcedUpdate = 0;
    NullableText TermsOfUseUpdateAt;
    int DisplayComicButton = 0;
    RECORD(ClientVersion, Hostname, ClientUpdateLocation, AssetBundleHostname, AssetBundleVersionNumber,
           AssetBundleVersionHash, ResourcesHostname, SourceVersion, CommitHash, MasterCryptoKey, MaintenanceState,
           ForcedUpdate, TermsOfUseUpdateAt, DisplayComicButton)
    static constexpr bool IsSecret = true;

    /// The version and the hash end up in a file name and in headers.
    bool IsUsable() const { return IsSafeInFileName(ClientVersion) && IsSafeInFileName(AssetBundleVersionHash); }
};

/// Sent to /app/make_session.
struct MakeSessionRequest : ApiModel {
    std::optional<bool> IsSampling;
    RECORD(IsSampling)
};

/// The reply of /app/make_session.
struct MakeSessionResponse : ApiModel {
    NullableText SessionId;
    NullableText TemporaryCommonKey;
    RECORD(SessionId, TemporaryCommonKey)
    static constexpr bool IsSecret = true;

    bool IsUsable() const { return IsSafeInHeader(SessionId); }
};

/// Sent to /app/get_maintenance_text.
struct GetMaintenanceTextRequest : ApiModel {
    NullableText Language;
    RECORD(Language)
};

/// The reply of /app/get_maintenance_text.
struct GetMaintenanceTextResponse : ApiModel {
    NullableText Title;
    NullableText Body;
    RECORD(Title, Body)
};

/// Sent to /app/get_shop_maintenance_state.
struct GetShopMaintenanceStateRequest : ApiModel {
    int PlatformId = 0;
    std::optional<int> UserId;
    RECORD(PlatformId, UserId)
};

/// The reply of /app/get_shop_maintenance_state.
struct GetShopMaintenanceStateResponse : ApiModel {
    int MaintenanceState = 0;
    RECORD(MaintenanceState)
};

} // namespace Quor::Server::Models
