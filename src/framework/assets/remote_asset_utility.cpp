/*
 * Finds assets by key, adds up download sizes and keeps loads alive until they are released.
 * Assets from GetAsset are held in releaseAssets by their pointer, and handles in releaseHandles
 * by their load. A handle can be tied to an owner through a tether, which releases it when cut.
 * For sizes, keys become locations, these become distinct bundles, and each bundle reports what it
 * still lacks.
 */
#include "framework/assets/remote_asset_utility.h"

#include "base/log.h"
#include "base/text.h"
#include "engine/assets/content.h"
#include "engine/async/wait.h"
#include "engine/loop/loop.h"
#include "framework/assets/asset_bundle.h"

#include <algorithm>
#include <chrono>
#include <unordered_map>
#include <unordered_set>

namespace Quor::Kestrel {
namespace {

/// Releases a handle when it is cut.
class HandleTether final : public Tether {
public:
    explicit HandleTether(AssetHandleBase handle) : _handle(std::move(handle)) {}
    // Releasing erases the entry that shares ownership of this tether, which may destroy it during
    // the call. The copy keeps the handle valid until the end.
    void Cut() override { RemoteAssetUtility::ReleaseHandle(AssetHandleBase(_handle)); }

private:
    AssetHandleBase _handle;
};

struct HeldHandle {
    Shared<LoadOperation> Load;
    std::shared_ptr<HandleTether> Tether;
};

// Holds one entry for each remembered load, so an asset obtained twice has to be released twice.
std::unordered_multimap<const void*, Shared<LoadOperation>> releaseAssets;
std::unordered_map<const LoadOperation*, HeldHandle> releaseHandles;

const Loop::System system(Loop::Phase::Input, nullptr, RemoteAssetUtility::ReleaseAll);

struct LocationHash {
    std::size_t operator()(const ResourceLocation& location) const {
        return std::hash<std::string>()(location.Path) ^ std::hash<const void*>()(location.Bundle.Get());
    }
};

using LocationSet = std::unordered_set<ResourceLocation, LocationHash>;

} // namespace

ResourceLocations RemoteAssetUtility::LocationsOf(std::string_view address, std::string_view extension) {
    ResourceLocations locations = AssetCatalog::Locate(address);
    // Locate ignores endings, so "ui/icon" may bring both a picture and a record. Only files with
    // the wanted ending stay.
    std::erase_if(locations, [&](const ResourceLocation& location) { return !location.Path.ends_with(extension); });
    return locations;
}

Shared<LoadOperation> RemoteAssetUtility::RememberHandle(Shared<LoadOperation> load) {
    // The entry keeps the load alive, so the address used as its key cannot be reused by another
    // load meanwhile.
    releaseHandles[load.Get()].Load = load;
    return load;
}

void RemoteAssetUtility::RememberAsset(const void* asset, Shared<LoadOperation> load) {
    releaseAssets.emplace(asset, std::move(load));
}

void RemoteAssetUtility::ForgetAsset(const void* asset) {
    // Erasing by iterator gives up a single hold. Erasing by key would drop those of all other
    // callers too.
    if (const auto entry = releaseAssets.find(asset); entry != releaseAssets.end()) {
        releaseAssets.erase(entry);
    }
}

void RemoteAssetUtility::ReleaseHandle(const AssetHandleBase& handle) {
    // The entry leaves the map before the release, so a repeated call finds nothing and does
    // nothing. The same goes for a handle without a load.
    if (const auto held = releaseHandles.extract(handle.Operation().Get())) {
        held.mapped().Load->Release();
    }
}

void RemoteAssetUtility::ReleaseHandleWith(Owner owner, const AssetHandleBase& handle) {
    // Without an owner nothing would ever cut the tether, so the handle is released at once.
    if (!owner) {
        ReleaseHandle(handle);
    } else if (const auto held = releaseHandles.find(handle.Operation().Get()); held != releaseHandles.end()) {
        // The entry shares the tether, and a second call replaces it there. A handle that was
        // already released has no entry and is not tied.
        held->second.Tether = std::make_shared<HandleTether>(handle);
        owner.Get()->Tie(held->second.Tether);
    }
}

void RemoteAssetUtility::ReleaseAll() {
    releaseAssets.clear();
    // The map is emptied first, so a release that leads back here does not disturb the loop.
    for (const auto& [key, held] : std::exchange(releaseHandles, {})) {
        held.Load->Release();
    }
}

ResourceLocations RemoteAssetUtility::GetResourceLocations(std::string_view key) {
    return AssetCatalog::Locate(key);
}

ResourceLocations RemoteAssetUtility::GetResourceLocations(const std::vector<std::string>& keys, MergeMode merge) {
    ResourceLocations merged;
    LocationSet known;
    for (const std::string& key : keys) {
        const ResourceLocations found = GetResourceLocations(key);
        // The first key fills the list and later keys only remove from it: {a, b} and then {b, c}
        // leave {b}. Comparing addresses instead of texts singles out the first element even if
        // its text is repeated.
        if (merge == MergeMode::Intersection && &key != &keys.front()) {
            const LocationSet common(found.begin(), found.end());
            std::erase_if(merged, [&](const ResourceLocation& location) { return !common.contains(location); });
            continue;
        }
        // Adds each location once, so {a, b} and {b, c} give a, b, c as a union.
        std::ranges::copy_if(found, std::back_inserter(merged),
                             [&](const ResourceLocation& location) { return known.insert(location).second; });
        // Without merging, the first key that finds anything decides, and keys that find nothing
        // are passed over.
        if (merge == MergeMode::None && !merged.empty()) {
            break;
        }
    }
    return merged;
}

std::int64_t RemoteAssetUtility::CalculateDownloadSize(const std::vector<std::string>& keys) {
    std::int64_t size = 0;
    // Several assets may share a bundle, so the sum runs over distinct bundles rather than
    // locations.
    for (const Shared<AssetBundle>& bundle : AssetCatalog::BundlesOf(GetResourceLocations(keys, MergeMode::Union))) {
        size += bundle->ComputeSize();
    }
    return size;
}

Task<std::int64_t> RemoteAssetUtility::DownloadSize(std::vector<std::string> keys, int frameLimitMilliseconds) {
    const ResourceLocations locations = GetResourceLocations(keys, MergeMode::None);
    if (locations.empty()) {
        // Thrown inside the coroutine, so it reaches whoever awaits the task.
        throw ContentError("no asset has the key \"" + Join(keys, "\" or \"") + "\"");
    }

    // The loop's clocks stand still within a frame, so they cannot tell how much of it is spent.
    using Clock = std::chrono::steady_clock;
    auto sliceStart = Clock::now();
    std::int64_t size = 0;
    for (const Shared<AssetBundle>& bundle : AssetCatalog::BundlesOf(locations)) {
        size += bundle->ComputeSize();
        // The time is checked after each bundle, so every slice makes progress. With a limit of 8,
        // a slice that has taken more than 8 ms waits for the next frame and starts counting anew.
        const bool isOverLimit = Clock::now() - sliceStart > std::chrono::milliseconds(frameLimitMilliseconds);
        if (frameLimitMilliseconds >= 1 && isOverLimit) {
            co_await NextFrame();
            sliceStart = Clock::now();
        }
    }
    co_return size;
}

Task<std::int64_t> RemoteAssetUtility::CalculateDownloadSizeAsync(std::vector<std::string> keys,
                                                                  int frameLimitMilliseconds) {
    try {
        // Awaiting inside the try block is what brings the task's exception to this handler. The
        // caller cannot tell a failure from having nothing to download, since both give 0.
        co_return co_await DownloadSize(std::move(keys), frameLimitMilliseconds);
    } catch (const std::exception&) {
        Log::Error("ダウンロードサイズの取得に失敗した。");
    }
    co_return 0;
}

} // namespace Quor::Kestrel
