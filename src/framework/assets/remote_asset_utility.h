#pragma once

#include "framework/assets/asset_handle.h"
#include "framework/assets/asset_kinds.h"

namespace Quor::Kestrel {

template <class T>
using AssetHandle = LoadHandle<AssetPointer<T>>;

template <class T>
using AssetListHandle = LoadHandle<std::vector<AssetPointer<T>>>;

enum class MergeMode { None, Union, Intersection };

/// The way to assets by address: keeps the catalogue up to date, and remembers what it handed out until it is released.
/// `T` is `Node` (a template), `Sprite`, `AudioClip`, `TextAsset` or a `RECORD`. Main thread only.
class RemoteAssetUtility {
public:
    /// The asset host, from the server's information.
    static inline std::string RuntimeUrl;
    /// The labels that the download scene fetches.
    static inline std::vector<std::string> RemoteAssetKeys = {"default"};
    static constexpr bool IsUseAssetBundle = true;

    // Loading

    /// Empty, with a logged error, when there is no such asset.
    template <class T>
    static Task<AssetPointer<T>> GetAsset(std::string address);

    template <class T>
    static AssetHandle<T> GetAssetHandle(std::string address);

    /// Every asset of that type under a label. A label without any is no failure.
    template <class T>
    static AssetListHandle<T> GetAssetHandle(std::string address, std::function<void(AssetPointer<T>)> callback);

    /// Whether `GetAsset` would find something. For optional assets, since a failed load logs an error.
    template <class T>
    static bool Exists(std::string_view address) {
        return !LocationsOf(address, AssetKind<T>::Extension).empty();
    }

    /// Releasing only gives up this class's hold: whoever still holds the asset may go on using it.
    template <class Pointer>
    static void ReleaseAsset(const Pointer& asset) {
        ForgetAsset(asset.Get());
    }
    static void ReleaseHandle(const AssetHandleBase& handle);
    static void ReleaseHandleWith(Owner owner, const AssetHandleBase& handle);
    static void ReleaseAll();

    // The catalogue

    /// Downloads the catalogue unless it is on the device, and reads its hash into the API client.
    static Task<> Reinitialize();
    static bool ExistsCatalogFIle();
    static void DeleteCatalogFile();
    static bool LoadCatalogHash();

    /// Stores the hash and the catalogue only when both arrived.
    static Task<bool> DownloadCatalog();

    /// Replaces the loaded catalogues by the one on the device.
    static Task<> LoadCatalogAsync();
    static void LoadContentCatalog(const std::string& json);
    static Task<> RemoteAssetCacheClear();

    static std::string GetLocalCatalogPath();
    static std::string GetCatalogFileName();
    static std::string GetRemotCatalogPath();

    // Locations and sizes

    static ResourceLocations GetResourceLocations(std::string_view key);
    static ResourceLocations GetResourceLocations(const std::vector<std::string>& keys, MergeMode merge);

    /// The bytes of all bundles under these keys that are not on the device.
    static std::int64_t CalculateDownloadSize(const std::vector<std::string>& keys);

    /// Counts only the first key that names anything, and throws when none does. A limit below 1 means no limit.
    static Task<std::int64_t> DownloadSize(std::vector<std::string> keys, int frameLimitMilliseconds);

    /// `DownloadSize`, but a failure is logged and gives 0.
    static Task<std::int64_t> CalculateDownloadSizeAsync(std::vector<std::string> keys, int frameLimitMilliseconds);

private:
    static ResourceLocations LocationsOf(std::string_view address, std::string_view extension);
    static Shared<LoadOperation> RememberHandle(Shared<LoadOperation> load);
    static void RememberAsset(const void* asset, Shared<LoadOperation> load);
    static void ForgetAsset(const void* asset);

    template <class T>
    static Shared<LoadOperation> LoadOne(const std::string& address);
};

template <class T>
Shared<LoadOperation> RemoteAssetUtility::LoadOne(const std::string& address) {
    const auto read = [](const ResourceLocations& found) {
        const AssetPointer<T> asset = found.empty() ? nullptr : AssetKind<T>::Read(found.front().Path);
        return asset ? std::make_shared<AssetPointer<T>>(asset) : nullptr;
    };
    ResourceLocations locations = LocationsOf(address, AssetKind<T>::Extension);
    if (locations.size() > 1) {
        locations.resize(1); // What came with the game waits for no bundle that has something of the same name.
    }
    return LoadOperation::Start(address, std::move(locations), read);
}

template <class T>
Task<AssetPointer<T>> RemoteAssetUtility::GetAsset(std::string address) {
    const AssetHandle<T> handle(LoadOne<T>(address));
    const AssetPointer<T> asset = co_await handle;
    if (asset) {
        RememberAsset(asset.Get(), handle.Operation());
    }
    co_return asset;
}

template <class T>
AssetHandle<T> RemoteAssetUtility::GetAssetHandle(std::string address) {
    return AssetHandle<T>(RememberHandle(LoadOne<T>(address)));
}

template <class T>
AssetListHandle<T> RemoteAssetUtility::GetAssetHandle(std::string address,
                                                      std::function<void(AssetPointer<T>)> callback) {
    const auto read = [callback = std::move(callback)](const ResourceLocations& found) {
        const auto assets = std::make_shared<std::vector<AssetPointer<T>>>();
        for (const ResourceLocation& location : found) {
            if (const AssetPointer<T> asset = AssetKind<T>::Read(location.Path)) {
                assets->push_back(asset);
                callback(asset);
            }
        }
        return assets;
    };
    const ResourceLocations locations = LocationsOf(address, AssetKind<T>::Extension);
    return AssetListHandle<T>(RememberHandle(LoadOperation::Start(address, locations, read)));
}

} // namespace Quor::Kestrel
