/*
 * Tests when event quests are listed and can be entered, how their tries are recovered, how votes
 * are counted and when a login bonus is given. Time drives most of it: a test sets Now or moves it
 * forward and then asks the server again. The helpers reduce requests to result codes, while
 * Listed and Votes read back what the player would see.
 */
#include "protocol/models/home.h"
#include "protocol/models/shop.h"
#include "tests/server/server_test.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int Crystals = 100002;
constexpr int Stardust = 98002;
constexpr int Pennant = 98003;
constexpr int CometQuest = 4;
constexpr int VoteQuest = 5;
constexpr int BoxQuest = 6;
constexpr int GoldQuest = 7;
constexpr int CometChapter = 3004;
constexpr int VoteChapter = 3006;
constexpr int GoldChapter = 3008;

UnixTime At(int month, int day) {
    // Noon keeps the tests half a day away from the change of day, which some of them cross on
    // purpose.
    return ToUnix(DateTime(2031, month, day, 12, 0, 0, DateTimeKind::Local));
}

/// On the game's own content.
class Events : public ServerTest {
protected:
    void SignUpWith(int itemId, int count) {
        Scenario.Account.Items = {{.ItemId = itemId, .ItemCount = count}};
        // Plenty of points, so that Enter is not refused for want of them.
        Scenario.Account.ActionPoint = 99;
        SignUp();
    }

    int Enter(int chapterId) {
        return CodeOf("/battle/start_battle",
                      StartBattleRequest{.ChapterId = chapterId, .UserParty = Owned().UserParty});
    }

    int Recover(RecoverEventChallengeCountRequest request) {
        return CodeOf("/event/recover_event_challenge_count", request);
    }

    int Vote(int side, int count) {
        return CodeOf("/shop/present_item", PresentItemRequest{.PresentId = side, .Count = count});
    }

    SharedList<Shared<EventQuest>> Listed() { return Post<GetEventListResponse>("/event/get_event_list").EventQuests; }

    // The double negation turns the found quest, or the lack of one, into a bool.
    bool IsListed(int questId) { return !!FindBy(Listed(), &EventQuest::Id, questId); }

    /// Everyone's for the first side, and the player's own.
    using Tally = std::pair<int, std::int64_t>;
    Tally Votes() {
        const auto home = Post<GetHomeInfoResponse>("/home/get_home_info");
        return {home.ItemPresentCountInfos.at(0)->Count, home.UserItemPresentCounts.at(0)->Count};
    }
};

TEST_F(Events, AQuestIsListedByPriorityFromAWeekBeforeItCanBeEnteredUntilItEnds) {
    Now = At(1, 2);
    SignUp();
    EXPECT_TRUE(std::ranges::is_sorted(Listed().View(), {}, [](const auto& quest) { return quest->Priority; }));
    EXPECT_TRUE(IsListed(BoxQuest) && IsListed(VoteQuest) && IsListed(GoldQuest));
    // On 2 January the vote quest is listed but not open yet, so entering, recovering and voting
    // are all refused. By 25 January it can be entered, and the box quest has ended and left the
    // list.
    EXPECT_EQ(Enter(VoteChapter), Code::EventNotOpen);
    EXPECT_EQ(Recover({.EventQuestId = VoteQuest}), Code::EventNotOpen);
    EXPECT_EQ(Vote(1, 1), Code::EventNotOpen);

    Now = At(1, 25);
    EXPECT_FALSE(IsListed(BoxQuest));
    EXPECT_EQ(Enter(VoteChapter), Code::Success);
}

TEST_F(Events, ATryIsRecoveredOnlyWhenNoneIsLeftAndWithinItsAllowance) {
    const RecoverEventChallengeCountRequest byAd{.EventQuestId = GoldQuest, .IsUseAd = 1};
    const RecoverEventChallengeCountRequest byCrystals{.EventQuestId = GoldQuest};
    SignUpWith(Crystals, 100);
    Enter(GoldChapter);
    // One of the two tries is still left, and a recovery is refused until both are used.
    EXPECT_EQ(Recover(byAd), Code::CantRecoverChallengeCount);
    Enter(GoldChapter);
    // Skipping the ad takes an item that this account lacks.
    EXPECT_EQ(Recover({.EventQuestId = GoldQuest, .IsUseAd = 1, .IsSkipAd = 1}), Code::UserItemNotFound);
    EXPECT_EQ(Recover(byAd), Code::Success);
    EXPECT_EQ(Enter(GoldChapter), Code::Success);
    // The try is used up again, so this refusal means that the single recovery by ad is spent.
    EXPECT_EQ(Recover(byAd), Code::CantRecoverChallengeCount);

    // Crystals pay for four more recoveries at rising prices, 180 in all. The second request in
    // each pass is refused because the try just bought has not been used, and the entry at the end
    // uses it for the next pass.
    for (const int price : {20, 30, 50, 80}) {
        const auto before = Me().FreeCrystal;
        EXPECT_EQ(Recover(byCrystals), Code::Success);
        EXPECT_EQ(Recover(byCrystals), Code::CantRecoverChallengeCount);
        EXPECT_EQ(before - Me().FreeCrystal, price);
        EXPECT_EQ(Enter(GoldChapter), Code::Success);
    }
    // No try is left here, so the refusal comes from the allowance of four.
    EXPECT_EQ(Recover(byCrystals), Code::CantRecoverChallengeCount);
    EXPECT_EQ(Enter(GoldChapter), Code::ChapterCannotPlay);
}

TEST_F(Events, TheSpecialQuestsTryReturnsForTokensOrWithTheNextMonth) {
    Scenario.Account.ClearedChapters = {3003};
    SignUpWith(Stardust, 15);
    Enter(CometChapter);
    // The next day alone does not return the try.
    Now += Day;
    EXPECT_EQ(Enter(CometChapter), Code::ChapterCannotPlay);
    const auto reply = Post<RecoverEventChallengeCountResponse>(
        "/event/recover_event_challenge_count", RecoverEventChallengeCountRequest{.EventQuestId = CometQuest});
    // The recovery took 10 of the 15 tokens, and the 5 that are left cannot pay for another.
    EXPECT_EQ(reply.UserItem->ItemCount, 5);
    Enter(CometChapter);
    EXPECT_EQ(Recover({.EventQuestId = CometQuest}), Code::UserItemCountShorten);

    Now = At(2, 2);
    EXPECT_EQ(Enter(CometChapter), Code::Success);
}

TEST_F(Events, OnlyTheHiddenBossOpensTheSecondSupplyRun) {
    constexpr int SupplyRun = 3011;
    constexpr int SecondSupplyRun = 3012;
    Scenario.Account.ClearedChapters = {101, 102};
    SignUp();
    // The first pass finishes the supply run without killing the hidden boss, the second kills it.
    // The check at the top of the second pass shows that finishing alone opened nothing.
    for (const int isKilled : {0, 1}) {
        EXPECT_EQ(Enter(SecondSupplyRun), Code::ChapterCannotPlay);
        const auto plan = Post<StartBattleResponse>(
            "/battle/start_battle", StartBattleRequest{.ChapterId = SupplyRun, .UserParty = Owned().UserParty});
        // The finish must carry the transaction and the number of waves from the plan that the
        // start returned.
        Post("/battle/finish_battle", FinishBattleRequest{{},
                                                          plan.TransactionId,
                                                          plan.StageWaves.Count(),
                                                          Share(BattleLog{.Hp = 1, .IsKillHiddenBoss = isKilled})});
        Now += Day;
    }
    EXPECT_EQ(Enter(SecondSupplyRun), Code::Success);
}

TEST_F(Events, VotesOfAllPlayersAreCountedAtMidnightAndStartAfreshEachMonth) {
    SignUpWith(Pennant, 20);
    EXPECT_EQ(Vote(1, 4), Code::Success);
    // A second player joins in the same world, so the first one's 4 votes still count towards the
    // total.
    SignUp();
    EXPECT_EQ(Vote(1, 0), Code::CantPurchaseItem);
    EXPECT_EQ(Vote(1, 10'000), Code::CantPurchaseItem);
    EXPECT_EQ(Vote(1, 3), Code::Success);
    EXPECT_EQ(Vote(2, 1), Code::Success);
    // The player's own 3 votes show at once, while everyone's count stays at its starting 200
    // until the day is over.
    EXPECT_EQ(Votes(), Tally(200, 3));

    Now = EndOfDay(Now);
    // After midnight the 4 and 3 votes of the two players are added to the 200. The vote for the
    // second side appears in neither number.
    EXPECT_EQ(Votes(), Tally(207, 3));
    Now = At(2, 9);
    EXPECT_EQ(Votes(), Tally(200, 0));
}

TEST_F(Events, TheLoginCardGreetsANewPlayerButNotASettledOne) {
    SignUp();
    Now += Day;
    EXPECT_TRUE(Login().ReceiveEventLoginBonusIds.empty());

    SignUpAsNewPlayer();
    Post("/user/set_user_tutorial");
    Login();
    // The second login on the same day does not count as another day.
    EXPECT_EQ(Login().UserEventLoginBonuses.at(0)->LoginDays, 1);
}

} // namespace
} // namespace Quor::LocalServer
