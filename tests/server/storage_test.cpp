#include "base/files.h"
#include "server/storage/accounts.h"

#include <gtest/gtest.h>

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

TEST_F(Storage, AWrongByteLeadsBackToTheCopy) {
    constexpr std::size_t Step = 211;
    constexpr int Gold = 1234;
    const std::int64_t id = SignUp(Gold);
    const Bytes sound = Files::ReadBytes(Database());
    for (std::size_t place = 0; place < sound.size(); place += Step) {
        Bytes spoiled = sound;
        spoiled[place] ^= 1;
        Files::Write(Database(), spoiled);
        EXPECT_EQ(GoldOf(id), Gold) << place;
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

TEST_F(Storage, ADatabaseOfAnEarlierVersionOpens) {
    const std::int64_t id = SignUp(7);
    {
        LocalServer::Database database(Database());
        database.Run("DROP TABLE digests");
    }
    EXPECT_EQ(GoldOf(id), 7);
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
