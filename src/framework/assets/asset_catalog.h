#pragma once

#include "base/shared.h"

#include <string>
#include <string_view>
#include <vector>

namespace Quor::Kestrel {

class AssetBundle;

/// Where one asset is.
struct ResourceLocation {
    std::string Path;           ///< In `Content`, once the bundle is mounted.
    Shared<AssetBundle> Bundle; ///< Empty for an asset that ships with the game.

    bool operator==(const ResourceLocation&) const = default;
};

using ResourceLocations = std::vector<ResourceLocation>;

/// Turns addresses and labels into files. It always knows the shipped assets; loaded catalogues add the bundled ones.
/// An address is only ever looked up, never used as a path. See docs/assets.md.
namespace AssetCatalog {

/// The assets of a label, or those at an address whatever their file endings. What came with the game goes first,
/// whatever a server calls its own.
ResourceLocations Locate(std::string_view key);

/// The bundles that hold these assets, each once.
std::vector<Shared<AssetBundle>> BundlesOf(const ResourceLocations& locations);

/// Whether `Add` would take the text.
bool IsCatalog(const std::string& json);

/// Throws when the text is no catalogue.
void Add(const std::string& json);

/// Forgets what `Add` added, and unmounts its bundles.
void RemoveAdded();
void UnmountBundles();

} // namespace AssetCatalog
} // namespace Quor::Kestrel
