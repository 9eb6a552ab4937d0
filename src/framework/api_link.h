#pragma once

#include <string>

namespace Quor::Kestrel {

struct ServerProfile;

/// What the framework tells the API client, and asks of it.
namespace ApiLink {

void UseProfile(const ServerProfile& profile, std::string_view platformId);
int TimeoutSeconds();
/// The client's version, the assets' version and their hash, joined by underscores.
std::string AssetRevision();
/// The hash of the catalogue that the server wants.
const std::string& AnnouncedCatalogHash();
/// The hash of the stored catalogue, which requests report.
std::string& CatalogHash();

} // namespace ApiLink
} // namespace Quor::Kestrel
