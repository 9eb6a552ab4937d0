#pragma once

#include "base/bytes.h"
#include "engine/async/task.h"
#include "framework/core/singleton.h"
#include "protocol/schema/table_archive.h"
#include "protocol/wire/api_response.h"

#include <functional>
#include <optional>

namespace Quor::Kestrel {

/// Fetches the archive, leaves it at `savePath` and answers with its bytes.
using GetMasterDataDelegate = std::function<Task<Network::ApiResponse<std::string>>(std::string savePath)>;

/// The server did not deliver the archive.
class DownloadException : public std::runtime_error {
public:
    explicit DownloadException(Network::ApiResult response);

    Network::ApiResult Response;
};

/// Loads the master tables: a few from the game's own files, the rest from the server's archive, which is kept on the
/// device for as long as it opens. Call `Release`, `LoadLocalAsync` and `LoadAsync` in this order, awaiting each.
class MasterDataManager final : public Singleton<MasterDataManager> {
public:
    static constexpr std::string_view FileNameKey = "MasterData";

    /// Where the archive is kept, as the server sent it.
    static std::string FilePath();
    static std::string StreamingMasterDataDirectory();

    /// What is loaded. Game code asks `MasterUtility`.
    static MasterData::TableSet& Tables();

    Task<> LoadLocalAsync();
    /// Takes all of an archive's tables or none. A failed download leaves the stored archive as it was.
    Task<> LoadAsync(std::string cryptoKey);
    /// The server refuses the tables as old: the next load asks it for an archive, even if the stored one opens.
    static void ReportOutdated() { _isOutdated = true; }
    /// Forgets the server's tables and all answers drawn from any. Rows that are still held stay readable.
    static void Release();

    /// Logs an error and gives nothing when the table is not loaded.
    template <class TRoot>
    static std::optional<TRoot> Get() {
        if (!Tables().Has<TRoot>()) {
            LogNotLoaded(TRoot::Index);
            return std::nullopt;
        }
        return Tables().Get<TRoot>();
    }

    GetMasterDataDelegate DownloadDelegate;

private:
    static void LogNotLoaded(int tableIndex);

    Task<bool> TryLoadStored(std::string cryptoKey);
    Task<> Download(std::string cryptoKey);
    Task<> InternalLoad(std::string cryptoKey, std::function<Bytes()> readArchive, MasterData::Origin origin);

    static inline bool _isOutdated = false;
};

} // namespace Quor::Kestrel
