/*
 * Copies a server's profile into the static settings of the API client and reads back the few
 * values that the framework needs. The settings are shared by the whole process, so a later
 * profile replaces the earlier one.
 */
#include "framework/api_link.h"

#include "network/api.h"
#include "platform/http/address.h"
#include "platform/http/boundary.h"
#include "protocol/wire/server_profile.h"

#include <fmt/format.h>

namespace Quor::Kestrel {

using Network::Api;

void ApiLink::UseProfile(const ServerProfile& profile, std::string_view platformId) {
    Api::PlatformId = platformId;
    Api::BaseUri = Http::WithoutFinalSlash(profile.BaseUri);
    Api::HashSecret = profile.HashSecret;
    Api::UseEncrypt = profile.RequestEncryption;
    Api::DefaultTemporaryCryptoKey = profile.CryptoCommonKey;
    Api::TimeoutSeconds = profile.TimeoutSeconds;
    Http::Boundary::SetServer(profile.BaseUri);
}

int ApiLink::TimeoutSeconds() {
    return Api::TimeoutSeconds;
}

std::string ApiLink::AssetRevision() {
    return fmt::format("{}_{}_{}", Api::ClientVersion, Api::AssetBundleVersion, Api::ServerAssetBundleVersionHash);
}

const std::string& ApiLink::AnnouncedCatalogHash() {
    return Api::ServerAssetBundleVersionHash;
}

// Returns a mutable reference, so an assignment by the caller changes the hash that the client
// itself holds.
std::string& ApiLink::CatalogHash() {
    return Api::ClientAssetBundleVersionHash;
}

} // namespace Quor::Kestrel
