/*
 * Exercises the achievement lists, the claiming of their rewards and the mailbox through the
 * server's request paths. A test shapes the account in Scenario, signs up, and then sends requests
 * while moving Now, comparing the replies before and after. The Missions fixture wraps the list
 * and claim requests, and Mails adds reading and confirming mail on top of it. Scenario has to be
 * filled before SignUp, and a second SignUp starts over with a new account.
 */
#include "protocol/models/equipment.h"
#include "protocol/models/mail.h"
#include "protocol/models/shop.h"
#include "protocol/schema/achievements.h"
#include "server/rules/rewards/deeds.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr const char* Receive = "/achievement/receive_achievement_rewards";
constexpr const char* Confirm = "/mail/confirm_mail";
constexpr int Crystals = 100002;
constexpr int Scroll = 110002;
constexpr int Irvena = 600001;
constexpr int Brumo = 600006;
enum State { Claimable = 1, InProgress = 2, Received = 3 };

class Missions : public ServerTest {
protected:
    void SignUpHavingDone(Deed deed, int times, int subject = 0) {
        Scenario.Account.Deeds = {{static_cast<int>(deed), times, subject}};
        SignUp();
    }

    GetUserAchievementsResponse Lists() {
        return Post<GetUserAchievementsResponse>("/achievement/get_user_achievements");
    }

    static ReceiveAchievementRewardsRequest Asking(SharedList<int> ids) { return {.AchievementIds = ids}; }

    ReceiveAchievementRewardsResponse Claim(SharedList<int> ids) {
        return Post<ReceiveAchievementRewardsResponse>(Receive, Asking(ids));
    }

    // Returns a copy, so the entry outlives the temporary reply that the list often belongs to.
    // The id must be in the list, because what FindBy returns is dereferenced directly.
    static UserAchievement In(const Records<UserAchievement>& list, int id) {
        return *FindBy(list, &UserAchievement::AchievementId, id);
    }

    GetHomeInfoResponse Home() { return Post<GetHomeInfoResponse>("/home/get_home_info"); }
};

constexpr int DailyBattles = 1002;
constexpr int DailyMonsters = 1003;
constexpr int FirstBox = 4001;

TEST_F(Missions, DailyPointsOpenABoxCountForTheSeasonAndAreGoneAtMidnight) {
    SignUpHavingDone(Deed::DefeatMonster, 70);
    EXPECT_TRUE(Home().BadgeAchievement);
    // One id in each list cannot be paid: a quest without progress, the same quest twice, the box
    // before its points are earned, and the id 0. DailyMonsters is claimable and stands in three
    // of the lists, yet it still pays its 20 points afterwards, so a refused list must pay nothing
    // at all.
    for (const SharedList<int>& ids :
         {SharedList{DailyMonsters, DailyBattles}, {DailyMonsters, DailyMonsters}, {FirstBox}, {DailyMonsters, 0}}) {
        EXPECT_EQ(CodeOf(Receive, Asking(ids)), Code::CantReceiveAchievementReward);
    }

    const auto itemsBefore = Owned().UserItems.size();
    const auto reply = Claim({DailyMonsters});
    EXPECT_EQ(reply.DailyPoint, 20);
    EXPECT_EQ(In(reply.DailyPointList, FirstBox).State, Claimable);
    EXPECT_EQ(reply.ShopPacks.size(), Post<GetShopListResponse>("/shop/get_shop_list").ShopPacks.size());
    // The season moves by the 20 points just paid, not by the 70 monsters, and the points do not
    // turn up among the items.
    EXPECT_EQ(Home().UserSeason->DefeatEnemyCount, 20);
    EXPECT_EQ(Owned().UserItems.size(), itemsBefore);

    const auto goldBefore = Me().Gold;
    EXPECT_EQ(Claim({FirstBox}).User->Gold, goldBefore + 300);
    EXPECT_EQ(CodeOf(Receive, Asking({FirstBox})), Code::CantReceiveAchievementReward);
    EXPECT_FALSE(Home().BadgeAchievement);

    // EndOfDay is already the first second of the next day. The daily counts, points and boxes
    // restart there, while achievement 2011 keeps its 70.
    Now = EndOfDay(Now);
    const auto tomorrow = Lists();
    EXPECT_EQ(tomorrow.DailyPoint, 0);
    EXPECT_EQ(In(tomorrow.DailyQuestList, DailyMonsters).ConditionalCount, 0);
    EXPECT_EQ(In(tomorrow.DailyPointList, FirstBox).State, InProgress);
    EXPECT_EQ(In(tomorrow.AchievementList, 2011).ConditionalCount, 70);
}

TEST_F(Missions, ADayOfPlayCountsOnce) {
    constexpr int ThirtyDays = 2121;
    SignUp();
    for (const int days : {1, 2}) {
        Login();
        Login();
        EXPECT_EQ(In(Lists().AchievementList, ThirtyDays).ConditionalCount, days);
        Now = EndOfDay(Now);
    }
}

TEST_F(Missions, ARepeatedFinishCountsOnceAndOnlyForTheQuestsOwnEvent) {
    constexpr int HarvestChapter = 3001;
    Scenario.Account.ClearedChapters = {101};
    SignUp();
    const auto battle = Post<StartBattleResponse>(
        "/battle/start_battle", StartBattleRequest{.ChapterId = HarvestChapter, .UserParty = Owned().UserParty});
    const FinishBattleRequest finish{
        {}, battle.TransactionId, battle.StageWaves.Count(), Share(BattleLog{.Hp = 1, .DefeatEnemyCount = 3})};
    // Both requests carry the same TransactionId, as when a client sends its result again. The
    // second must add nothing, so the counts stay at 1 and 3 instead of 2 and 6.
    Post("/battle/finish_battle", finish);
    Post("/battle/finish_battle", finish);

    const auto lists = Lists();
    EXPECT_EQ(In(lists.DailyQuestList, DailyBattles).ConditionalCount, 1);
    EXPECT_EQ(In(lists.DailyQuestList, DailyMonsters).ConditionalCount, 3);
    EXPECT_EQ(In(lists.DailyQuestList, 1008).State, Claimable);
    EXPECT_EQ(In(lists.EventAchievementList, 6022).ConditionalCount, 1);
    EXPECT_GT(In(lists.EventAchievementList, 6023).ConditionalCount, 0);
    EXPECT_EQ(In(lists.EventAchievementList, 6032).ConditionalCount, 0);
}

TEST_F(Missions, DrawsAndTheWorkshopCount) {
    constexpr int Vest = 310011;
    // Composing takes three pieces and reads index 2 of the vests, but only two are added here.
    // The third has to come with the account that SignUp makes.
    Scenario.Account.Items = {{.ItemId = Vest, .ItemCount = 2}};
    SignUp();
    const auto vests = Owned().UserEquipments.Where([](const auto& piece) { return piece->EquipmentId == Vest; });
    const auto id = [&](int index) { return static_cast<int>(vests.at(index)->Id); };
    Post("/equipment/compose_equipment",
         ComposeEquipmentRequest{.UserEquipmentId1 = id(0), .UserEquipmentId2 = id(1), .UserEquipmentId3 = id(2)});
    const auto freeBox = Post<GetShopListResponse>("/shop/get_shop_list").Gachas.Find([](const auto& gacha) {
        return gacha->AdsenseTimes > 0;
    });
    Post("/gacha/play_gacha", PlayGachaRequest{.GachaId = static_cast<int>(freeBox->Id), .Count = 1, .IsUseAd = 1});

    EXPECT_EQ(In(Lists().AchievementList, 2071).ConditionalCount, 1);
    EXPECT_EQ(In(Lists().AchievementList, 2081).ConditionalCount, 1);
}

TEST_F(Missions, ALoginPaysWhatAnEndedEventLeftUnclaimedAndANewMonthStartsAfresh) {
    constexpr int CarnivalSpending = 6054;
    constexpr int SunflowerSpending = 6024;
    Scenario.Account.Deeds = {{static_cast<int>(Deed::SpendItem), 200, 98020},
                              {static_cast<int>(Deed::SpendItem), 200, 98001}};
    SignUp();
    const auto crystals = Me().FreeCrystal;
    // The days count from the previous call, so the logins fall 1, 11, 12 and 22 days after the
    // sign-up. The crystals are the total since then: each ended event adds 50, and the unchanged
    // 50 on day 12 shows that the first one is not paid again.
    const auto expectLogin = [&](int daysLater, bool tells, int crystalsGained) {
        Now += daysLater * Day;
        EXPECT_EQ(Login().IsReceiveEventAchievementReward, tells);
        EXPECT_EQ(Me().FreeCrystal, crystals + crystalsGained);
    };
    expectLogin(1, false, 0);
    expectLogin(10, true, 50);
    expectLogin(1, false, 50);
    expectLogin(10, true, 100);
    for (const int id : {CarnivalSpending, SunflowerSpending}) {
        EXPECT_EQ(In(Lists().EventAchievementList, id).ConditionalCount, 0);
        EXPECT_EQ(In(Lists().EventAchievementList, id).State, InProgress);
    }
}

TEST_F(Missions, AnAgentThatIsOwnedAlreadyIsExchanged) {
    // The row names no Id and is claimed as 1. Reward slot 2 is left empty, so the Scroll of slot
    // 3 must move up to index 1 of the received items.
    Use<MasterData::Achievements>({{{"MissionType", 1},
                                    {"TargetType", 2},
                                    {"TargetValueA", 1},
                                    {"RewardItemId1", Brumo},
                                    {"RewardItemQuantity1", 1},
                                    {"RewardItemId3", Scroll},
                                    {"RewardItemQuantity3", 3},
                                    {"ExchangeItemId1", Crystals},
                                    {"ExchangeItemQuantity1", 7}}});
    SignUp();
    EXPECT_EQ(Claim({1}).UserVeyras.size(), 1U);

    // The new account may claim achievement 1 again, but owns Brumo already. The exchange replaces
    // that reward alone, and the 3 Scrolls are paid as before.
    Scenario.Account.Items = {{.ItemId = Brumo, .ItemCount = 1}};
    SignUp();
    const auto reply = Claim({1});
    EXPECT_TRUE(reply.UserVeyras.empty());
    EXPECT_EQ(reply.ReceiveItems.at(0)->ItemId, Crystals);
    EXPECT_EQ(reply.ReceiveItems.at(1)->ItemCount, 3);
}

class Mails : public Missions {
protected:
    std::vector<int> Ids(bool isHistory) {
        std::vector<int> ids;
        for (const auto& mail :
             Post<GetMailListResponse>("/mail/get_mail_list", GetMailListRequest{.IsHistory = isHistory}).MailList) {
            ids.push_back(mail->UserDeliveryItemId);
        }
        return ids;
    }

    static ConfirmMailRequest Taking(SharedList<int> ids) { return {.UserDeliveryItemIds = ids}; }
};

TEST_F(Mails, ComeOnTheirDaysAndAreOfferedOnlyWhileUnread) {
    Scenario.Account = {.Items = {{.ItemId = Irvena, .ItemCount = 1}}, .AgeInDays = 0};
    SignUp();
    EXPECT_EQ(Ids(false), (std::vector{1, 2}));
    EXPECT_TRUE(Home().OfferwallMailIds.empty() && Home().OfferwallNewsIds.empty());
    // Mail 5 has not come yet, and its refusal must leave mail 1 unread, since the next request
    // still confirms 1 and 2 together.
    EXPECT_EQ(CodeOf(Confirm, Taking({1, 5})), Code::MailNotFound);
    Post(Confirm, Taking({1, 2}));
    EXPECT_EQ(CodeOf(Confirm, Taking({1})), Code::MailAlreadyConfirmed);
    EXPECT_FALSE(Home().BadgeMail);

    // This is the last second before the sixth day after the sign-up. Mail 5 is announced as news
    // but cannot be taken until the clock moves on by one second.
    Now = StartOfDay(Now + 6 * Day) - 1;
    EXPECT_EQ(Ids(false), (std::vector{4, 3}));
    EXPECT_EQ(Home().OfferwallMailIds.View(), std::vector{3});
    EXPECT_EQ(Home().OfferwallNewsIds.View(), std::vector{5});
    ++Now;
    EXPECT_EQ(Post<ConfirmMailResponse>(Confirm, Taking({5})).ReceiveItems.at(0)->ItemId, Crystals);
    EXPECT_EQ(Ids(true), (std::vector{1, 2, 5}));
    Now += 8 * Day - 1;
    EXPECT_EQ(Home().OfferwallMailIds.View(), std::vector{3});
    Post(Confirm, Taking({3}));
    EXPECT_TRUE(Home().OfferwallMailIds.empty());
}

TEST_F(Mails, OneThatDoesNotFitStaysWhole) {
    // The stack is so nearly full that mail 3 does not fit. Nothing of it is paid, not even a
    // part, and it stays out of the history, while mail 4 in the same request goes through.
    Scenario.Account.Items = {{.ItemId = Scroll, .ItemCount = 999'999'990}};
    SignUp();
    const auto reply = Post<ConfirmMailResponse>(Confirm, Taking({3, 4}));
    EXPECT_EQ(reply.StackLimitOverIds.View(), std::vector{3});
    EXPECT_TRUE(reply.UserItems.empty());
    EXPECT_EQ(reply.UserEquipments.size(), 2U);
    EXPECT_EQ(Ids(true), std::vector{4});
}

} // namespace
} // namespace Quor::LocalServer
