#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "protocol/store_receipt.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr const char* Receive = "/season/receive_season_bonus";
constexpr const char* Unlock = "/season/unlock_season_step";
constexpr const char* BuyPass = "/season/purchase_battle_pass";
const ReceiveSeasonBonusRequest FirstFree{.SeasonRewardId = 101, .ReceiveTarget = 0};
const ReceiveSeasonBonusRequest FirstPaid{.SeasonRewardId = 101, .ReceiveTarget = 1};

class SeasonLadder : public ServerTest {
protected:
    void SignUpAsAdult() {
        SignUp();
        Post("/user/set_birth_date", SetBirthDateRequest{.BirthYear = 1990, .BirthMonth = 1, .BirthDay = 1});
    }

    PurchaseBattlePassRequest Order(const char* orderId, const char* product = "quor.passes.season") {
        const std::string receipt =
            Json::Serialize(StorePurchaseData{orderId, product, ObfuscatedAccountIdOf(Me().Id)});
        return {.Receipt = receipt, .Signature = StoreSignatureOf(receipt)};
    }

    GetUserSeasonInfoResponse Info() { return Post<GetUserSeasonInfoResponse>("/season/get_user_season_info"); }
};

TEST_F(SeasonLadder, EachLaneOfAReachedStepPaysOnceUntilTheNextRound) {
    SignUpAsAdult();
    EXPECT_EQ(CodeOf(Receive, FirstFree), Code::SeasonCannotStepUp);
    Post(Unlock);
    EXPECT_EQ(CodeOf(Receive, FirstPaid), Code::SeasonCannotStepUp);
    Post(BuyPass, Order("a"));
    EXPECT_EQ(CodeOf(Receive, ReceiveSeasonBonusRequest{.SeasonRewardId = 101, .ReceiveTarget = 2}),
              Code::SeasonCannotStepUp);

    const User before = Me();
    for (const auto& lane : {FirstPaid, FirstPaid, FirstFree, FirstFree, FirstPaid}) {
        Post(Receive, lane);
    }
    EXPECT_EQ(Me().Gold - before.Gold, 500);
    EXPECT_EQ(Me().FreeCrystal - before.FreeCrystal, 100);
    EXPECT_EQ(Info().UserSeasonRewards.at(0)->ReceiveState, 2);

    Now += 31 * Day;
    const auto next = Info();
    EXPECT_EQ(next.UserSeason->Level + next.UserSeason->BattlePassId + *next.UserSeason->DefeatEnemyCount, 0);
    EXPECT_TRUE(next.UserSeasonRewards.empty());
}

TEST_F(SeasonLadder, WhatWasReachedAndNotClaimedIsPaidWithTheTurnOfTheMonth) {
    SignUpAsAdult();
    Post(Unlock);
    Post(BuyPass, Order("a"));
    Post(Receive, FirstFree);
    const User before = Me();
    EXPECT_FALSE(Login().IsReceiveEventAchievementReward);

    Now += 31 * Day;
    const auto told = Login();
    EXPECT_TRUE(told.IsReceiveEventAchievementReward);
    EXPECT_EQ(told.User->FreeCrystal - before.FreeCrystal, 100);
    EXPECT_EQ(told.User->Gold, before.Gold);
    EXPECT_FALSE(Login().IsReceiveEventAchievementReward);
}

TEST_F(SeasonLadder, ASeasonThatDoesNotComeRoundPaysAtItsEndToo) {
    Use<MasterData::Seasons>({{{"StartAt", Now - Day}, {"EndAt", Now + Day}}});
    SignUp();
    Post(Unlock);
    EXPECT_FALSE(Login().IsReceiveEventAchievementReward);
    const auto gold = Me().Gold;

    Now += 2 * Day;
    EXPECT_TRUE(Login().IsReceiveEventAchievementReward);
    EXPECT_EQ(Me().Gold - gold, 500);
    EXPECT_FALSE(Login().IsReceiveEventAchievementReward);
}

TEST_F(SeasonLadder, AStepCostsFreeCrystalsFirstAndTheLadderEnds) {
    const auto step = [](int number, int cost) {
        return TestTables::RowCells{
            {"SeasonId", 1}, {"Step", number}, {"RequireKill", number * 10}, {"ForceStepupCost", cost}};
    };
    Scenario.Account.Items = {{.ItemId = LocalAppConst::ItemId::Crystal, .ItemCount = 50}};
    Use<MasterData::SeasonRewards>({step(1, 320), step(2, 31)});
    SignUp();

    const auto reply = Post<UnlockSeasonStepResponse>(Unlock);
    EXPECT_EQ(reply.User->FreeCrystal, 0);
    EXPECT_EQ(reply.User->Crystal, 30);
    EXPECT_EQ(reply.UserSeason->DefeatEnemyCount, 10);
    EXPECT_EQ(CodeOf(Unlock), Code::UserShortenParameter);
    EXPECT_EQ(Info().UserSeason->Level, 1);

    Use<MasterData::SeasonRewards>({step(1, 320)});
    EXPECT_EQ(CodeOf(Unlock), Code::SeasonCannotStepUp);
    Use<MasterData::Seasons>({});
    EXPECT_EQ(CodeOf(Unlock), Code::SeasonNotOpen);
}

TEST_F(SeasonLadder, OnePassIsSoldAtItsTierWithinItsSale) {
    Use<MasterData::Seasons>(
        {{{"PassPrice", 101}, {"PassPurchaseStartAt", Now + Hour}, {"PassPurchaseEndAt", Now + Day}}});
    SignUpAsAdult();
    EXPECT_EQ(CodeOf(BuyPass, Order("a")), Code::CantPurchaseItem);
    Now += 2 * Hour;
    EXPECT_EQ(CodeOf(BuyPass, Order("b", "quor.crystals.pouch")), Code::CantPurchaseItem);
    EXPECT_NE(Post<PurchaseBattlePassResponse>(BuyPass, Order("a")).UserSeason->BattlePassId, 0);
    EXPECT_EQ(Post<PurchaseBattlePassResponse>(BuyPass, Order("c")).PurchaseStates[0]->State,
              static_cast<int>(PurchaseResponceState::OldReceipt));
    Now += Day;
    EXPECT_EQ(CodeOf(BuyPass, Order("a")), Code::Success) << "a repeat is answered after the sale too";
}

TEST_F(ServerTest, AnEarlierWinnersTimeBonusStartsAtTheNextLogin) {
    Scenario.Account.ClearedChapters = {101};
    UseConstants({});
    SignUp();
    EXPECT_FALSE(Me().TimeBonusReceivedAt);
    UseConstants({{"time_bonus_unlock_chapter_id", 101}});
    EXPECT_TRUE(Login().User->TimeBonusReceivedAt);
}

} // namespace
} // namespace Quor::LocalServer
