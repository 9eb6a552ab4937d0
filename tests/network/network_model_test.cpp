/*
 * Runs API calls against a scripted server and checks how NetworkModelBase treats their results:
 * repeats, error dialogs, cancellation, the server's clock and the addresses it learns. Replies
 * are queued first. A call then starts as a task and goes on while the loop runs, driven by Finish
 * or by Loop::RunSeconds, which lets a test cancel it or remove its screen in between. The master
 * tables decide how an error code is handled, so the fixture writes rows of its own. Session,
 * addresses and data stores are shared by the whole process.
 */
#include "app/dialogs/common_dialog.h"
#include "app/network/network_model_base.h"
#include "base/text.h"
#include "engine/loop/time.h"
#include "network/endpoints/app.h"
#include "network/endpoints/battle.h"
#include "network/endpoints/comic.h"
#include "network/endpoints/user.h"
#include "network/web_address.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/api_error_responses.h"
#include "protocol/schema/local_api_error_responses.h"
#include "protocol/schema/local_game_constants.h"
#include "tests/network/api_fixture.h"
#include "tests/support/master_tables.h"

namespace Quor::Testing {
namespace {

using ReactionType = NetworkModelBase::ReactionType;

// These codes get their meaning from the rows that the fixture writes. Busy is repeated before a
// dialog appears, Notice goes straight to its dialog, and Silent fails without one.
constexpr int Busy = 11;
constexpr int Notice = 12;
constexpr int Silent = 13;

/// Answers error dialogs in the player's place: the positive button so many times, then the other.
class ScriptedModel final : public NetworkModelBase {
public:
    Task<Reaction> ShowApiErrorDialog(ErrorDialogParameter dialog) override {
        // The count rises before it is compared. With PositiveAnswers at 1, the first dialog gets
        // the positive action and the second the negative one, so a retry can't go on for ever.
        co_return {++DialogsShown <= PositiveAnswers ? dialog.PositiveAction : dialog.NegativeAction};
    }

    int PositiveAnswers = 0;
    int DialogsShown = 0;
};

class NetworkModelTest : public ApiFixture {
protected:
    NetworkModelTest() {
        // The packed tables come first, because the rows below replace single tables among them.
        TestTables::UsePacked();
        TestTables::Use<MasterData::ApiErrorResponses>({
            {{"ErrorCode", Busy}, {"ResponseDialogue", 1}, {"Buttons", 2}, {"Button1Process", 2}},
            {{"ErrorCode", Notice}, {"ResponseDialogue", 2}, {"Buttons", 0}, {"Button1Process", 1}},
        });
        // Notice has a row in both tables, with a different ResponseDialogue in each, so a test
        // can tell which one was used. Silent exists only here and shows that local rows count
        // too.
        TestTables::Use<MasterData::LocalApiErrorResponses>({
            {{"ErrorCode", Notice}, {"ResponseDialogue", 1}},
            {{"ErrorCode", Silent}, {"ResponseDialogue", 0}, {"Buttons", 1}, {"Button1Process", 1}},
        });
        // Whether a call is running is asked of the class, not of a model, so that state could
        // carry over from an earlier test.
        NetworkModelBase::FinishCallApi();
    }

    ~NetworkModelTest() override { DataStoreManager::Instance().DeleteAllDataStore(); }

    // Starts the call and returns its task without waiting. The caller has to run the loop,
    // usually through Finish, before there is a result.
    auto Call(bool isUseErrorHandling = true) {
        return Model->CallApi(Server::User::UserSetTriggerTutorialPost, {.TriggerTutorialId = 1}, isUseErrorHandling);
    }

    Ref<ScriptedModel> Model = Node::Create()->AddComponent<ScriptedModel>();
};

// A busy call is sent once and repeated up to three times before the player is asked. Choosing to
// retry begins a new round of four, so seven busy replies and a success use eight requests and one
// dialog.
TEST_F(NetworkModelTest, RepeatsAndReactsAsTheErrorTableSays) {
    const struct {
        const char* Name;
        std::vector<int> Replies;
        int PositiveAnswers;
        bool IsUseErrorHandling;
        int Dialogs;
    } cases[] = {
        {"a repeat succeeds unseen", {Busy, 0}, 0, true, 0},
        {"three repeats, then the dialog", {Busy, Busy, Busy, Busy}, 0, true, 1},
        {"retry starts over with three more", {Busy, Busy, Busy, Busy, Busy, Busy, Busy, 0}, 1, true, 1},
        {"the caller's own handling still repeats", {Busy, Busy, Busy, Busy}, 0, false, 0},
        {"other codes are not repeated", {Notice}, 1, true, 1},
        {"a silent row", {Silent}, 0, true, 0},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Name);
        // The server's log spans all cases, so each one counts from where it began.
        const std::size_t sentBefore = Remote.Requests().size();
        Model->DialogsShown = 0;
        Model->PositiveAnswers = expected.PositiveAnswers;
        // The whole series is queued up front. The later comparison of requests with replies
        // proves that none is left over for the next case.
        for (const int code : expected.Replies) {
            Answer(code);
        }

        const auto call = Call(expected.IsUseErrorHandling);
        // The mark is set as soon as the call starts, before the loop has run.
        EXPECT_TRUE(NetworkModelBase::CallingApi());
        const auto [response, ok] = Finish(call);

        // The caller sees the result of the last attempt only; earlier busy codes don't reach it.
        EXPECT_EQ(response.ResultCode, expected.Replies.back());
        EXPECT_EQ(ok, expected.Replies.back() == 0);
        EXPECT_EQ(Remote.Requests().size() - sentBefore, expected.Replies.size());
        EXPECT_EQ(Model->DialogsShown, expected.Dialogs);
        EXPECT_FALSE(NetworkModelBase::CallingApi());
    }
}

TEST_F(NetworkModelTest, WithoutAnAnswerOnlyTheEndOfABattleIsSentAgain) {
    const auto lose = [&](int replies) {
        for (int i = 0; i < replies; ++i) {
            // An empty reply with status 500 carries no result code, so it stands for a call
            // without an answer.
            Remote.Queue(ScriptedServer::Reply("", 500));
        }
    };
    lose(1);
    EXPECT_FALSE(Finish(Call(false)).Ok);
    EXPECT_EQ(Remote.Requests().size(), 1);

    // Error handling is off here as well, so these repeats don't depend on the dialog.
    const auto endBattle = [&] { return Model->CallApi(Server::Battle::BattleFinishBattlePost, {}, false); };
    lose(3);
    Answer(0, R"({"user": {}})");
    const auto patient = endBattle();
    // Three lost replies and then a success fit into 15 seconds. Together with the single request
    // above that makes five.
    Loop::RunSeconds(15);
    EXPECT_TRUE(patient.Result().Ok);
    EXPECT_EQ(Remote.Requests().size(), 5);

    // Patience is limited: the call is still trying after 25 seconds and has given up by 35.
    // Twenty lost replies are queued so that no success can end it sooner.
    lose(20);
    const auto vain = endBattle();
    Loop::RunSeconds(25);
    EXPECT_FALSE(vain.IsDone());
    Loop::RunSeconds(10);
    EXPECT_FALSE(vain.Result().Ok);
}

TEST_F(NetworkModelTest, NobodyHearsOfAnErrorWhoseScreenIsGoneOrWhoseSessionHasEnded) {
    // A local class can't use the ordinary variables of its function, so the counter is static. It
    // needs the reset because it keeps its value if the test runs again.
    static int dialogs;
    dialogs = 0;
    class Witness final : public NetworkModelBase {
        Task<Reaction> ShowApiErrorDialog(ErrorDialogParameter) override {
            ++dialogs;
            co_return {};
        }
    };
    // The three endings leave the screen alone, destroy it, or change the session. Only the first
    // lets the error be shown, hence one dialog in total.
    const std::function<void(Node&)> ends[] = {[](Node&) {},
                                               [](Node& screen) {
                                                   screen.Destroy();
                                                   Lifetimes::Collect();
                                               },
                                               [](Node&) { Api::SessionId = "next"; }};
    for (const auto& end : ends) {
        Api::SessionId = "first";
        const Ref<Node> screen = Node::Create();
        Answer(Notice);
        const auto call = screen->AddComponent<Witness>()->CallApi(Server::User::UserSetTriggerTutorialPost, {});
        // The ending happens after the call has started but before the loop runs, so the reply
        // meets the changed state.
        end(*screen);
        Loop::RunSeconds(1);
        // The task must finish even when its screen is gone; otherwise whoever awaits it would
        // wait for ever.
        EXPECT_TRUE(call.IsDone());
    }
    EXPECT_EQ(dialogs, 1);
}

TEST_F(NetworkModelTest, AReplyToACancelledCallCountsAsNone) {
    for (const bool isCancelled : {false, true}) {
        Answer(0);
        CancellationSource source;
        const auto call = NetworkModelBase::CancellationApiCall(Server::User::UserSetTriggerTutorialPost,
                                                                {.TriggerTutorialId = 1}, source.Token());
        if (isCancelled) {
            // The server still answers 0. The cancelled call reports NoAnswer all the same, so a
            // late success can't be taken for a valid one.
            source.Cancel();
        }
        EXPECT_EQ(Finish(call).ResultCode, isCancelled ? Kestrel::Network::ResultCode::NoAnswer : 0);
    }
}

TEST_F(NetworkModelTest, ADownloadedRowHidesALocalOneAndOnlyCountedButtonsReact) {
    const auto dialog = NetworkModelBase::CreateApiErrorDialogParameter(Notice).value();

    // The medium size comes from the downloaded row; the local row for the same code asks for
    // another dialogue.
    EXPECT_EQ(dialog.Parameter->DialogSize, Size::Medium);
    // The row names a process for button 1 but counts 0 buttons, so the process is ignored. The
    // dialog still gets one labelled button.
    EXPECT_EQ(dialog.PositiveAction, ReactionType::None);
    EXPECT_NE(dialog.Parameter->PositiveButtonText, "") << "nothing would close it";
    EXPECT_EQ(dialog.Parameter->NegativeButtonText, "");
    // A code without a row in either table yields no parameter, so callers have to check before
    // they use it.
    EXPECT_FALSE(NetworkModelBase::CreateApiErrorDialogParameter(99));
}

TEST_F(NetworkModelTest, EveryCallButTheComicListMakesTheHomeInformationStale) {
    Answer(0, R"({"user_comics":[]})");
    EXPECT_TRUE(Finish(Model->CallApi(Server::Comic::ComicGetComicListPost)).Ok);
    // The comic list is the exception: even a successful call leaves the mark unset, while the
    // plain call below sets it.
    EXPECT_FALSE(NetworkModelBase::CalledApi());

    Answer(0);
    Finish(Call());
    EXPECT_TRUE(NetworkModelBase::CalledApi());
}

TEST_F(NetworkModelTest, OnlyASuccessWithATimeSetsTheClockWhichRunsOnWhilePaused) {
    Answer(Silent);
    Finish(Call());
    // The failed reply didn't set the clock, which still lies more than a day behind the time the
    // fixture's replies carry.
    EXPECT_TRUE(ServerClock().IsBefore(ServerTime().AddDays(-1)));

    Answer(0);
    Finish(Call());
    const std::int64_t second = ServerTime().ToUnixSeconds();
    EXPECT_EQ(ServerClock().Now(), ServerTime().ToLocalTime());
    // Both ends of a term are excluded. The clock stands exactly on this second, so it is neither
    // in the term that begins with it nor in the one that ends with it.
    EXPECT_FALSE(ServerClock().IsInTerm(second, second + 1));
    EXPECT_FALSE(ServerClock().IsInTerm(second - 1, second));

    // This success carries no time and must leave the clock as it was.
    Remote.Queue(ScriptedServer::Reply(R"({"result_code":0})"));
    Finish(Call());
    Time::SetScale(0);
    // The extra half second keeps the clock clear of the excluded ends: 10.5 lies between 10 and
    // 11. Game time stands still meanwhile, so the clock can't depend on it.
    Loop::RunSeconds(10.5);
    EXPECT_TRUE(ServerClock().IsInTerm(ServerTime().AddSeconds(10), ServerTime().AddSeconds(11)));
}

TEST_F(NetworkModelTest, ServerInfoFollowsAnotherAddressOnceAndOnlyAWebAddress) {
    ScriptedServer other;
    Api::SessionId = "stale";
    // The first server names the other one, which is then asked in its place. The other names a
    // third, but that is not followed, so the version ends up as "second".
    Answer(0, R"({"client_version":"first","hostname":")" + other.Address() + R"("})");
    other.Queue(ScriptedServer::Reply(
        R"({"client_version":"second","hostname":"http://third/","master_crypto_key":"key","forced_update":1})"));

    const auto info = Finish(Model->RequestGetServerInfo(true));

    EXPECT_TRUE(Api::SessionId.IsNull());
    EXPECT_EQ(Api::ClientVersion, "second");
    EXPECT_EQ(info.MasterCryptoKey, "key");
    EXPECT_EQ(info.UpdateType, MasterConst::ClientUpdateType::Require);

    // A reply with no host name, or with one that isn't a web address, succeeds and keeps the base
    // address already in use.
    for (const char* reply : {"{}", R"({"hostname":"file:///"})"}) {
        other.Queue(ScriptedServer::Reply(reply));
        EXPECT_EQ(Finish(Model->RequestGetServerInfo(true)).ResultCode, 0);
        EXPECT_EQ(Api::BaseUri, other.Address() + "api");
    }
}

TEST_F(NetworkModelTest, AServerThatHasMovedIsAskedAtItsNewAddressThoughItStillNamesTheOldOne) {
    // The same server under another name, so the old and the new address both answer.
    const std::string former = Replace(Remote.Address(), "127.0.0.1", "localhost");
    Api::BaseUri = former + "api";
    // Each round is a redirect and the reply behind it. Since that reply names the old address
    // again, the model may ask once more, and the second pair is there for that.
    for (int times = 0; times < 2; ++times) {
        Remote.Queue("HTTP/1.1 301 Moved\r\nContent-Length: 0\r\nLocation: " + Remote.Address() +
                     "api/app/get_server_info\r\n\r\n");
        Answer(0, R"({"hostname":")" + former + R"("})");
    }
    Finish(Model->RequestGetServerInfo(true));
    EXPECT_EQ(Api::BaseUri, Remote.Address() + "api");
}

TEST_F(NetworkModelTest, PagesAndFilesAreFoundBesideTheApiHoweverTheServerWritesItsAddress) {
    Answer(0, R"({"resources_hostname":"http://files.example/quor/"})");
    Finish(Model->RequestGetServerInfo(false));
    // The slash at the end is removed, so paths that begin with one can be appended.
    EXPECT_EQ(Api::ResourcesHostName, "http://files.example/quor");

    // Only a last path segment "api" is cut off. A host that begins with "api" or a path such as
    // "/v2" stays whole.
    for (const auto& [address, site] : {std::pair("https://game.example/quor/api", "https://game.example/quor"),
                                        {"https://game.example/api", "https://game.example"},
                                        {"https://api.game.example/v2", "https://api.game.example/v2"}}) {
        Api::BaseUri = address;
        EXPECT_EQ(WebAddress::Resolve("/webview/news.html"), site + std::string("/webview/news.html"));
    }
}

TEST_F(NetworkModelTest, KnowsTheRefundPeriodFromTheEndOfTheService) {
    const auto setPeriod = [](const char* from, const char* to) {
        // Each call replaces the whole table, so the second period doesn't mix with the first.
        TestTables::Use<MasterData::LocalGameConstants>(
            {{{"TextKey", "refund_period_from"}, {"Value", from}}, {{"TextKey", "refund_period_to"}, {"Value", to}}});
    };
    EXPECT_FALSE(NetworkModelBase::StartServesEnd());

    setPeriod("2000/01/01", "9000/01/01");
    EXPECT_TRUE(NetworkModelBase::IsRefundPeriod());
    EXPECT_FALSE(NetworkModelBase::IsServesEnd());

    // Once both dates have passed, the refund period is over and the service counts as ended.
    // While the first is past and the second still ahead, it is the other way round.
    setPeriod("2000/01/01", "2000/02/01");
    EXPECT_FALSE(NetworkModelBase::IsRefundPeriod());
    EXPECT_TRUE(NetworkModelBase::IsServesEnd());
}

TEST_F(NetworkModelTest, AnUpdatedEventQuestMovesToTheEnd) {
    const auto quest = [](int id) { return Share(Models::UserEventQuest{.EventQuestId = id}); };
    StoreWriters::UpdateUserEventList(RecordList<Models::UserEventQuest>{quest(1), quest(2)});
    // A new record with the same id as the first. It replaces that one instead of joining it, so
    // the order goes from 1, 2 to 2, 1 and the count stays at 2.
    const auto updated = quest(1);

    StoreWriters::UpdateUserEventList(updated);

    const auto stored = GetDataStore<UserEventListDataStore>()->GetUserEventList();
    EXPECT_EQ(stored.Count(), 2);
    EXPECT_EQ(stored.back(), updated);
}

} // namespace
} // namespace Quor::Testing
