/*
 * Checks how the master data archive is fetched, stored, reopened and replaced. A delegate stands
 * in for the server and counts its calls, so a test can tell whether a load used the stored file
 * or downloaded anew. Each load begins by releasing the manager, which leaves the file on the
 * device as the main link between loads. Tests spoil that file or what is served, load again and
 * then look at the download count, the stored bytes and the tables.
 */
#include "base/crypto.h"
#include "base/files.h"
#include "base/text.h"
#include "masterdata/master_data_manager.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "network/api.h"
#include "protocol/schema/items.h"
#include "protocol/schema/languages.h"
#include "protocol/schema/local_texts.h"
#include "tests/support/engine_test.h"
#include "tests/support/wrong_bytes.h"

#include <gmock/gmock.h>

#include <thread>

namespace Quor::Kestrel {
namespace {

using MasterData::Items;
using Reply = Network::ApiResponse<std::string>;
using testing::Contains;
using testing::HasSubstr;

// An item that the packed archive contains; looking it up shows that the loaded tables can be
// used.
constexpr int Gold = 100003;

// The body is taken by value because a coroutine may still be running after the caller's own copy
// has changed. No body stands for a failed download.
Task<Reply> Deliver(std::optional<Bytes> body) {
    Reply reply;
    if (body) {
        reply.Data = Share(std::string(AsText(*body)));
    } else {
        reply.Error = MakeShared<Network::ErrorObject>();
    }
    co_return reply;
}

/// A manager with an empty device and a server that sends `_served`, or fails when that is unset.
class MasterDataManagerTest : public EngineTest {
protected:
    // The data folder is set and any manager left over is released before Instance() is first used
    // here. The delegate reads _served at each call, so a test may change the answer between
    // loads. It goes on counting after a Release.
    MasterDataManagerTest() {
        SetDataFolder(_folder.Path());
        MasterDataManager::Release();
        MasterDataManager::Instance()->DownloadDelegate = [this](std::string) {
            ++_downloads;
            return Deliver(_served);
        };
    }

    // There is no limit on the frames. Yielding between them lets other threads get on with their
    // work, and Result() passes on the exception of a failed load, which the tests with
    // EXPECT_THROW rely on.
    static void Finish(const Task<>& task) {
        while (!task.IsDone()) {
            Loop::RunFrames();
            std::this_thread::yield();
        }
        task.Result();
    }

    // Releasing first makes this like a new start of the game, in which tables have to come from
    // the file or the server.
    static void Load(const std::string& key) {
        MasterDataManager::Release();
        Finish(MasterDataManager::Instance()->LoadAsync(key));
    }

    static Bytes Stored() { return Files::ReadBytes(MasterDataManager::FilePath()); }

    const TemporaryFolder _folder;
    // Must be declared before _served, which is sealed from it; members are initialised in the
    // order of their declaration.
    const Bytes _zip = Files::ReadBytes(Content::Root() + "/server/master.zip");
    std::optional<Bytes> _served = Crypto::Seal(_zip, "first");
    int _downloads = 0;
};

TEST_F(MasterDataManagerTest, LocalTablesComeWithoutTheServer) {
    Finish(MasterDataManager::Instance()->LoadLocalAsync());

    EXPECT_EQ(MasterUtility::GetLocalConstString("language_english"), "en");
    EXPECT_TRUE(MasterDataManager::Get<MasterData::LocalTexts>());
    // Tables from the server are not there yet. Asking for one logs an error and gives nothing,
    // while a query for a constant throws.
    EXPECT_FALSE(MasterDataManager::Get<Items>());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("MasterData.Items は読み込まれていません。")));
    EXPECT_THROW(MasterUtility::GetConstInt("ap_limit"), std::logic_error);

    // The local tables outlive a release of the manager.
    MasterDataManager::Release();
    EXPECT_EQ(MasterUtility::GetLocalConstString("language_english"), "en");
}

TEST_F(MasterDataManagerTest, DownloadsOnlyWhenTheKeyChanges) {
    Load("first");
    // Held across two later loads: an item must stay readable after the tables it came from have
    // been replaced.
    const MasterData::Item held = MasterUtility::GetItem(Gold);
    Load("first");
    EXPECT_EQ(_downloads, 1);
    // The hash is that of the plain zip and not of the sealed bytes, so it does not depend on the
    // key.
    EXPECT_EQ(Network::Api::MasterDataVersionHash, Crypto::Sha256Hex(_zip));

    // The content is the same and only the key differs, which is enough to make the stored file
    // unusable and call for a download.
    _served = Crypto::Seal(_zip, "second");
    Load("second");
    EXPECT_EQ(_downloads, 2);
    EXPECT_EQ(Stored(), _served);
    EXPECT_EQ(held.Name(), MasterUtility::GetItem(Gold).Name());
}

TEST_F(MasterDataManagerTest, AnArchiveThatTheServerRefusesIsReplacedThoughItOpens) {
    Load("first");
    // The report makes the next load download although the stored file opens. The load after that
    // uses the file again, hence two downloads and not three.
    MasterDataManager::ReportOutdated();
    Load("first");
    Load("first");
    EXPECT_EQ(_downloads, 2);
}

TEST_F(MasterDataManagerTest, ReplacesAnyUnreadableStoredArchive) {
    const Bytes truncated(_served->begin(), _served->begin() + 100);
    // Half a zip that is properly sealed: it can be deciphered, and the damage shows only when the
    // archive is read.
    const Bytes half = Crypto::Seal(ByteView(_zip).first(_zip.size() / 2), "first");
    Bytes renamed = _zip;
    // The last mention of the name lies in the directory at the end of the zip. One changed letter
    // leaves the data whole but makes the table impossible to find under its name.
    renamed.at(AsText(_zip).rfind("game_constants")) = 'f';
    const Bytes oneNameWrong = Crypto::Seal(renamed, "first");
    for (const Bytes& stored : {Bytes(), ToBytes("short"), truncated, half, oneNameWrong}) {
        Files::Write(MasterDataManager::FilePath(), stored);
        Load("first");
        EXPECT_EQ(Stored(), _served);
        EXPECT_TRUE(MasterUtility::GetItem(Gold).IsValid());
    }
    EXPECT_THAT(TakeErrors(), Contains("ストレージのマスターデータが破損している可能性がある。"));
}

/// The server refuses another hash, and has the client fetch the tables anew.
TEST_F(MasterDataManagerTest, AWrongByteLeadsToADownloadOrAnotherHash) {
    Load("first");
    const std::string hash = Network::Api::MasterDataVersionHash;
    int unnoticed = 0;
    for (const std::size_t place : WrongBytes::PlacesIn(*_served)) {
        // Each round spoils a new copy of the good archive, so exactly one place is wrong at a
        // time.
        Files::Write(MasterDataManager::FilePath(), WrongBytes::Spoil(*_served, place));
        const int former = _downloads;
        Load("first");
        // Bytes 16 to 31 hold the vector; place 20, for example, gives 20 / 16 = 1.
        const bool isInVector = place / Crypto::AesBlockSize == 1; // There it changes the filler alone.
        // Adds one if a wrong byte caused no download and left the hash as it was, so that nobody
        // would have noticed it.
        unnoticed += !isInVector && _downloads == former && Network::Api::MasterDataVersionHash == hash;
        EXPECT_TRUE(MasterUtility::GetItem(Gold).IsValid()) << place;
    }
    EXPECT_EQ(unnoticed, 0);
    TakeErrors();
}

TEST_F(MasterDataManagerTest, AServerMayLeaveOutATable) {
    // Both words have nine letters, so every offset and length in the zip stays right. The archive
    // is used and kept although the table is absent, as the single download shows.
    _served = Crypto::Seal(ToBytes(Replace(AsText(_zip), "languages", "unrelated")), "first");
    Load("first");
    Load("first");
    EXPECT_EQ(_downloads, 1);
    EXPECT_FALSE(MasterDataManager::Tables().Has<MasterData::Languages>());
}

TEST_F(MasterDataManagerTest, TheFillerOfAnotherServersArchiveMayBeAnything) {
    // The sealed layout is put together by hand: 16 bytes for deriving the key, 16 bytes of
    // vector, then the cipher text. The latter begins with one block of filler, here all sevens,
    // before the zip itself.
    const Bytes header(32);
    Bytes plain(16, 7);
    plain.insert(plain.end(), _zip.begin(), _zip.end());
    _served = header;
    const Bytes key = Crypto::DeriveKey("first", ByteView(header).first(16), 1000, 16);
    const Bytes cipher = Crypto::AesEncrypt(plain, key, ByteView(header).subspan(16));
    _served->insert(_served->end(), cipher.begin(), cipher.end());
    Load("first");
    Load("first");
    EXPECT_EQ(_downloads, 1);
}

TEST_F(MasterDataManagerTest, AFailedDownloadKeepsTheStoredArchive) {
    Load("first");
    const Bytes stored = Stored();

    // The stored file is sealed with another key, so each load below needs the server. In turn
    // there is no body, a page that is not an archive, half a zip in a proper seal, and no
    // delegate at all.
    _served.reset();
    EXPECT_THROW(Load("second"), DownloadException);
    _served = ToBytes("<html>502 Bad Gateway</html>");
    EXPECT_THROW(Load("second"), CryptoError);
    _served = Crypto::Seal(ByteView(_zip).first(_zip.size() / 2), "second");
    EXPECT_THROW(Load("second"), MasterData::DamagedDataError);
    MasterDataManager::Instance()->DownloadDelegate = nullptr;
    EXPECT_THROW(Load("second"), NullError);

    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("マスターデータの読込に失敗した。\n")).Times(3));
    // A failed load leaves no server tables in memory, but the file on the device is untouched.
    EXPECT_FALSE(MasterDataManager::Tables().Has<Items>());
    EXPECT_EQ(Stored(), stored);
    // Nothing half written may remain beside the archive.
    EXPECT_EQ(Files::List(Files::FolderOf(MasterDataManager::FilePath())).size(), 1);
}

} // namespace
} // namespace Quor::Kestrel
