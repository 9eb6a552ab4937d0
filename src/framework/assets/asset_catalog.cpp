/*
 * Parses catalogues from JSON and resolves keys to the files they name. Each catalogue becomes a
 * Locator, which creates its bundles and indexes every asset by its path without the ending and by
 * each label. Locate asks the shipped catalogue and then the added ones, in the order in which Add
 * took them. BundlesOf reduces such a result to the bundles behind it. The list of added
 * catalogues is shared state that Add extends and RemoveAdded empties.
 */
#include "framework/assets/asset_catalog.h"

#include "base/record.h"
#include "engine/assets/resources.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "framework/assets/asset_bundle.h"
#include "protocol/wire/formatter.h"

#include <unordered_map>
#include <unordered_set>

namespace Quor::Kestrel::AssetCatalog {
namespace {

constexpr const char* ShippedCatalogPath = "catalog.json";
/// Each label of an asset keeps a copy.
constexpr std::size_t LongestPath = 255;

struct PrefixEntry {
    std::string Prefix;
    std::string Folder;
    RECORD(Prefix, Folder)
};

struct AssetEntry {
    std::string Path;
    SharedList<std::string> Labels;
    std::int64_t Offset = 0;
    std::int64_t Size = 0;
    RECORD(Path, Labels, Offset, Size)
};

struct BundleEntry {
    std::string Name;
    std::string Hash;
    std::int64_t Size = 0;
    SharedList<AssetEntry> Assets;
    RECORD(Name, Hash, Size, Assets)
};

struct CatalogFile {
    SharedList<PrefixEntry> Prefixes;
    SharedList<AssetEntry> Assets;
    SharedList<BundleEntry> Bundles;
    RECORD(Prefixes, Assets, Bundles)
};

std::string WithoutExtension(std::string_view path) {
    // A dot counts only if no slash follows it: "ui/icon.png" becomes "ui/icon", while "v1.2/icon"
    // stays whole.
    const auto last = path.find_last_of("./");
    return std::string(last != std::string_view::npos && path[last] == '.' ? path.substr(0, last) : path);
}

/// One catalogue, indexed.
struct Locator {
    using Index = std::unordered_map<std::string, ResourceLocations>;

    explicit Locator(const std::string& json) {
        const CatalogFile file = Json::Deserialize<CatalogFile>(json);
        Prefixes = file.Prefixes;
        // Assets listed outside any bundle get a null one, which tells a load that there is
        // nothing to mount.
        AddAssets(file.Assets, nullptr);
        for (const BundleEntry& entry : file.Bundles.View()) {
            std::vector<AssetBundle::Member> members;
            for (const AssetEntry& asset : entry.Assets.View()) {
                members.push_back({asset.Path, asset.Offset, asset.Size});
            }
            // The constructor throws for an unsound entry, so one bad bundle rejects the whole
            // catalogue.
            Bundles.push_back(MakeShared<AssetBundle>(entry.Name, entry.Hash, entry.Size, std::move(members)));
            AddAssets(entry.Assets, Bundles.back());
        }
    }

    void AddAssets(const SharedList<AssetEntry>& assets, const Shared<AssetBundle>& bundle) {
        for (const AssetEntry& asset : assets.View()) {
            if (asset.Path.size() > LongestPath) {
                throw ContentError("a path in the catalogue is too long");
            }
            // Files that differ only in their ending share an entry: "ui/icon.png" and
            // "ui/icon.xml" both go under "ui/icon". The caller has to choose by ending.
            ByStem[WithoutExtension(asset.Path)].push_back({asset.Path, bundle});
            for (const std::string& label : asset.Labels.View()) {
                ByLabel[label].push_back({asset.Path, bundle});
            }
        }
    }

    SharedList<PrefixEntry> Prefixes;
    std::vector<Shared<AssetBundle>> Bundles;
    Index ByStem;
    Index ByLabel;
};

std::vector<Locator> added;

const Loop::System system(Loop::Phase::Input, nullptr, RemoveAdded);

const Locator& Shipped() {
    // Parsed on the first call and then kept. If that throws, the next call tries again.
    static const Locator shipped(Content::Read(ShippedCatalogPath));
    return shipped;
}

std::string WithFolder(std::string_view address) {
    const PrefixEntry* longest = nullptr;
    for (const PrefixEntry& entry : Shipped().Prefixes.View()) {
        // The longest prefix wins, and among equals the first. With "ui" and "ui/icon" listed,
        // "ui/icon/a" uses the second, and if its folder is "img/icon" the result is "img/icon/a".
        // Only the shipped catalogue's prefixes are used, also for lookups in added catalogues.
        if (address.starts_with(entry.Prefix) && (!longest || entry.Prefix.size() > longest->Prefix.size())) {
            longest = &entry;
        }
    }
    return longest ? longest->Folder + std::string(address.substr(longest->Prefix.size())) : std::string(address);
}

ResourceLocations Find(const Locator& locator, std::string_view key) {
    // A label hides an address of the same text within one catalogue.
    if (const auto labelled = locator.ByLabel.find(std::string(key)); labelled != locator.ByLabel.end()) {
        return labelled->second;
    }
    // The address with its folder goes before the address as written, and the first hit ends the
    // search. The key's own ending is dropped, so "ui/icon.png" may also return "ui/icon.xml".
    for (const std::string& address : {WithFolder(key), std::string(key)}) {
        if (const auto there = locator.ByStem.find(WithoutExtension(address)); there != locator.ByStem.end()) {
            return there->second;
        }
    }
    return {};
}

} // namespace

ResourceLocations Locate(std::string_view key) {
    // Callers that keep only the first location rely on the shipped ones being in front. Repeated
    // locations are not removed here.
    ResourceLocations found = Find(Shipped(), key);
    for (const Locator& locator : added) {
        const ResourceLocations more = Find(locator, key);
        found.insert(found.end(), more.begin(), more.end());
    }
    return found;
}

std::vector<Shared<AssetBundle>> BundlesOf(const ResourceLocations& locations) {
    std::vector<Shared<AssetBundle>> bundles;
    std::unordered_set<const AssetBundle*> known;
    for (const ResourceLocation& location : locations) {
        // The insertion fails for a bundle already seen, so the bundles keep the order of their
        // first appearance.
        if (location.Bundle && known.insert(location.Bundle.Get()).second) {
            bundles.push_back(location.Bundle);
        }
    }
    return bundles;
}

bool IsCatalog(const std::string& json) {
    try {
        // Builds and discards a complete locator, so the text passes through the same checks as in
        // Add. Nothing is downloaded by this.
        const Locator parsed(json);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

void Add(const std::string& json) {
    // If the constructor throws, the list stays as it was.
    added.emplace_back(json);
}

void RemoveAdded() {
    // Must come before the clearing, since the bundles are reached through the locators.
    UnmountBundles();
    added.clear();
}

void UnmountBundles() {
    // The locators stay, so keys still resolve and the bundles can be mounted again.
    for (const Locator& locator : added) {
        for (const Shared<AssetBundle>& bundle : locator.Bundles) {
            bundle->Unmount();
        }
    }
    Templates::ForgetDownloaded();
    Resources::ReleaseUnused();
}

} // namespace Quor::Kestrel::AssetCatalog
