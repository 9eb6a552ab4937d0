#pragma once

#include "engine/assets/content.h"
#include "framework/assets/remote_asset_utility.h"

namespace Quor {

/// A loaded asset with the way to give it back. Only `Dispose` does so, and only once.
template <class T>
class DisposableAsset {
public:
    using OnDispose = std::function<void(AssetPointer<T>)>;

    explicit DisposableAsset(AssetPointer<T> asset, OnDispose onDispose = {})
        : _asset(std::move(asset)), _onDispose(std::move(onDispose)) {}

    /// Empty when the load failed, and after `Dispose`.
    const AssetPointer<T>& Asset() const { return _asset; }

    void Dispose() {
        if (const OnDispose onDispose = std::exchange(_onDispose, nullptr)) {
            onDispose(_asset);
        }
        _asset = nullptr;
    }

private:
    AssetPointer<T> _asset;
    OnDispose _onDispose;
};

template <class T>
using IDisposableAsset = Shared<DisposableAsset<T>>;

/// Loads by address, through the catalogue.
template <class T>
struct RemoteAsset {
    static Task<IDisposableAsset<T>> Load(std::string key) { return LoadOrDefault(std::move(key), nullptr); }

    static Task<IDisposableAsset<T>> LoadOrDefault(std::string key, AssetPointer<T> defaultValue,
                                                   typename DisposableAsset<T>::OnDispose onDisposeDefaultValue = {}) {
        using Kestrel::RemoteAssetUtility;
        if (const AssetPointer<T> asset = co_await RemoteAssetUtility::GetAsset<T>(std::move(key))) {
            co_return MakeShared<DisposableAsset<T>>(asset, RemoteAssetUtility::ReleaseAsset<AssetPointer<T>>);
        }
        co_return MakeShared<DisposableAsset<T>>(std::move(defaultValue), std::move(onDisposeDefaultValue));
    }
};

/// Loads what ships with the game, by content path without the file's ending.
template <class T>
struct ResourcesAsset {
    static Task<IDisposableAsset<T>> Load(std::string path) {
        using Kind = Kestrel::AssetKind<T>;
        const std::string file = path + std::string(Kind::Extension);
        co_return MakeShared<DisposableAsset<T>>(Content::IsShipped(file) ? Kind::Read(file) : nullptr);
    }
};

} // namespace Quor
