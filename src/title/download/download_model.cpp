/*
 * Works out which bundles still have bytes to fetch and downloads them through several slots at
 * once. SetupDownload must run first, as it fills the list that the other methods work on.
 * DownloadAssets queues what has not succeeded yet, starts the slots and publishes progress until
 * they are finished. The slots share the queue _waiting and report only through each entry's
 * State, from which the counts, the progress and the result are derived.
 */
#include "title/download/download_model.h"

#include "base/scope_guard.h"
#include "framework/assets/asset_bundle.h"
#include "framework/assets/remote_asset_utility.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int ParallelDownloadCount = 8;

} // namespace

REGISTER_COMPONENT(DownloadModel);

void DownloadModel::SetupDownload() {
    using Kestrel::RemoteAssetUtility;
    const auto locations =
        RemoteAssetUtility::GetResourceLocations(RemoteAssetUtility::RemoteAssetKeys, Kestrel::MergeMode::Union);
    // The queue and the running slots point into this vector, so it must not be refilled during a
    // download.
    _infos.clear();
    _totalSize = 0;
    for (const auto& bundle : Kestrel::AssetCatalog::BundlesOf(locations)) {
        // A size of 0 means there is nothing to fetch, and the bundle is not counted.
        if (const std::int64_t size = bundle->ComputeSize(); size > 0) {
            _infos.push_back({bundle, size});
            _totalSize += size;
        }
    }
}

Task<bool> DownloadModel::DownloadAssets() {
    // A second call throws while the first still runs. The guard below is made only after this
    // check, so the refused call does not clear the flag of the running one.
    if (std::exchange(_isDownloading, true)) {
        throw std::logic_error("既にダウンロード中です。DownloadAssetが複数回呼ばれています。");
    }
    const ScopeGuard finish([this] { _isDownloading = false; });
    _waiting.clear();
    for (DownloadInfo& info : _infos) {
        // After a failure, calling again retries only what is missing. Failed entries must be
        // reset, or RunSlot would see them and stop at once.
        if (info.State != DownloadState::Success) {
            info.State = DownloadState::None;
            _waiting.push_back(&info);
        }
    }

    std::vector<Task<>> slots(ParallelDownloadCount);
    std::ranges::generate(slots, [this] { return RunSlot(); });
    const Task<> all = WhenAll(std::move(slots));
    // Progress is set before the test, so the final numbers are published as well.
    co_await WaitUntil([&] {
        ReportProgress();
        return all.IsDone();
    });
    // With an empty list this compares 0 with 0 and gives true.
    co_return CountOf(DownloadState::Success) == DownloadAssetsTotalCount();
}

Task<> DownloadModel::RunSlot() {
    while (!_waiting.empty() && CountOf(DownloadState::Failed) == 0) {
        // Nothing is awaited between the test above and the removal, so no other slot's turn comes
        // in between.
        DownloadInfo& info = *_waiting.back();
        _waiting.pop_back();
        info.State = DownloadState::Donwloading;
        info.State = co_await info.Bundle->Download() ? DownloadState::Success : DownloadState::Failed;
    }
}

void DownloadModel::ReportProgress() {
    double bytes = 0;
    for (const DownloadInfo& info : _infos) {
        // A finished bundle counts as 1, a waiting or failed one as 0. With sizes of 100 and 300,
        // the first finished and the second half done, that is 250 of 400, or 0.625.
        const float share =
            info.State == DownloadState::Donwloading ? info.Bundle->Progress() : info.State == DownloadState::Success;
        bytes += share * static_cast<double>(info.Size);
    }
    FinishDownloadAssetCount.Set(CountOf(DownloadState::Success));
    FinishDownloadAssetSize.Set(bytes);
    // Without the test, an empty list would divide 0 by 0; it counts as complete.
    Progress.Set(_totalSize == 0 ? 1 : static_cast<float>(bytes / static_cast<double>(_totalSize)));
}

int DownloadModel::CountOf(DownloadState state) const {
    return static_cast<int>(std::ranges::count(_infos, state, &DownloadInfo::State));
}

} // namespace Quor
