#pragma once

#include "framework/assets/remote_asset_utility.h"

namespace Quor {

/// Waits for an asset, so that a map is built within one call. It is released with its owner. Empty when missing.
template <class T>
AssetPointer<T> LoadMapAsset(Owner owner, std::string_view address) {
    const auto handle = Kestrel::RemoteAssetUtility::GetAssetHandle<T>(std::string(address));
    Kestrel::RemoteAssetUtility::ReleaseHandleWith(owner, handle);
    return handle.WaitForCompletion();
}

} // namespace Quor
