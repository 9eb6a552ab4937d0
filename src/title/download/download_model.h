#pragma once

#include "engine/engine.h"
#include "framework/core/model_base.h"

namespace Quor {

namespace Kestrel {
class AssetBundle;
}

/// Lists the bundles that the device lacks, and downloads them a few at a time.
class DownloadModel final : public Kestrel::ModelBase {
public:
    void SetupDownload();

    /// True when every bundle is there. After a failure no more are started, but those under way finish.
    Task<bool> DownloadAssets();

    std::int64_t TotalByte() const { return _totalSize; }
    int DownloadAssetsTotalCount() const { return static_cast<int>(_infos.size()); }

    /// From 0 to 1.
    Property<float> Progress;
    Property<int> FinishDownloadAssetCount;
    /// In bytes, with the share of the bundles under way.
    Property<double> FinishDownloadAssetSize;

private:
    enum class DownloadState { None, Donwloading, Success, Failed };

    struct DownloadInfo {
        Shared<Kestrel::AssetBundle> Bundle;
        std::int64_t Size = 0;
        DownloadState State = DownloadState::None;
    };

    /// One download slot: takes bundles from the end of the list until none is left or one has failed.
    Task<> RunSlot();
    void ReportProgress();
    int CountOf(DownloadState state) const;

    std::vector<DownloadInfo> _infos;
    std::vector<DownloadInfo*> _waiting;
    std::int64_t _totalSize = 0;
    bool _isDownloading = false;
};

} // namespace Quor
