// Loads one input as the catalogue that a server hands out, and asks for what it lists.
// Seed it with build/<preset>/content/server/assets/catalog.json.

#include "engine/loop/loop.h"
#include "framework/assets/remote_asset_utility.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, std::size_t size) {
    using namespace Quor::Kestrel;
    const std::string text(bytes, size);
    if (AssetCatalog::IsCatalog(text)) {
        AssetCatalog::Add(text);
        RemoteAssetUtility::CalculateDownloadSize({"default", "BGM", "sounds/music/boss"});
        AssetCatalog::RemoveAdded();
    }
    return 0;
}
