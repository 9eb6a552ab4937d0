/*
 * Carries one load from located files to a result. Run awaits the mounts of all missing bundles
 * together, while FinishBlocking mounts them one by one on the calling thread, and both end in
 * Finish. The status leaves None only once, so whichever path arrives second changes nothing.
 */
#include "framework/assets/asset_handle.h"

#include "base/log.h"
#include "engine/async/wait.h"
#include "framework/assets/asset_bundle.h"

namespace Quor::Kestrel {
namespace {

std::vector<Shared<AssetBundle>> UnmountedBundlesOf(const ResourceLocations& locations) {
    std::vector<Shared<AssetBundle>> bundles = AssetCatalog::BundlesOf(locations);
    std::erase_if(bundles, [](const Shared<AssetBundle>& bundle) { return bundle->IsMounted(); });
    return bundles;
}

} // namespace

Shared<LoadOperation> LoadOperation::Start(std::string address, ResourceLocations locations, Reader reader) {
    const auto load = MakeShared<LoadOperation>();
    load->_address = std::move(address);
    load->_locations = std::move(locations);
    load->_reader = std::move(reader);
    // The coroutine holds its own reference, so the load outlives its handles while mounts are
    // running.
    load->_completion = Run(load);
    return load;
}

Task<> LoadOperation::Run(Shared<LoadOperation> load) {
    std::vector<Task<>> mounts;
    for (const Shared<AssetBundle>& bundle : UnmountedBundlesOf(load->_locations)) {
        mounts.emplace_back(bundle->Mount());
    }
    co_await WhenAll(std::move(mounts));
    load->Finish();
}

void LoadOperation::FinishBlocking() {
    if (_status != LoadStatus::None) {
        return;
    }
    for (const Shared<AssetBundle>& bundle : UnmountedBundlesOf(_locations)) {
        bundle->MountBlocking();
    }
    Finish();
}

void LoadOperation::Finish() {
    if (_status != LoadStatus::None) {
        return;
    }
    try {
        // Taking the reader out frees whatever it captured as soon as this attempt ends.
        const Reader reader = std::exchange(_reader, nullptr);
        // The results of the mounts are not looked at. A bundle still unmounted here means that
        // its mount failed, and the reader is not called.
        _result = UnmountedBundlesOf(_locations).empty() ? reader(_locations) : nullptr;
    } catch (const std::exception&) {
        Log::CurrentException(_address);
    }
    _status = _result ? LoadStatus::Succeeded : LoadStatus::Failed;
    if (!_result) {
        Log::Error("アセットの読み込みに失敗 アドレス：" + _address);
    }
}

void LoadOperation::Release() {
    _isReleased = true;
    _result = nullptr;
    _reader = nullptr;
    // Ending a pending load as failed makes a later Finish return without reading anything.
    if (_status == LoadStatus::None) {
        _status = LoadStatus::Failed;
    }
}

} // namespace Quor::Kestrel
