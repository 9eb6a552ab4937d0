#include "masterdata/master_data_manager.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/async/background.h"
#include "framework/framework_settings.h"
#include "framework/save/save_utility.h"
#include "masterdata/master_version.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/table_archive.h"
#include "protocol/schema/table_layout.h"

namespace Quor::Kestrel {
namespace {

using namespace MasterData;

/// An archive after decryption.
struct OpenedArchive {
    Bytes Zip;
    std::string Hash;
};

/// How every zip file begins. One wrong key in 256 decrypts to something, but not to this.
constexpr std::string_view ZipMark = "PK";

Shared<OpenedArchive> Decrypt(ByteView archive, std::string_view cryptoKey) {
    const auto opened = MakeShared<OpenedArchive>();
    opened->Zip = Crypto::Unseal(archive, cryptoKey, Crypto::Filler::Anything);
    if (!AsText(opened->Zip).starts_with(ZipMark)) {
        throw CryptoError("the master data archive does not open with this key");
    }
    opened->Hash = Crypto::Sha256Hex(opened->Zip);
    return opened;
}

/// They come with the game, so whatever screen is open never has to do without them.
TableSet& LocalTables() {
    static TableSet tables;
    return tables;
}

TableSet ReadLocalTables(const std::string& folder, const std::vector<std::string>& fileNames) {
    TableSet tables;
    for (const std::string& fileName : fileNames) {
        if (const TableLayout* layout = MasterDataConstants::FindByFileName(fileName)) {
            tables.Add(*layout, SaveUtility::LoadBinaryWithPath(folder + "/" + fileName));
        }
    }
    return tables;
}

} // namespace

DownloadException::DownloadException(Network::ApiResult response)
    : std::runtime_error(Format("The master data download ended with result {0}.", response.ResultCode)),
      Response(std::move(response)) {}

std::string MasterDataManager::FilePath() {
    return SaveUtility::GetEncryptSavePath(FileNameKey);
}

std::string MasterDataManager::StreamingMasterDataDirectory() {
    return Content::Root() + "/MasterData";
}

TableSet& MasterDataManager::Tables() {
    static TableSet tables;
    return tables;
}

Task<> MasterDataManager::LoadLocalAsync() {
    const std::string folder = StreamingMasterDataDirectory();
    const std::vector<std::string> fileNames = FrameworkSettings::Object().LocalMasters.View();
    if (!fileNames.empty()) {
        LocalTables() = co_await RunInBackground([folder, fileNames] { return ReadLocalTables(folder, fileNames); });
        Tables().Merge(LocalTables());
    }
}

Task<> MasterDataManager::LoadAsync(std::string cryptoKey) {
    if (!_isOutdated && Files::Exists(FilePath()) && co_await TryLoadStored(cryptoKey)) {
        co_return;
    }
    if (!DownloadDelegate) {
        Log::Error("MasterDataManager.DownloadDelegateが登録されていない。");
        ThrowNullError(typeid(GetMasterDataDelegate).name());
    }

    Log::Info("最新のマスターデータを取得する。");
    try {
        co_await Download(cryptoKey);
    } catch (const std::exception& error) {
        Log::Error(
            Format("マスターデータの読込に失敗した。\n{0}: {1}", ReadableTypeName(typeid(error).name()), error.what()));
        throw;
    }
    Log::Info("マスターデータの読込完了");
}

void MasterDataManager::Release() {
    Tables() = LocalTables();
    MasterUtility::ClearCache();
}

void MasterDataManager::LogNotLoaded(int tableIndex) {
    Log::Error(
        Format("MasterData.{0} は読み込まれていません。\nLoadLocalAsyncかLoadAsyncを実行しているか確認してください。",
               MasterDataConstants::FileNameDictionary()[tableIndex].RootName));
}

Task<bool> MasterDataManager::TryLoadStored(std::string cryptoKey) {
    Log::Info("ストレージのマスターデータの読込開始。");
    try {
        co_await InternalLoad(cryptoKey, [path = FilePath()] { return Files::ReadBytes(path); }, Origin::Storage);
        Log::Info("マスターデータ読込完了");
        co_return true;
    } catch (const CryptoError&) {
        // No fault: a new key is how the server says that it has new tables.
        Log::Info("ストレージのマスターデータの展開に失敗した。");
    } catch (const std::exception& error) {
        Log::Error("ストレージのマスターデータが破損している可能性がある。");
        Log::Error(error.what());
    }
    co_return false;
}

Task<> MasterDataManager::Download(std::string cryptoKey) {
    // The archive stays in memory until it has proved sound.
    const Network::ApiResponse<std::string> response = co_await DownloadDelegate({});
    if (response.Error) {
        throw DownloadException(response);
    }
    co_await InternalLoad(cryptoKey, [archive = response.Data] { return ToBytes(*archive); }, Origin::Server);
    _isOutdated = false;
    try {
        co_await RunInBackground([archive = response.Data, path = FilePath()] { Files::Write(path, *archive); });
    } catch (const FileError& error) {
        // It only spares the next start a download.
        Log::Error(error.what());
    }
}

Task<> MasterDataManager::InternalLoad(std::string cryptoKey, std::function<Bytes()> readArchive,
                                       MasterData::Origin origin) {
    const Shared<OpenedArchive> archive =
        co_await RunInBackground([readArchive, cryptoKey] { return Decrypt(readArchive(), cryptoKey); });
    Log::Info("MasterData hash: " + archive->Hash);
    ReportMasterVersion(archive->Hash);

    const std::vector<std::string> localMasters = FrameworkSettings::Object().LocalMasters.View();
    Tables().Merge(co_await RunInBackground(
        [archive, localMasters, origin] { return ExtractZip(archive->Zip, localMasters, origin); }));
}

} // namespace Quor::Kestrel
