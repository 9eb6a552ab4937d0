/*
 * Plays the game's rules against small hand-made tables: battles and their visitors, action
 * points, bonuses, campaigns, story and shop lists. The Rules constructor puts the tables in
 * place, and a test may replace some of them, then signs up and sends requests through helpers
 * such as Start, Finish and Win. The amounts are chosen so that each rule leaves a number of its
 * own in the balance. A battle is tied together by the TransactionId from Start, which later
 * requests have to repeat.
 */
#include "protocol/models/shop.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/chapter_clear_rewards.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/clear_rank_infos.h"
#include "protocol/schema/drop_groups.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/initial_items.h"
#include "protocol/schema/item_packs.h"
#include "protocol/schema/items.h"
#include "protocol/schema/login_bonuses.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/player_levels.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/scenarios.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/time_bonuses.h"
#include "protocol/schema/veyra_growths.h"
#include "protocol/schema/wave_groups.h"
#include "protocol/schema/waves.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
namespace Master = MasterData;

constexpr int PaidCrystal = 100001;
constexpr int Crystal = 100002;
constexpr int Gold = 100003;
constexpr int Token = 7;

/// Chapter 1 has a fight, a room with a roulette, and a last fight with a merchant. It opens the hard chapter 2.
/// Chapter 3 belongs to a daily event quest.
class Rules : public ServerTest {
protected:
    Rules() {
        // The limits are low enough to be reached within a few calls. The units differ:
        // ap_interval is in seconds, so 300 gives a point every five minutes, while
        // time_bonus_term_limit is in hours.
        UseConstants({{"ap_interval", 300},
                      {"ap_limit", 40},
                      {"player_level_limit", 9},
                      {"resurrection_times", 2},
                      {"resurrection_gem", 30},
                      {"free_resurrection", 1},
                      {"free_resurrection_interval", 24},
                      {"npc_roulette_adsense_times", 1},
                      {"npc_roulette_adsense_interval", 60},
                      {"staminashop_ad_stamina", 10},
                      {"staminashop_ad_limittime", 1},
                      {"staminashop_ad_interval", 8},
                      {"staminashop_gem_stamina", 20},
                      {"staminashop_gem_purchase", 5},
                      {"time_bonus_term_limit", 8},
                      {"time_bonus_require_interval", 10},
                      {"time_bonus_unlock_chapter_id", 1},
                      {"time_bonus_ad_hours", 2},
                      {"time_bonus_ad_interval", 6},
                      {"time_bonus_normal_quest_clear_bonus_ratio", 50}});
        UseEconomy();
        UseChapters();
        UseVisitors();
    }

    void UseEconomy() {
        Use<Master::Items>({{{"Id", Token}, {"StackLimit", 5}}, {{"Id", Gold}, {"QuantityGrowth", 1}}});
        // Growth is in thousandths, so level 1 turns 10 gold into 11. The 9000 of level 2 is so
        // far off that using the other row would show at once.
        Use<Master::Growths>(
            {{{"GroupId", 1}, {"Level", 1}, {"Value", 1100}}, {{"GroupId", 1}, {"Level", 2}, {"Value", 9000}}});
        Use<Master::PlayerLevels>({{{"ActionPoint", 10}}, {{"Exp", 100}, {"ActionPoint", 12}}});
        Use<Master::InitialItems>(
            {{{"ItemId", Crystal}, {"ItemCount", 20}}, {{"ItemId", PaidCrystal}, {"ItemCount", 15}}});
        // The empty tables keep login bonuses out of the balances, so the tests that need one
        // bring their own rows.
        Use<Master::LoginBonuses>({});
        Use<Master::EventLoginBonuses>({});
        Use<Master::VeyraGrowths>({});
    }

    void UseChapters() {
        // The rows carry no Id and are numbered by position, which the other tables rely on when
        // they name chapters 1 to 3. An UnlockChapterId of 0 means open from the start, and 1
        // means after a win in chapter 1.
        Use<Master::Chapters>({
            {{"RequireAp", 5},
             {"UnlockChapterId", "0"},
             {"ResurrectionEnable", 1},
             {"IsQuantityGrowth", 1},
             {"ClearRankInfoId", 1}},
            {{"UnlockChapterId", "1"}, {"Mode", 1}},
            {{"UnlockChapterId", "0"}, {"Mode", 2}},
        });
        // Stages 1 and 3 give 50 Exp each, together the 100 that level 2 asks for. Stage 2 names a
        // drop group as well, although nobody fights there.
        Use<Master::Stages>({
            {{"ChapterId", 1},
             {"StageNumber", 1},
             {"WaveTimes", 3},
             {"WaveGroupId", "1"},
             {"DropGroupId", 1},
             {"Exp", 50}},
            {{"ChapterId", 1}, {"StageNumber", 2}, {"WaveTimes", 1}, {"WaveGroupId", "2"}, {"DropGroupId", 1}},
            {{"ChapterId", 1},
             {"StageNumber", 3},
             {"WaveTimes", 1},
             {"WaveGroupId", "1"},
             {"DropGroupId", 1},
             {"Exp", 50},
             {"NpcId", 2}},
        });
        Use<Master::WaveGroups>({{{"GroupId", 1}, {"WaveId", 1}}, {{"GroupId", 2}, {"WaveId", 2}}});
        // The first wave fills the first and the last slot and leaves a gap between them, so it
        // counts as two enemies. Three such waves make the 6 of stage 1.
        Use<Master::Waves>({{{"CharacterId1", 1}, {"CharacterId8", 1}}, {{"Mode", 1}, {"NpcId", 1}}});
        // A Prob of 1000 makes the drop certain, so the tests can expect exact amounts.
        Use<Master::DropGroups>({{{"GroupId", 1}, {"Prob", 1000}, {"ItemId", Gold}, {"ItemQuantityMin", 5}}});
        // The reward of 9 Tokens is more than their StackLimit of 5, so a good rank runs into the
        // limit.
        Use<Master::ClearRankInfos>({{{"ConditionsS", 1000},
                                      {"ConditionsA", 2000},
                                      {"ConditionsB", 3000},
                                      {"RewardItemId1", Token},
                                      {"RewardItemQuantity1", 9}}});
        Use<Master::ChapterClearRewards>(
            {{{"ChapterId", 1}, {"RewardItemId1", Crystal}, {"RewardItemQuantity1", 100}}});
        Use<Master::EventQuests>({{{"TimeLimit", 1}}});
        Use<Master::EventQuestLevels>({{{"EventQuestId", 1}, {"ChapterId", 3}}});
    }

    void UseVisitors() {
        // The first visitor's two values are the roulette groups 1 and 2, spun in that order. The
        // second one's ValueB is the shop that it sells from.
        Use<Master::Npcs>({{{"Type", 2}, {"ValueA", 1}, {"ValueB", 2}}, {{"Type", 3}, {"ValueB", 1}}});
        Use<Master::Roulettes>({{{"GroupId", 1}, {"Gift", Gold}, {"GiftValue", 100}},
                                {{"GroupId", 2}, {"Gift", Gold}, {"GiftValue", 1000}}});
        Use<Master::ShopItems>({{{"GroupKey", 1}, {"ItemId", Token}, {"ItemQuantity", 1}}});
        // Pack 2 costs 16 paid crystals, one more than a new player has. Pack 3 belongs to another
        // shop, and its term is fixed by the clock at construction.
        Use<Master::ShopPacks>({
            {{"ShopId", 1}, {"ShopItemGroupKey", 1}, {"PaymentItemId1", Crystal}, {"PaymentItemQuantity1", 25}},
            {{"ShopId", 1}, {"ShopItemGroupKey", 1}, {"PaymentItemId1", PaidCrystal}, {"PaymentItemQuantity1", 16}},
            {{"ShopId", 2},
             {"ShopItemGroupKey", 1},
             {"Name", "daily"},
             {"EndAt", Now + Day},
             {"NameResourceImage", "last"}},
        });
    }

    StartBattleRequest Entering(int chapterId) { return {.ChapterId = chapterId, .UserParty = Owned().UserParty}; }
    StartBattleResponse Start() { return Post<StartBattleResponse>("/battle/start_battle", Entering(1)); }

    FinishBattleResponse Finish(const NullableText& id, int stage, BattleLog log,
                                const char* path = "/battle/finish_battle") {
        return Post<FinishBattleResponse>(path, FinishBattleRequest{{}, id, stage, Share(log)});
    }

    // Reports all 8 enemies, 6 from stage 1 and 2 from stage 3. The default time lies beyond the
    // last rank's 3000, so a plain win brings no rank reward.
    FinishBattleResponse Win(int clearTime = 5000) {
        return Finish(Start().TransactionId, 3, {.Hp = 1, .DefeatEnemyCount = 8, .ClearTime = clearTime});
    }

    GetHomeInfoResponse Home() { return Post<GetHomeInfoResponse>("/home/get_home_info"); }
};

TEST_F(Rules, ThePlanCoversEveryStageAndDropsOnlyAmongEnemies) {
    SignUp();
    const auto plan = Start();
    ASSERT_EQ(plan.StageWaves.size(), 3u);
    EXPECT_EQ(plan.StageWaves[0]->WaveIds.View(), (std::vector{1, 1, 1}));
    EXPECT_EQ(plan.StageWaves[0]->StageEnemyCount, 6);
    EXPECT_EQ(plan.StageWaves[1]->WaveRouletteIds.View(), (std::vector{1, 2}));
    // There are three stages but two drops, since the room with the roulette has no enemy to drop
    // anything.
    ASSERT_EQ(plan.StageDropItems.size(), 2u);
    EXPECT_EQ(plan.StageDropItems[1]->StageNumber, 3);
}

TEST_F(Rules, ABattlePaysTheGoldThatTheClientCounted) {
    // Each fighting stage holds a drop of 5 gold. Two kills in stage 1 earn none, and one whole
    // stage earns 5 * 1.1 = 5.5, rounded to 6. A full win earns 10 * 1.1 = 11, so the growth
    // applies to the sum: rounding stage by stage would give 12. Losing or retreating keeps what
    // was earned.
    const struct {
        const char* Path;
        int Stage;
        BattleLog Log;
        APIBattleState State;
        int Gold;
    } cases[] = {
        {"/battle/finish_battle", 1, {.DefeatEnemyCount = 2}, APIBattleState::Lose, 0},
        {"/battle/finish_battle", 3, {.DefeatEnemyCount = 7, .AliveEnemyCount = 1}, APIBattleState::Lose, 6},
        {"/battle/cancel_battle", 1, {.Hp = 1, .DefeatEnemyCount = 6}, APIBattleState::Retreat, 6},
        {"/battle/finish_battle", 3, {.Hp = 1, .DefeatEnemyCount = 8}, APIBattleState::Win, 11},
    };
    for (const auto& [path, stage, log, state, gold] : cases) {
        SignUp();
        const auto result = Finish(Start().TransactionId, stage, log, path);
        EXPECT_EQ(result.BattleState, static_cast<int>(state));
        EXPECT_EQ(result.User->Gold, gold) << path << " in stage " << stage;
    }
}

TEST_F(Rules, AFirstWinPaysOnceLevelsUpAndOpensTheHardMode) {
    SignUp();
    EXPECT_FALSE(Home().HardUserChapter);
    EXPECT_EQ(CodeOf("/battle/start_battle", Entering(2)), Code::ChapterCannotPlay);

    // A time equal to a rank's limit still earns that rank: 2000 gives 7 here.
    const auto first = Win(2000);
    EXPECT_EQ(first.ClearRank, 7);
    EXPECT_EQ(first.ReceiveItems.at(0)->ItemId, Crystal);
    // The battle cost 5 of 10 points, and the new level fills the stock up to its own maximum of
    // 12.
    EXPECT_EQ(std::pair(first.User->Level, first.User->ActionPoint), std::pair(2l, 12l));
    EXPECT_EQ(Home().HardUserChapter->ChapterId, 2);

    // The 120 crystals are the initial 20 and the clear reward of 100, which is not paid a second
    // time. Of the 9 Tokens for the rank, 5 are kept and the overflow is reported.
    const auto second = Win(1000);
    EXPECT_EQ(second.User->FreeCrystal, 120);
    EXPECT_EQ(second.ReceiveClearRankRewardItems.at(0)->ItemId, Token);
    EXPECT_EQ(second.UserItems.at(0)->ItemCount, 5);
    EXPECT_TRUE(second.IsOverStackLimit);

    EXPECT_EQ(Win(LocalAppConst::ResumeTime).ClearRank, 4);
    // The three battles have left 2 points of the 12, too few for another entry, so a day has to
    // pass.
    Now += Day;
    // The faster win comes first, so the slower one after it must not overwrite the best time.
    Win(500);
    Win(1000);
    const auto record = Home().UserChapter;
    EXPECT_EQ(std::tuple(record->WinCount, record->BestRank, record->BestTime), std::tuple(5, 8, 500));
}

TEST_F(Rules, AStockThatNowRefillsSoonerIsNeverFurtherFromFullThanAnEmptyOne) {
    SignUp();
    Start();
    const auto isWithin = [&](UnixTime seconds) {
        return ToUnix(Login().User->ActionPointRecoveredAt) <= Now + seconds;
    };
    // Half of the 10 points are missing, which takes 1500 seconds at the old interval, more than
    // the 600 allowed here. Once the interval is 60, a recovery time kept from before would still
    // be too far away, so it has to be brought forward.
    const std::int64_t missing = Me().MaxActionPoint - Me().ActionPoint;
    EXPECT_FALSE(isWithin(60 * Me().MaxActionPoint));
    UseConstants({{"ap_interval", 60}});
    EXPECT_GT(missing, 0);
    EXPECT_TRUE(isWithin(60 * Me().MaxActionPoint));
}

TEST_F(Rules, EachSpinIsPaidOnceAndOnlyWhereThereIsAWheel) {
    SignUp();
    const auto id = Start().TransactionId;
    const auto goldAfter = [&](int stage, int spins) {
        return Post("/battle/receive_npc_item", ReceiveNpcItemRequest{{}, id, stage, spins, spins}).User->Gold;
    };
    // The wheels pay 100 and 1000. Reporting the second spin again adds nothing, and neither does
    // stage 3, where a merchant stands instead of a wheel.
    EXPECT_EQ(goldAfter(2, 1), 100);
    EXPECT_EQ(goldAfter(2, 2), 1100);
    EXPECT_EQ(goldAfter(2, 2), 1100);
    EXPECT_EQ(goldAfter(3, 2), 1100);

    // The request leaves out the last count that the earlier ones gave, and is refused without any
    // payment. The second Start also ends the first battle, so its id is no longer accepted.
    const ReceiveNpcItemRequest withoutStock{{}, Start().TransactionId, 2, 2};
    EXPECT_EQ(CodeOf("/battle/receive_npc_item", withoutStock), Code::RouletteAdCountShorten);
    EXPECT_EQ(Me().Gold, 1100);
    EXPECT_EQ(CodeOf("/battle/receive_npc_item", ReceiveNpcItemRequest{{}, id, 2}), Code::InvalidBattleTransactionId);
}

TEST_F(Rules, TheResultListsAVisitorsCrystalsWithItsOwn) {
    // The gifts are crystals as well, so the spin's 7 and the clear reward's 100 must be listed as
    // one entry of 107.
    Use<Master::Roulettes>({{{"GroupId", 1}, {"Gift", Crystal}, {"GiftValue", 7}},
                            {{"GroupId", 2}, {"Gift", Crystal}, {"GiftValue", 70}}});
    SignUp();
    const auto id = Start().TransactionId;
    Post("/battle/receive_npc_item", ReceiveNpcItemRequest{{}, id, 2, 1});
    const auto won = Finish(id, 3, {.Hp = 1, .DefeatEnemyCount = 8}).ReceiveItems;
    EXPECT_EQ(won.Find([](const auto& item) { return item->ItemId == Crystal; })->ItemCount, 107);
}

TEST_F(Rules, AComicComesOnceHoweverManyMayDropIt) {
    constexpr int Comic = 500001;
    Use<Master::Items>({{{"Id", Token}},
                        {{"Id", Gold}},
                        {{"Id", Comic}, {"Category", LocalAppConst::ItemCategory::ComicId}, {"Value1", 1}}});
    // The comic may drop in both fighting stages and is the clear reward too. It must still be
    // planned once and won once, and the next battle must not plan it at all.
    Use<Master::DropGroups>({{{"GroupId", 1}, {"Prob", 1000}, {"ItemId", Comic}, {"ItemQuantityMin", 1}}});
    Use<Master::ChapterClearRewards>({{{"ChapterId", 1}, {"RewardItemId1", Comic}, {"RewardItemQuantity1", 1}}});
    SignUp();
    const auto plan = Start();
    EXPECT_EQ(plan.StageDropItems.size(), 1u);
    const auto won = Finish(plan.TransactionId, 3, {.Hp = 1, .DefeatEnemyCount = 8}).ReceiveItems;
    ASSERT_EQ(won.size(), 1u);
    EXPECT_EQ(won[0]->ItemCount, 1);
    EXPECT_TRUE(Start().StageDropItems.empty());
}

TEST_F(Rules, TheMerchantSellsOnlyItsOwnPacksAndChargesOnce) {
    SignUp();
    const auto id = Start().TransactionId;
    const auto buy = [&](int stage, int pack) {
        return CodeOf("/battle/purchase_npc_item", PurchaseNpcItemRequest{{}, id, stage, pack});
    };
    // The refusals come in turn from a stage without a merchant, a pack of another shop, a stage
    // that does not exist, and a price of 16 paid crystals against the 15 owned.
    EXPECT_EQ(buy(1, 1), Code::CantPurchaseItem);
    EXPECT_EQ(buy(3, 3), Code::CantPurchaseItem);
    EXPECT_EQ(buy(4, 1), Code::InvalidBattleLog);
    EXPECT_EQ(buy(3, 2), Code::UserShortenParameter);
    EXPECT_EQ(buy(3, 1), Code::Success);
    EXPECT_EQ(buy(3, 1), Code::Success);
    // The price of 25 takes the 20 free crystals first and then 5 paid ones. The repeated purchase
    // succeeds too, but is neither charged nor delivered again.
    EXPECT_EQ(std::pair(Me().FreeCrystal, Me().Crystal), std::pair(0l, 10l));
    EXPECT_EQ(Owned().UserItems.at(0)->ItemCount, 1);
}

TEST_F(Rules, RevivalsUseUpTheirStockAndTheBattlesAllowance) {
    SignUp();
    const auto id = Start().TransactionId;
    const auto revive = [&](int costType) {
        return CodeOf("/battle/rebirth_battle", RebirthBattleRequest{{}, id, costType});
    };
    // Cost type 1 is the free revival and 3 the one for crystals. After one of each, the battle's
    // allowance of 2 is spent, so the free one that returns a day later is refused as well.
    EXPECT_EQ(revive(1), Code::Success);
    EXPECT_EQ(revive(1), Code::CantRebirth);
    EXPECT_EQ(revive(3), Code::Success);
    Now += Day;
    EXPECT_EQ(revive(1), Code::CantRebirth);

    // A client that lost the reply comes back through the title, and is not charged again.
    Login();
    const auto crystals = Me().FreeCrystal;
    EXPECT_EQ(revive(3), Code::Success);
    EXPECT_EQ(Me().FreeCrystal, crystals);
    // The login lets the last revival be answered once more and no further, and another login does
    // not open it again.
    EXPECT_EQ(revive(3), Code::CantRebirth);
    Now += Minute;
    Login();
    EXPECT_EQ(revive(3), Code::CantRebirth);

    // One that lost the reply to the battle's end plays on, and nothing more moves.
    const auto gold = Finish(id, 1, {}).User->Gold;
    EXPECT_EQ(revive(3), Code::Success);
    EXPECT_EQ(Post("/battle/receive_npc_item", ReceiveNpcItemRequest{{}, id, 2, 1}).User->Gold, gold);
    EXPECT_EQ(Me().FreeCrystal, crystals);
}

TEST_F(Rules, ActionPointsComeBackWithTimeAndKeepTheirProgress) {
    SignUp();
    Start();
    // Five points are left after the first battle. Seven minutes add one, and entering again
    // leaves 1 with two minutes already under way. Three more minutes complete the next point,
    // which would be missing if the entry had reset the progress.
    Now += 7 * Minute;
    EXPECT_EQ(Start().User->ActionPoint, 1);
    EXPECT_EQ(CodeOf("/battle/start_battle", Entering(1)), Code::UserActionPointShorten);
    Now += 3 * Minute;
    EXPECT_EQ(Me().ActionPoint, 2);

    const auto recover = [&](int byAd) {
        return CodeOf("/user/recover_action_point", RecoverActionPointRequest{{}, byAd});
    };
    // The advertisement adds 10 and works once, giving 12. Crystals add 20, giving 32, and another
    // 20 would pass the limit of 40. Above the maximum, time adds nothing, so a day later there
    // are still 32.
    EXPECT_EQ(recover(1), Code::Success);
    EXPECT_EQ(recover(1), Code::ActionPointAdCountShorten);
    EXPECT_EQ(recover(0), Code::Success);
    EXPECT_EQ(recover(0), Code::UserActionPointOverflow);
    Now += Day;
    EXPECT_EQ(Me().ActionPoint, 32);
}

TEST_F(Rules, OnlyRunningCampaignsAreListedAndDiscount) {
    // Half of the 5 points is 2.5, charged as 3, which leaves 7 of 10. EndAt no longer belongs to
    // the term, so one second later the full 5 are charged.
    Scenario.Campaigns = {Share(Campaign{.CampaignType = 1,
                                         .TargetType = 1,
                                         .TransitionType = 1,
                                         .TransitionValue = 50,
                                         .StartAt = ToDate(Now - 1),
                                         .EndAt = ToDate(Now + 1),
                                         .State = 1})};
    SignUp();
    EXPECT_EQ(Start().User->ActionPoint, 7);
    ++Now;
    EXPECT_TRUE(Post<GetCampaignListResponse>("/home/get_campaign_list").CampaignList.empty());
    EXPECT_EQ(Start().User->ActionPoint, 2);
}

TEST_F(Rules, DailyChallengesAndLoginBonusesTurnAtMidnight) {
    Use<Master::LoginBonuses>(
        {{{"Day", 1}, {"ItemId", Gold}, {"ItemQuantity", 1}}, {{"Day", 2}, {"ItemId", Gold}, {"ItemQuantity", 10}}});
    // The first bonus counts as received already, so today's login pays nothing and the next day
    // pays the second row.
    Scenario.Account.LoginBonusDays = 1;
    SignUp();
    EXPECT_EQ(CodeOf("/battle/start_battle", Entering(3)), Code::Success);
    Now = EndOfDay(Now) - 1;
    EXPECT_EQ(CodeOf("/battle/start_battle", Entering(3)), Code::ChapterCannotPlay);
    EXPECT_TRUE(Login().ReceiveLoginBonusItems.empty());
    ++Now;
    EXPECT_EQ(CodeOf("/battle/start_battle", Entering(3)), Code::Success);
    EXPECT_TRUE(Home().BadgeLoginBonus);
    EXPECT_EQ(Login().ReceiveLoginBonusItems.at(0)->ItemCount, 10);
    EXPECT_FALSE(Home().BadgeLoginBonus);
    // With two rows in the table, the day after the second starts again at the first. The request
    // and the login share one count, so the login that follows adds nothing to 10 + 1.
    Now += Day;
    const auto bonus = Post<ReceiveTimeBonusResponse>("/home/receive_login_bonus");
    EXPECT_EQ(bonus.ReceiveItems.at(0)->ItemCount, 1);
    EXPECT_EQ(CodeOf("/home/receive_login_bonus"), Code::CantReceiveLoginBonus);
    EXPECT_EQ(Login().User->Gold, 11);
}

TEST_F(Rules, TheTimeBonusStartsWithAWinAndStopsAtItsCap) {
    Use<Master::TimeBonuses>({{{"TargetValue", Crystal}, {"ItemQuantity", 24}},
                              {{"TargetValue", Token}, {"ItemQuantity", 24}, {"UnlockChapterId", 2000}}});
    SignUp();
    EXPECT_FALSE(Me().TimeBonusReceivedAt);
    Win();
    EXPECT_EQ(CodeOf("/home/receive_time_bonus"), Code::CantReceiveTimeBonus);
    // A whole day passes but 8 hours are paid, 12 crystals or 1.5 an hour. The advertisement adds
    // 2 hours at the same rate, which makes 3. The Token row is left out because chapter 2000 has
    // not been cleared.
    Now += Day;
    EXPECT_EQ(Home().BadgeTimeBonus, 1);
    const auto received = Post<ReceiveTimeBonusResponse>("/home/receive_time_bonus").ReceiveItems;
    ASSERT_EQ(received.size(), 1u);
    EXPECT_EQ(received[0]->ItemCount, 12);

    const ReceiveTimeBonusRequest byAd{.IsUseAd = 1};
    EXPECT_EQ(Post<ReceiveTimeBonusResponse>("/home/receive_time_bonus", byAd).ReceiveItems.at(0)->ItemCount, 3);
    EXPECT_EQ(CodeOf("/home/receive_time_bonus", byAd), Code::TimeBonusAdCountShorten);
}

TEST_F(Rules, TheTimeBonusPaysForTheWholeMinutesSinceTheLastReceipt) {
    constexpr int Pack = 1;
    Use<Master::TimeBonuses>({{{"TargetValue", Token}, {"ItemQuantity", 24}},
                              {{"TargetType", 1}, {"TargetValue", Pack}, {"ItemQuantity", 2}}});
    Use<Master::ItemPacks>({{{"GroupId", Pack}, {"ItemId", Crystal}, {"Weight", 1}, {"QuantityMin", 1}}});
    SignUp();
    Win();
    const auto paidAfter = [&](int minutes) {
        Now += minutes * Minute;
        // Looking up an item that was not paid creates an entry of 0, so nothing received reads as
        // a plain 0.
        std::map<int, int> paid;
        for (const auto& item : Post<ReceiveTimeBonusResponse>("/home/receive_time_bonus").ReceiveItems) {
            paid[item->ItemId] += item->ItemCount;
        }
        return std::pair(paid[Token], paid[Crystal]);
    };
    // A receipt restarts the count even when it pays nothing. If the two spans of 59 minutes were
    // added up, the second would pay, as 90 minutes alone bring 2.
    EXPECT_EQ(paidAfter(59), std::pair(0, 0));
    EXPECT_EQ(paidAfter(59), std::pair(0, 0));
    EXPECT_EQ(paidAfter(90), std::pair(2, 0));
    EXPECT_EQ(paidAfter(239), std::pair(5, 1));
}

TEST_F(Rules, AnEventLoginBonusPaysEachOfItsDaysOnce) {
    SignUp();
    // The tables come after SignUp, so the first Login below is day 1 for both cards. The second
    // card has no rewards and is there to drop out of the list when its term ends.
    Use<Master::EventLoginBonuses>({{{"RewardGroupId", 1}}, {{"RewardGroupId", 2}, {"EndAt", Now + Day}}});
    Use<Master::EventLoginBonusRewards>({
        {{"GroupId", 1}, {"Days", 1}, {"RewardItemId1", Gold}, {"RewardItemQuantity1", 1}},
        {{"GroupId", 1}, {"Days", 2}, {"RewardItemId4", Gold}, {"RewardItemQuantity4", 10}},
    });
    EXPECT_EQ(Login().User->Gold, 1);
    EXPECT_EQ(Login().UserEventLoginBonuses.Count(), 2);
    // The card counts days with a login, not days gone by, so after three days it is day 2 that
    // pays. Its reward sits in slot 4 alone, and the empty slots before it must not matter.
    Now += 3 * Day;
    EXPECT_EQ(Login().ReceiveEventLoginBonusIds.View(), std::vector{1});
    EXPECT_EQ(Login().UserEventLoginBonuses.Count(), 1);
    Now += Day;
    EXPECT_TRUE(Login().ReceiveEventLoginBonusIds.empty());
    EXPECT_EQ(Me().Gold, 11);
}

TEST_F(Rules, AFavouredAgentInThePartyRaisesEveryDropButGold) {
    SignUp();
    const std::string leader = std::to_string(Owned().UserVeyras.at(0)->VeyraId);
    // The bonus is in thousandths and goes to the leader's agent; 999 is not needed in the party.
    // Two stages drop one Token each, and 2 * 1.5 = 3 shows that the sum is raised. Gold stays at
    // 11.
    Use<Master::ChapterBuffs>({{{"ChapterId", 1}, {"BuffValue", 500}, {"VeyraIds", leader + ";999"}}});
    Use<Master::DropGroups>({{{"GroupId", 1}, {"Prob", 1000}, {"ItemId", Gold}, {"ItemQuantityMin", 5}},
                             {{"GroupId", 1}, {"Prob", 1000}, {"ItemId", Token}, {"ItemQuantityMin", 1}}});
    const auto result = Win();
    EXPECT_EQ(result.User->Gold, 11);
    EXPECT_EQ(result.UserItems.at(0)->ItemCount, 3);
}

TEST_F(Rules, AChaptersOpeningIsSeenAfterATryAndItsEndingAfterAWin) {
    Use<Master::Scenarios>({{{"GroupId", 1}, {"OrderId", 1}}, {{"GroupId", 1}, {"OrderId", 2}}});
    // With a single stage, ending stage 1 with Hp left is already a win, which is what the second
    // half of the story waits for.
    Use<Master::Stages>(
        {{{"ChapterId", 1}, {"StageNumber", 1}, {"WaveGroupId", "1"}, {"PreScenarioId", 1}, {"PostScenarioId", 2}}});
    const auto story = [&] { return Post<GetScenarioListResponse>("/home/get_scenario_list").UserScenarios; };
    SignUpAsNewPlayer();
    EXPECT_TRUE(story().empty());
    const auto id = Start().TransactionId;
    EXPECT_EQ(story().at(0)->MaxOrderId, 1);
    Finish(id, 1, {.Hp = 1});
    EXPECT_EQ(story().at(0)->MaxOrderId, 2);
}

TEST_F(Rules, TheBirthDateIsSetOnceAndItsLimitEndsWithAge) {
    SignUp();
    const auto born = [&](int year, int month, int day) {
        return CodeOf("/user/set_birth_date", SetBirthDateRequest{{}, year, month, day});
    };
    // 2011 was no leap year, and 16 January 2031 is still to come. Neither refusal uses up the one
    // chance to set the date. The player turns 20 the next day, and a limit of 0 then means that
    // there is none.
    EXPECT_EQ(born(2011, 2, 29), Code::InvalidArgument);
    EXPECT_EQ(born(2031, 1, 16), Code::InvalidArgument);
    EXPECT_EQ(born(2011, 1, 16), Code::Success);
    EXPECT_EQ(born(1990, 1, 16), Code::UserBirthDateAlreadySet);
    EXPECT_EQ(Login().AgePurchaseLimit, 20'000);
    Now += Day;
    EXPECT_EQ(Login().AgePurchaseLimit, 0);
}

TEST_F(Rules, SeasonPointsAreCappedByTheEnemiesThereWere) {
    Use<Master::Seasons>({{}});
    Use<Master::SeasonRewards>(
        {{{"SeasonId", 1}, {"Step", 1}, {"RequireKill", 8}}, {{"SeasonId", 1}, {"Step", 2}, {"RequireKill", 9}}});
    SignUp();
    // The plan has 8 enemies, so 9999 counts as 8. That reaches the first step and falls one short
    // of the second, which needs 9.
    Finish(Start().TransactionId, 3, {.Hp = 1, .DefeatEnemyCount = 9999});
    EXPECT_EQ(Home().UserSeason->Level, 1);
    EXPECT_TRUE(Home().BadgeSeasonBonus);
}

TEST_F(Rules, ListsRepeatTheMasterRowsThatAreInTerm) {
    Use<Master::Shops>({{{"Id", 2}, {"Type", 10}}});
    SignUp();
    const auto pack = Post<GetShopListResponse>("/shop/get_shop_list").ShopPacks.at(0);
    EXPECT_EQ(pack->Name, "daily");
    EXPECT_EQ(pack->NameResourceImage, "last");
    EXPECT_FALSE(pack->StartAt);
    const auto daily = Post<GetDailyPackListResponse>("/shop/get_daily_pack_list");
    // The start of the daily pack is served as the coming midnight, although the row itself has no
    // start.
    EXPECT_EQ(ToUnix(daily.DailyShopPacks.at(0)->StartAt), EndOfDay(Now));
    EXPECT_EQ(daily.UserShopPacks.at(0)->ShopPackId, 3);

    const auto events = Post<GetEventListResponse>("/event/get_event_list");
    EXPECT_EQ(ToUnix(events.EventQuests.at(0)->EndAt), EndOfDay(Now));
    EXPECT_EQ(events.UserEventChapters.at(0)->ChapterId, 3);
    // The pack's term was set to one day from construction, and the moment it ends is no longer
    // part of it.
    Now += Day;
    EXPECT_TRUE(Post<GetShopListResponse>("/shop/get_shop_list").ShopPacks.empty());
}

} // namespace
} // namespace Quor::LocalServer
