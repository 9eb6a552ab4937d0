#include "base/crypto.h"
#include "base/files.h"
#include "protocol/wire/formatter.h"
#include "server/profile.h"
#include "server/secrets.h"
#include "server/storage/accounts.h"
#include "tests/support/full_disk.h"
#include "tests/support/wrong_bytes.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <numeric>
#include <set>

namespace Quor::LocalServer {
namespace {

class Storage : public testing::Test {
protected:
    std::string Database() const { return Folder.Path() + "/accounts.sqlite"; }

    /// Gives the account's id.
    std::int64_t SignUp(int gold) {
        Accounts accounts(Folder.Path());
        auto transaction = accounts.Begin();
        Account account = accounts.Create();
        account.User->Gold = gold;
        account.TriggerTutorialIds = std::vector<int>(500, 101);
        accounts.Save(account);
        accounts.Commit(transaction);
        return account.User->Id;
    }

    std::int64_t GoldOf(std::int64_t id) {
        const auto account = Accounts(Folder.Path()).Load(id);
        return account ? account->User->Gold : -1;
    }

    const TemporaryFolder Folder;
};

/// The content after each commit, and the files as a kill leaves them.
class WrongByte : public Storage, public testing::WithParamInterface<const char*> {
protected:
    WrongByte() {
        Accounts accounts(Folder.Path());
        for (const std::string& device : {"first", "second"}) {
            Commit(accounts, [&] {
                Account account = accounts.Create();
                accounts.SaveForGood(account);
                accounts.Link(account.User->Id, 1, device);
                accounts.AddOrder(account.User->Id, device, 120, Now);
                accounts.AddVotes(account.User->Id, 1, 5, Now);
                accounts.SaveClock({Now, Now});
            });
        }
        for (int gold = 1; gold <= 3; ++gold) {
            Commit(accounts, [&] {
                Account account = accounts.Load(1).value();
                account.User->Gold = gold;
                accounts.Save(account);
                accounts.SaveClock({Now + gold, Now + gold});
            });
        }
        for (const std::string& path : Files::List(Folder.Path())) {
            _files[path] = Files::ReadBytes(path);
        }
    }

    void Restore() const {
        Files::Delete(Database() + "-wal");
        Files::Delete(Database() + "-shm");
        for (const auto& [path, content] : _files) {
            std::ofstream(path, std::ios::binary) << AsText(content);
        }
    }

    template <class Connection>
    static std::string ContentOf(Connection& database) {
        std::string content;
        for (const char* rows : {
                 "SELECT group_concat(id || ' ' || take_over_id || state) FROM accounts",
                 "SELECT group_concat(account_id || ' ' || auth_type || ' ' || token_digest) FROM links",
                 "SELECT group_concat(order_id || ' ' || account_id || ' ' || yen || ' ' || granted_at) FROM orders",
                 "SELECT group_concat(account_id || ' ' || present_id || ' ' || count || ' ' || cast_at) FROM votes",
                 "SELECT group_concat(reading || ' ' || time) FROM clock",
             }) {
            content += database->Run(rows).value_or("nothing") + "\n";
        }
        return content;
    }

    std::set<std::string> Committed;

private:
    static constexpr std::int64_t Now = 1'900'000'000;

    void Commit(Accounts& accounts, const std::function<void()>& change) {
        auto transaction = accounts.Begin();
        change();
        accounts.Commit(transaction);
        const auto reader = std::make_unique<LocalServer::Database>(Database());
        Committed.insert(ContentOf(reader));
    }

    std::map<std::string, Bytes> _files;
};

TEST_P(WrongByte, LeadsBackToACommitAtTheMost) {
    const std::string file = Database() + GetParam();
    Restore();
    const Bytes sound = Files::ReadBytes(file);
    ASSERT_FALSE(sound.empty());
    for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
        Restore();
        std::ofstream(file, std::ios::binary) << AsText(WrongBytes::Spoil(sound, place));
        AccountDatabase database(Database());
        const std::string content = ContentOf(database);
        EXPECT_TRUE(Committed.contains(content)) << place << ":\n" << content;
    }
}

INSTANTIATE_TEST_SUITE_P(Storage, WrongByte, testing::Values("", "-wal", "-shm", ".copy"));

/// One wrong byte at a time, which must not change what `read` gives.
void ExpectNoHarm(const std::vector<std::string>& files, const std::function<std::string()>& read) {
    const std::string expected = read();
    for (const std::string& file : files) {
        const Bytes sound = Files::ReadBytes(file);
        for (const std::size_t place : WrongBytes::PlacesIn(sound)) {
            Files::Write(file, WrongBytes::Spoil(sound, place));
            EXPECT_EQ(read(), expected) << file << " at " << place;
        }
    }
}

TEST_F(Storage, AWrongByteInTheKeyUnsetsNoPassword) {
    const std::string key = Folder.Path() + "/accounts.key";
    const std::string token(32, 'a');
    Files::Write(key, token); // As an earlier version did.
    const std::string secret = ToBase64(Crypto::Seal(AsBytes("secret"), token));
    EXPECT_EQ(Accounts(Folder.Path()).Decipher(secret), "secret");
    ExpectNoHarm({key, key + ".copy"}, [&] { return Accounts(Folder.Path()).Decipher(secret); });
}

TEST_F(Storage, TheKeyOfAnEarlierVersionOpensOnAFullDisk) {
    const std::string key = Folder.Path() + "/accounts.key";
    const std::string token(32, 'a');
    Files::Write(key, token);
    const FullDisk disk(0);
    EXPECT_EQ(ReadOrCreateToken(key), token);
}

TEST_F(Storage, AKeyThatIsLostInBothFilesIsReplaced) {
    const std::string key = Folder.Path() + "/accounts.key";
    const std::string lost = ReadOrCreateToken(key);
    for (const std::string& file : {key, key + ".copy"}) {
        Files::Write(file, "garbled");
    }
    const std::string token = ReadOrCreateToken(key);
    EXPECT_EQ(token.size(), lost.size());
    EXPECT_EQ(ReadOrCreateToken(key), token);
}

TEST_F(Storage, AWrongByteInTheProfileChangesNoSecret) {
    const std::string path = Folder.Path() + "/profile.json";
    EXPECT_FALSE(Profile::ReadTwin(path));
    Profile::Generate().WriteTwice(path);
    ExpectNoHarm({path, path + ".copy"}, [&] {
        const Profile profile = Profile::ReadTwin(path).value();
        profile.WriteTwice(path); // As every start does.
        return profile.HashSecret + profile.CryptoCommonKey;
    });
}

TEST_F(Storage, SecretsThatAreChangedByHandStandWhenTheirDigestIsRemoved) {
    const std::string path = Folder.Path() + "/profile.json";
    Profile profile = Profile::Generate();
    profile.WriteTwice(path);
    const std::string before = std::exchange(profile.HashSecret, "another");
    profile.SecretsDigest = "of the former secrets";
    Files::Write(path, Json::Serialize(profile));
    EXPECT_EQ(Profile::ReadTwin(path)->HashSecret, before);

    profile.SecretsDigest.clear();
    Files::Write(path, Json::Serialize(profile));
    for (int start = 0; start < 2; ++start) {
        const Profile read = Profile::ReadTwin(path).value();
        EXPECT_EQ(read.HashSecret, "another");
        read.WriteTwice(path);
    }
}

TEST_F(Storage, WithoutACopyTheDamagedFileIsNamed) {
    SignUp(1);
    Files::Delete(Database() + ".copy");
    Files::Write(Database(), "garbled");
    try {
        Accounts accounts(Folder.Path());
        FAIL();
    } catch (const DamagedDatabaseError& error) {
        EXPECT_NE(std::string(error.what()).find(Database()), std::string::npos) << error.what();
    }
}

TEST_F(Storage, ALinkToAnotherProgramsFileIsRefused) {
    const std::string mine = Folder.Path() + "/mine";
    for (const char* suffix : {"", "-wal"}) {
        LocalServer::Database(mine).Run("CREATE TABLE IF NOT EXISTS notes (text)");
        const Bytes before = Files::ReadBytes(mine);
        std::filesystem::create_symlink(mine, Database() + suffix);
        EXPECT_THROW(Accounts accounts(Folder.Path()), StorageError);
        EXPECT_EQ(Files::ReadBytes(mine), before);
        Files::Delete(Database() + suffix);
    }
    std::filesystem::create_symlink("on a disk that is not there", Database());
    EXPECT_THROW(Accounts accounts(Folder.Path()), StorageError);
}

/// As SQLite leaves it when several databases change at once: it names a file to be deleted after the recovery.
std::string JournalNaming(const std::string& file) {
    constexpr std::string_view Mark = "\xd9\xd5\x05\xf9\x20\xa1\x63\xd7";
    constexpr std::size_t SectorSize = 512;
    constexpr std::uint32_t PageSize = 4096;
    constexpr std::uint32_t LockPage = (1U << 30) / PageSize + 1;
    std::string journal(Mark);
    const auto append = [&](std::uint32_t number) {
        for (const int shift : {24, 16, 8, 0}) {
            journal += static_cast<char>(number >> shift);
        }
    };
    for (const std::uint32_t number : {0U, 0U, 1U, static_cast<std::uint32_t>(SectorSize), PageSize}) {
        append(number);
    }
    journal.resize(SectorSize);
    append(LockPage);
    journal += file;
    append(file.size());
    append(std::accumulate(file.begin(), file.end(), 0U));
    return journal.append(Mark);
}

TEST_F(Storage, AJournalFromSomebodyElseDeletesNoFile) {
    const std::string mine = Folder.Path() + "/mine";
    const std::int64_t id = SignUp(7);
    Files::Write(mine, "mine");
    Files::Write(Database() + "-journal", JournalNaming(mine));
    EXPECT_EQ(GoldOf(id), 7);
    EXPECT_TRUE(Files::Exists(mine));
}

TEST_F(Storage, ADiskWithoutRoomForTheCopyLeavesItForTheNextStart) {
    const std::int64_t id = SignUp(7);
    Files::Write(Database(), "garbled");
    {
        const FullDisk disk(0);
        EXPECT_THROW(Accounts accounts(Folder.Path()), FileError);
    }
    EXPECT_EQ(GoldOf(id), 7);
}

TEST_F(Storage, WhatAnEarlierVersionWroteStands) {
    const std::int64_t id = SignUp(7);
    const auto write = [&](const char* sql) { LocalServer::Database(Database()).Run(sql); };
    write("UPDATE accounts SET state = replace(state, '\"gold\":7', '\"gold\":8')");
    EXPECT_EQ(GoldOf(id), 8);
    write("DROP TABLE digests");
    EXPECT_EQ(GoldOf(id), 8);
}

TEST_F(Storage, AFullDiskIsToldApartFromDamage) {
    LocalServer::Database database(Database());
    database.Run("CREATE TABLE filler (text TEXT)");
    database.Run("PRAGMA max_page_count = 2");
    EXPECT_THROW(database.Run("INSERT INTO filler VALUES (?)", {std::string_view(std::string(100'000, 'x'))}),
                 StorageError);
}

} // namespace
} // namespace Quor::LocalServer
