#include "framework/assets/remote_asset_utility.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/assets/content.h"
#include "engine/async/background.h"
#include "framework/api_link.h"
#include "framework/assets/asset_bundle.h"
#include "platform/http/http.h"

#include <fmt/format.h>

namespace Quor::Kestrel {
namespace {

constexpr const char* Assetbundle = "AssetBundles";
constexpr const char* CatalogName = "catalog";
constexpr const char* HashExtension = ".hash";
constexpr const char* JsonExtension = ".json";
constexpr const char* RemoteAssetFileName = "catalogs";
constexpr const char* PlatfoemName = "Android";

/// The name is made of texts that the server sent, and becomes part of a path and of an address.
bool IsCatalogNameSafe() {
    const std::string name = RemoteAssetUtility::GetCatalogFileName();
    const bool isSafe = Files::IsSafeName(name);
    if (!isSafe) {
        Log::Error("Refused the catalogue name \"" + name + "\"");
    }
    return isSafe;
}

/// Whether the game stored the file, for this revision or another. The player may keep others in the same folder.
bool IsStoredCatalog(const std::string& path) {
    const std::string name = Files::NameOf(Files::WithoutUnfinishedSuffix(path));
    const std::vector<std::string> parts = Split(name, '_');
    // The client's version, the assets' and the hash follow. A date has no points.
    return parts.front() == CatalogName && parts.size() > 3 && Contains(parts[1], ".") && TryParseInt(parts[2]) &&
           (name.ends_with(HashExtension) || name.ends_with(JsonExtension));
}

std::string LocalFile(const char* extension) {
    return RemoteAssetUtility::GetLocalCatalogPath() + RemoteAssetUtility::GetCatalogFileName() + extension;
}

/// The hash goes out in a header of every request, which must not carry whatever else a file host answers.
bool IsAnnounced(std::string_view hash) {
    return !IsBlank(hash) && Trim(hash) == ApiLink::AnnouncedCatalogHash();
}

bool IsHashStored() {
    const std::string path = LocalFile(HashExtension);
    return Files::Exists(path) && IsAnnounced(Files::ReadText(path));
}

Task<std::optional<std::string>> DownloadText(std::string fileName) {
    Log::Info(fileName + " Download start");
    Http::Request request{.Url = RemoteAssetUtility::GetRemotCatalogPath() + PercentEncode(fileName),
                          .TimeoutSeconds = ApiLink::TimeoutSeconds()};
    const Http::Response response = co_await Http::Send(std::move(request));
    if (response.Failed()) {
        Log::Info(response.Status == 0 ? "Download Catalog Connect Erroor" : "Download Catalog Protocol Erroor");
        co_return std::nullopt;
    }
    Log::Info("Download Succese");
    co_return response.Body;
}

void Keep(const std::string& fileName, const std::string& text) {
    Files::Write(RemoteAssetUtility::GetLocalCatalogPath() + fileName, text);
    Log::Info(fileName + " keep");
}

/// The announced hash is the start of the catalogue's own, which tells a wrong byte that still parses. A server that
/// has its hashes from elsewhere costs a small download at every start.
bool IsIntact(const std::string& catalog) {
    return Crypto::Sha256Hex(catalog).starts_with(ApiLink::AnnouncedCatalogHash()) && AssetCatalog::IsCatalog(catalog);
}

} // namespace

std::string RemoteAssetUtility::GetLocalCatalogPath() {
    return fmt::format("{}/{}/", DataFolder(), RemoteAssetFileName);
}

std::string RemoteAssetUtility::GetCatalogFileName() {
    return fmt::format("{}_{}", CatalogName, ApiLink::AssetRevision());
}

std::string RemoteAssetUtility::GetRemotCatalogPath() {
    return fmt::format("{}/{}/{}/", RuntimeUrl, Assetbundle, PlatfoemName);
}

Task<> RemoteAssetUtility::Reinitialize() {
    if (!ExistsCatalogFIle()) {
        co_await DownloadCatalog();
    }
    if (!LoadCatalogHash()) {
        // The title would take the hash of a catalogue that has since been deleted as proof that it is there.
        ApiLink::CatalogHash().clear();
    }
}

bool RemoteAssetUtility::ExistsCatalogFIle() {
    if (!IsCatalogNameSafe()) {
        return false;
    }
    Files::CreateFolder(GetLocalCatalogPath());
    // A damaged catalogue counts as missing. Otherwise it would fail every start from now on.
    const std::string catalog = LocalFile(JsonExtension);
    if (!Files::Exists(catalog) || !IsIntact(Files::ReadText(catalog))) {
        DeleteCatalogFile();
        return false;
    }
    return IsHashStored();
}

void RemoteAssetUtility::DeleteCatalogFile() {
    if (!Files::FolderExists(GetLocalCatalogPath())) {
        Log::Info("削除するファイルはありません");
        return;
    }
    for (const std::string& file : Files::List(GetLocalCatalogPath())) {
        if (IsStoredCatalog(file)) {
            Files::Delete(file);
        }
    }
}

bool RemoteAssetUtility::LoadCatalogHash() {
    const std::string path = LocalFile(HashExtension);
    Log::Info("[Assets] Load local catalog hash\nhashFilePath=" + path);
    if (!IsCatalogNameSafe() || !IsHashStored()) {
        Log::Info("[Assets] Failed load local catalog. \nhashFilePath=" + path);
        return false;
    }
    const std::string previous = std::exchange(ApiLink::CatalogHash(), ApiLink::AnnouncedCatalogHash());
    Log::Info("[Assets] Updated local catalog hash\nfrom=" + previous + "\nto=" + ApiLink::CatalogHash());
    return true;
}

Task<bool> RemoteAssetUtility::DownloadCatalog() {
    if (!IsCatalogNameSafe()) {
        co_return false;
    }
    const std::string name = GetCatalogFileName();
    const std::optional<std::string> hash = co_await DownloadText(name + HashExtension);
    if (!hash || !IsAnnounced(*hash)) {
        co_return false;
    }
    const std::optional<std::string> catalog = co_await DownloadText(name + JsonExtension);
    if (!catalog) {
        co_return false;
    }
    if (!AssetCatalog::IsCatalog(*catalog)) {
        Log::Info("Download Catalog DataProcessing Erroor");
        co_return false;
    }
    // The hash goes last: it is what tells the title that the catalogue is there.
    co_await RunInBackground([name, catalog, hash] {
        Keep(name + JsonExtension, *catalog);
        Keep(name + HashExtension, *hash);
    });
    co_return true;
}

Task<> RemoteAssetUtility::LoadCatalogAsync() {
    AssetCatalog::RemoveAdded();
    if (!IsCatalogNameSafe()) {
        throw ContentError("there is no catalogue to load");
    }
    LoadContentCatalog(Files::ReadText(LocalFile(JsonExtension)));
    co_return;
}

void RemoteAssetUtility::LoadContentCatalog(const std::string& json) {
    AssetCatalog::Add(json);
}

Task<> RemoteAssetUtility::RemoteAssetCacheClear() {
    ReleaseAll();
    AssetCatalog::UnmountBundles();
    const bool isCleared = AssetBundle::ClearCache();
    DeleteCatalogFile();
    co_await Reinitialize();
    Log::Info(fmt::format("キャッシュクリア:{}", isCleared ? "True" : "False"));
}

} // namespace Quor::Kestrel
