/*
 * Checks what a take-over, a sign-up, a login and a deletion do to the saves on the device, and
 * how the title screen behaves around them. TitleModelTest calls the model directly and queues the
 * server's answers before each request. TitleScreenTest loads the Title scene against a
 * LocalServer::Host and works it by taps. The news tests add a ScriptedServer as the site the news
 * come from.
 */
#include "app/game_manager.h"
#include "base/files.h"
#include "engine/assets/content.h"
#include "engine/scene/scenes.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/kestrel_framework.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/local_user_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/attribution.h"
#include "protocol/schema/local_game_constants.h"
#include "server/local_server.h"
#include "settings/news_board.h"
#include "tests/network/api_fixture.h"
#include "tests/support/game_test.h"
#include "title/server_of_account.h"
#include "title/title_model.h"

namespace Quor::Testing {
namespace {

class TitleScreenTest : public GameTest {
protected:
    // The profile is set before the scene is loaded, so that the title talks to this fixture's
    // server from its first request on.
    void Show() {
        Kestrel::KestrelFramework::Init();
        Kestrel::KestrelFramework::SetServerProfile(_server.ClientProfile());
        Scenes::LoadNow("Title");
        ASSERT_TRUE(RunUntil([] { return GameManager::IsLoadedScene("CommonDialog"); }));
    }

private:
    LocalServer::Host _server{{.DataFolder = DataFolder() + "/server"}};
};

class TitleModelTest : public ApiFixture {
protected:
    // Model and _folder are built before this body runs, so Model is created before the data
    // folder is set.
    TitleModelTest() {
        SetDataFolder(_folder.Path());
        TestTables::UsePacked();
    }

    // This body runs before the members are destroyed: the stores go and the loop is reset while
    // the folder still exists, and the setting no longer names it when _folder is destroyed.
    ~TitleModelTest() override {
        DataStoreManager::Instance().DeleteAllDataStore();
        Loop::Reset();
        SetDataFolder("");
    }

    Ref<TitleModel> Model = Node::Create()->AddComponent<TitleModel>();

private:
    TemporaryFolder _folder;
};

TEST_F(TitleModelTest, ATakeOverReplacesTheAccountAndItsSavesButKeepsTheDevicesOptions) {
    using CameraPosition = LocalUserData::CameraPositionType;
    Finish(GetDataStore<LocalUserDataStore>()->Save(
        {.UserId = 1, .Uuid = "old", .PlayerBulletAlpha = 0.5F, .CameraPosition = CameraPosition::TypeB}));
    QuorSaveUtility::Save(SaveKeys::TutorialSequence, 5);

    constexpr int Refused = 304;
    // A take-over uses up two answers, and its result is that of the second: 304 comes back
    // although the first is 0.
    Answer(0);
    Answer(Refused);
    EXPECT_EQ(Finish(Model->RequestTakeover({.TakeOverId = "code", .TakeOverPass = "wrong"})), Refused);
    // A refusal must leave the device as it was, so nothing may be deleted before the server has
    // agreed.
    EXPECT_EQ(TitleModel::Account()->UUID(), "old");
    EXPECT_EQ(QuorSaveUtility::TryLoad<int>(SaveKeys::TutorialSequence), 5);

    Answer(0);
    Answer(0, R"({"uuid":"new","user":{"id":7,"view_id":"SEVEN","level":3}})");
    EXPECT_EQ(Finish(Model->RequestTakeover({.TakeOverId = "code", .TakeOverPass = "right"})), 0);
    const Shared<LocalUserData> account = TitleModel::Account();
    EXPECT_EQ(account->UUID(), "new");
    EXPECT_EQ(account->UserID(), 7);
    EXPECT_EQ(account->ViewUserId(), "SEVEN");
    // The answer names neither option, so both have to be carried over from the record of the old
    // account.
    EXPECT_EQ(account->PlayerBulletAlpha(), 0.5F);
    EXPECT_EQ(account->CameraPosition(), CameraPosition::TypeB);
    // One answer fills two stores: the ids go to the local account, the level to UserDataStore.
    EXPECT_EQ(GetDataStore<UserDataStore>()->Level.Value(), 3);
    EXPECT_FALSE(QuorSaveUtility::TryLoad<int>(SaveKeys::TutorialSequence));
}

TEST_F(TitleModelTest, ANewAccountKeepsTheDevicesOptionsButNothingElseOfTheOneThatWasLost) {
    QuorSaveUtility::Save(SaveKeys::LastLoginDateTime, DateTime());
    QuorSaveUtility::Save(SaveKeys::TutorialSequence, 5);
    QuorSaveUtility::Save(SaveKeys::PushNotification, false);
    Answer(0);
    Answer(0, R"({"uuid":"new","user":{"id":7,"view_id":"SEVEN"}})");
    EXPECT_EQ(Finish(Model->RequestSignUp("")), 0);
    EXPECT_FALSE(QuorSaveUtility::TryLoad<int>(SaveKeys::TutorialSequence));
    // An empty result does not equal false, so this also fails if the setting was lost.
    EXPECT_EQ(QuorSaveUtility::TryLoad<bool>(SaveKeys::PushNotification), false);
}

// Follows one battle of the account OWN: the deletion keeps it in the resume data and also notes
// it among the owed ones, the login of OTHER takes it out of the resume data, and the login of OWN
// brings it back.
TEST_F(TitleModelTest, ABattleThatIsNotSettledWaitsUntilItsAccountLogsIn) {
    // Logs in as the given account and tells whether the resume data then holds a battle with an
    // end log.
    const auto isOwedAfterLoginOf = [&](const char* viewId) {
        Answer(0);
        // Doubled braces print as single ones, so "OWN" gives {"user":{"view_id":"OWN"}}.
        Answer(0, fmt::format(R"({{"user":{{"view_id":"{}"}}}})", viewId));
        EXPECT_EQ(Finish(Model->RequestLogin()), 0);
        return LocalBattleSaveData::LoadResumeData()->EndLog != nullptr;
    };
    Finish(GetDataStore<LocalUserDataStore>()->Save({.Uuid = "key", .ViewUserId = "OWN"}));
    LocalBattleSaveData{.TransactionId = "ended", .EndLog = MakeShared<Models::BattleLog>()}.SaveResumeData();
    TitleModel::DeleatLocalData(); // A take-over may be cut off here.
    EXPECT_TRUE(LocalBattleSaveData::LoadResumeData()->EndLog) << "a full disk may refuse any other place";
    EXPECT_EQ(QuorSaveUtility::LoadOrDefault<LocalOwedBattleData>(SaveKeys::OwedBattles).Runs.size(), 1U)
        << "a disk that fills up before the login refuses it then";
    // OTHER has to come first: this shows that a foreign login neither gets the battle nor loses
    // it for its owner.
    EXPECT_FALSE(isOwedAfterLoginOf("OTHER"));
    EXPECT_TRUE(isOwedAfterLoginOf("OWN"));
}

TEST_F(TitleModelTest, AnAccountIsKnownToItsServerByTheNoteOfAnEarlierVersionToo) {
    ServerOfAccount::Enter("https://game.example/api", "secret");
    for (const auto& [note, isHere] : {std::pair("https://game.example", true),
                                       {"game.example", true},
                                       {"https://other.example", false},
                                       {"local", false}}) {
        QuorSaveUtility::Save<std::string>(SaveKeys::ServerOfAccount, note);
        EXPECT_EQ(ServerOfAccount::IsHere(), isHere) << note;
    }
    // The host is the same but the scheme is now http, so the https note must not match.
    ServerOfAccount::Enter("http://game.example/api", "secret");
    QuorSaveUtility::Save<std::string>(SaveKeys::ServerOfAccount, "https://game.example");
    EXPECT_FALSE(ServerOfAccount::IsHere());
    // The server is entered through static calls, so the test goes back to the local one before it
    // ends.
    ServerOfAccount::EnterLocal();
}

TEST_F(TitleModelTest, ATestersAccountsOnOtherServersOutliveTheLocalData) {
    // The deletion finds the tester's servers in this list, so it must be provided before the
    // call. It has one entry, which covers the key of 1 but not that of 2.
    Content::Provide("DebugSelectServerSettings.xml", R"(
        <Canvas component="DebugSelectServerSettingsView">
          <serverSettingsList settingsValue="Local" settingsName="Local"/><Dropdown name="serverSettingsDropdown"/>
        </Canvas>)");
    const std::string listed = LocalUserDataStore::GetLocalUserDataKey(1);
    const std::string unlisted = LocalUserDataStore::GetLocalUserDataKey(2);
    QuorSaveUtility::Save(listed, 1);
    QuorSaveUtility::Save(unlisted, 1);
    TitleModel::DeleatLocalData();
    Content::Withdraw("DebugSelectServerSettings.xml");
    EXPECT_TRUE(QuorSaveUtility::TryLoad<int>(listed));
    EXPECT_FALSE(QuorSaveUtility::TryLoad<int>(unlisted));
}

TEST_F(TitleScreenTest, AFirstStartReportsTheSignUpAndTheLogin) {
    Show();
    Tap("startButton");
    Tap("agreeButton");
    // This has to be a reference: the loop below waits for the list itself to grow to two events.
    const auto& events = Attribution::Received().Events;
    // Stops the test if an event is missing, as the lines below index both.
    ASSERT_TRUE(RunUntil([&] { return events.size() == 2; }));
    EXPECT_EQ(events[0].Token, "f5gzk0");
    EXPECT_EQ(events[1].Token, "k2rw8d");
}

TEST_F(TitleScreenTest, TheTitleWaitsForNoBundle) {
    // The catalog names a bundle that the test never supplies, and it is loaded before the title
    // so that the title could wait for it. The format {:064} pads the hash to 64 digits.
    Kestrel::RemoteAssetUtility::LoadContentCatalog(fmt::format(
        R"({{"bundles": [{{"name": "late", "hash": "{:064}", "assets": [{{"path": "x.wav", "labels": ["LocalSE"]}}]}}]}})",
        0));
    Show();
    Tap("startButton");
    Tap("agreeButton");
}

TEST_F(TitleScreenTest, AServiceThatEndedMeanwhileKeepsItsCache) {
    Show();
    // Changed only after Show, so that the title opens while the service runs and learns of its
    // end, a date long past, at the tap.
    TestTables::Use<MasterData::LocalGameConstants>({{{"TextKey", "refund_period_from"}, {"Value", "2000/01/01"}}});

    Tap("cacheClearButton");
    ASSERT_TRUE(RunUntil([] { return TextOf("errorTitleText") == "Service Ended"; }));
    Tap("neutralButton");
    EXPECT_TRUE(RunUntil([] { return !Inspection::Find("cacheClearButton"); }));
}

TEST_F(TitleScreenTest, NewsThatAreOpenedBeforeTheyAreCountedAreSeen) {
    ScriptedServer site;
    const auto newBoard = [&] {
        // Queued before the board exists, because the site stays silent towards a request that
        // finds no reply.
        site.Queue(ScriptedServer::Reply("<a href=\"news/7.html\">Seven</a>", 200, "text/html"));
        return New<NewsBoard>(site.Address(), "news_dialog_title_text");
    };
    // The order matters. The first round opens the news while they are being counted, and the
    // second gets the same news 7 on a new board without opening it, so it relies on the record
    // that the first one left.
    for (const bool isOpened : {true, false}) {
        const auto board = newBoard();
        // Not awaited here, so that the dialog can open while the count is still under way.
        const Task<> count = board->SetUpWatchedNewsDataAsync();
        if (isOpened) {
            site.Queue(ScriptedServer::Reply("", 200, "text/html"));
            board->ShowNewsDialog();
        }
        RunUntilDone(count);
        EXPECT_FALSE(board->IsNewsBatch().Value());
    }
}

TEST_F(TitleScreenTest, NewsThatCouldNotBeCountedAreCountedWhenTheyAreOpened) {
    ScriptedServer site;
    // This reply is for the first count, which fails and so leaves the news uncounted.
    site.Queue(ScriptedServer::Reply("", 500, "text/html"));
    const auto board = New<NewsBoard>(site.Address(), "news_dialog_title_text");
    RunUntilDone(board->SetUpWatchedNewsDataAsync());
    for (int request = 0; request < 2; ++request) { // The count once more, and the page.
        // Both replies are the same, so it does not matter which of the two requests comes first.
        site.Queue(ScriptedServer::Reply("<a href=\"news/8.html\">Eight</a>", 200, "text/html"));
    }
    board->ShowNewsDialog();
    const auto isSeen = [&] {
        // Loaded afresh at each check, since the board saves its record at a moment the test does
        // not know. The page is read into this copy so that the answer covers news 8.
        auto record = LocalWatchedNewsData::LoadWatchedNewsData();
        record.ReadNewsPage("<a href=\"news/8.html\">Eight</a>");
        return record.IsWatchedAllNews();
    };
    EXPECT_TRUE(RunUntil(isSeen));
}

} // namespace
} // namespace Quor::Testing
