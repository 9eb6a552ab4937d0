/*
 * Plays whole battles and checks that the gold and items a battle reports at its end are what the
 * player's stores gained. A Course pairs a method that brings the battle to some moment with one
 * that ends it from there. The parameterized test runs the first, notes gold and items, runs the
 * second and compares the stores with the battle's own figures. So the first must leave a battle
 * running, and whatever was paid before the snapshot stays out of the sum. The last test checks a
 * win with a drop bonus in the same way.
 */
#include "battle/hud/encounters/npc.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/battle_rewards.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int Slime = 1001;
constexpr int Splitter = 1017;
constexpr int HiddenBossFloor = 110;
constexpr int Jester = 3;
constexpr int GoldId = 100003;

/// Whenever a battle ends, the player owns what the battle showed him.
class PaymentTest : public BattleTest {
public:
    // Two fights on one floor: the first runs until the stage counts as clear, then RunGimmick
    // must bring out new enemies. UseFloor has to come before Begin, which starts the battle.
    void MeetTheHiddenBoss() {
        UseFloor(HiddenBossFloor);
        Begin();
        Fight([] { return Battle()->IsClearStage; });
        Battle()->RunGimmick();
        ASSERT_TRUE(RunWithin(10, [] { return !Enemies().empty(); }));
    }

    void BeatTheHiddenBoss() {
        MeetTheHiddenBoss();
        Fight([] { return Battle()->IsStageCleared(); });
    }

    void LeaveTheSmallOnes() {
        UseEnemies({Splitter, Splitter, Splitter, Splitter, Splitter});
        Begin();
        // The list is copied first, so only the five that began the fight are defeated. More than
        // five enemies afterwards cannot be those same five, so the wait proves that others have
        // come.
        const std::vector<Ref<EnemyUnit>> large = Enemies();
        std::ranges::for_each(large, Defeat);
        ASSERT_TRUE(RunWithin(5, [] { return Enemies().size() > 5; }));
    }

    void LeaveTheVisitorInMidFight() {
        const auto stage = MasterUtility::GetTable<MasterData::Stages>().First(&MasterData::Stage::NpcId, Jester);
        const auto prize = [&] {
            const auto& plan = *GetDataStore<StageWavesDataStore>()->GetStageWave(stage.StageNumber());
            return MasterUtility::GetRoulette(plan.StageRouletteIds.at(0));
        };
        Scenario.Account.ActionPoint = 999;
        UseEnemies({Slime});
        // Restarts the battle until the roulette's gift is gold, the prize that a comparison of
        // gold can see. Each rejected battle is killed and its resume data deleted before the next
        // start, and prize looks the wave plan up anew on each call.
        for (StartBattle(stage.ChapterId()); prize().Gift() != GoldId; StartBattle(stage.ChapterId())) {
            KillBattle();
            LocalBattleSaveData::DeleteResumeData();
        }
        // Stages before the visitor's are ended without a fight. The number alone is not enough to
        // go on: the new stage must also have finished its initialization.
        while (Battle()->CurrentStage < stage.StageNumber()) {
            const int next = Battle()->CurrentStage + 1;
            Battle()->EndStage();
            ASSERT_TRUE(RunUntil([&] { return Battle()->CurrentStage == next && !Battle()->IninitializingStage; }));
        }
        EnterStage();
        RunUntilDone(Battle()->SpawnManager->SpawnNPC(MasterUtility::GetNpc(Jester), NpcAppearType::Stage, {}));
        // Two units short of the visitor on the z axis, so that steering up walks the player into
        // it. Time standing still tells that the meeting has begun.
        PlacePlayer(FindComponent<NPC>()->GetNode()->Position() - Vector3{0, 0, 2});
        Steer(Vector2::Up);
        ASSERT_TRUE(RunUntil([] { return Time::Scale() == 0; }));
        LetGo();
        Tap("stopButton");
        ASSERT_TRUE(RunUntil([] { return Inspection::Find("rewardAdButton").has_value(); }));
        Loop::RunFrames(20);
        PressBack();
        ASSERT_TRUE(RunUntil([] { return !Battle()->IsNPCEvent; }));
        EXPECT_EQ(Battle()->HitRouletteGoldValue, prize().GiftValue());
        PlacePlayer({0, 0, -6}); // Out of the way of the next visitor.
    }

    void Fall() {
        Battle()->ResurrectionTimes = 0;
        ThePlayer()->DieNow();
        ASSERT_TRUE(RunWithin(20, [] { return Inspection::Find("tapHint").has_value(); }));
        EXPECT_EQ(Battle()->BattleState, APIBattleState::Lose);
    }

    void Retreat() { EXPECT_TRUE(RunUntilDone(Battle()->RetreatBattle())); }

    /// Plays on from a running stage to the result.
    void Win() {
        // Each turn clears one stage and ends it. The stage number is taken before EndStage, so
        // the wait can tell a next stage, which must allow pausing, from the result screen with
        // its tapHint.
        while (!Inspection::Find("tapHint")) {
            const int stage = Battle()->CurrentStage;
            ASSERT_NO_FATAL_FAILURE(Fight([] { return Battle()->IsClearStage && !ThePlayer()->IsInAddExp; }));
            Battle()->EndStage();
            ASSERT_TRUE(RunWithin(60, [&] {
                if (Inspection::Find("user_rank_up_dialog")) {
                    PressBack();
                }
                return Battle()->CurrentStage > stage ? Battle()->CanPause : Inspection::Find("tapHint").has_value();
            }));
            if (Battle()->CurrentStage > stage) {
                EnterStage();
            }
        }
        EXPECT_EQ(Battle()->BattleState, APIBattleState::Win);
    }

protected:
    static int Gold() { return GetDataStore<UserDataStore>()->AllGold.Value(); }

    /// What the player holds of each item that piles up.
    static std::map<int, std::int64_t> Bag() {
        std::map<int, std::int64_t> bag;
        for (const auto& stack : GetDataStore<UserItemsDataStore>()->List) {
            bag[static_cast<int>(stack->ItemId)] = stack->ItemCount;
        }
        return bag;
    }

    // Loot that is missing from the bag is taken not to pile up and adds 0. With 2 of item 5
    // before, and loot of 3 of item 5 and 1 of item 9 that the bag lacks, expected becomes 5 of
    // item 5 and 0 of item 9, and erasing the zeros leaves only item 5.
    static void ExpectLootIn(std::map<int, std::int64_t> bag, const std::map<int, std::int64_t>& bagBefore) {
        auto expected = bagBefore;
        for (const auto& loot : {Battle()->ReceiveItems, Battle()->ReceiveClearRankBonusItems}) {
            for (const auto& item : loot) {
                expected[item->ItemId] += bag.contains(item->ItemId) ? item->ItemCount : 0;
            }
        }
        std::erase_if(expected, [](const auto& stack) { return stack.second == 0; });
        EXPECT_EQ(bag, expected);
    }

    void EnterStage() {
        if (RunWithin(1, QuorDialogUtility::IsOpen)) {
            Tap("detailBackgroundButton"); // The notice of the stage's elements.
            RunUntil([] { return !QuorDialogUtility::IsOpen(); });
        }
        Wake();
        PlacePlayer({0, 0, 0.5F});
    }

    void Begin(int chapterId = FirstChapter) {
        StartBattle(chapterId);
        EnterStage();
        ASSERT_TRUE(RunUntil([] { return !Enemies().empty(); }));
    }

    // Each pass heals the player, defeats whatever is there and takes the first skill card if it
    // can be tapped. A level-up stops time until a card is chosen, so without the tap the fight
    // would stand still.
    static void Fight(const std::function<bool()>& isDone) {
        ASSERT_TRUE(RunWithin(120, [&] {
            Heal();
            std::ranges::for_each(Enemies(), Defeat);
            if (Inspection::Find("skill1").value_or(Inspection::VisibleObject()).TapPoint) {
                Tap("skill1");
            }
            return isDone();
        }));
    }
};

// Reach and End are member pointers named outside the class, so the methods they take must be
// public in PaymentTest. IsStageCounted tells whether the battle's acquired gold includes the
// stage in which it ended.
struct Course {
    const char* Name;
    void (PaymentTest::*Reach)();
    void (PaymentTest::*End)();
    bool IsStageCounted;
};

class PaymentAtTheEndTest : public PaymentTest, public testing::WithParamInterface<Course> {};

TEST_P(PaymentAtTheEndTest, WhatIsShownIsPaid) {
    const Course& course = GetParam();
    ASSERT_NO_FATAL_FAILURE((this->*course.Reach)());
    const int goldBefore = Gold();
    const auto bagBefore = Bag();
    const int stage = Battle()->CurrentStage;
    // The totals are cumulative: with 300 up to stage 3 and 200 up to stage 2, stage 3 is worth
    // 100. Were the result 0, a gift that was not paid would go unnoticed, hence the assertion
    // below.
    const int ofStage = Battle()->GetTotalGoldToCurrentStage(stage) - Battle()->GetTotalGoldToCurrentStage(stage - 1);
    ASSERT_GT(ofStage, 0);
    ASSERT_NO_FATAL_FAILURE((this->*course.End)());
    // Whoever falls to what came of the last enemies is paid for their stage, though it was not counted.
    const int gift = course.IsStageCounted ? 0 : ofStage;
    EXPECT_EQ(Gold() - goldBefore, Battle()->GetAcquiredGoldValue() + gift);
    EXPECT_EQ(Battle()->GetAcquiredGoldValue() > 0, course.IsStageCounted);
    if (Battle()->ReceiveItems) { // A retreat has no result.
        ExpectLootIn(Bag(), bagBefore);
    }
}

using Test = PaymentTest;
INSTANTIATE_TEST_SUITE_P(
    Moments, PaymentAtTheEndTest,
    testing::Values(Course{"FallingToTheHiddenBoss", &Test::MeetTheHiddenBoss, &Test::Fall, true},
                    Course{"RetreatingFromTheHiddenBoss", &Test::MeetTheHiddenBoss, &Test::Retreat, true},
                    Course{"FallingAfterTheHiddenBoss", &Test::BeatTheHiddenBoss, &Test::Fall, true},
                    Course{"WinningAfterTheHiddenBoss", &Test::BeatTheHiddenBoss, &Test::Win, true},
                    Course{"FallingToTheSmallOnes", &Test::LeaveTheSmallOnes, &Test::Fall, false},
                    Course{"RetreatingFromTheSmallOnes", &Test::LeaveTheSmallOnes, &Test::Retreat, false},
                    Course{"WinningOverTheSmallOnes", &Test::LeaveTheSmallOnes, &Test::Win, true},
                    Course{"FallingAfterTheWheel", &Test::LeaveTheVisitorInMidFight, &Test::Fall, true},
                    Course{"RetreatingAfterTheWheel", &Test::LeaveTheVisitorInMidFight, &Test::Retreat, true},
                    Course{"WinningAfterTheWheel", &Test::LeaveTheVisitorInMidFight, &Test::Win, true}),
    [](const auto& info) { return std::string(info.param.Name); });

TEST_F(PaymentTest, AWinWithTwoFavouredAgentsPaysTheBonusThatTheResultShows) {
    constexpr int ChapterThatFavoursThem = 3001;
    Party = {10, 2};
    Begin(ChapterThatFavoursThem);
    const int goldBefore = Gold();
    ASSERT_NO_FATAL_FAILURE(Win());
    EXPECT_EQ(Gold() - goldBefore, Battle()->GetAcquiredGoldValue());
    EXPECT_EQ(TextOf("resultDropBonusCountText"), "x1.6");
    for (auto [itemId, count] : BattleRewards::DropsOfStages(GetDataStore<StageDropItemsDataStore>()->List, 3)) {
        const auto paid = Battle()->ReceiveItems.Find([&](const auto& item) { return item->ItemId == itemId; });
        // The bonus of 1.6 in whole numbers, multiplied before dividing: 7 drops give 112 / 10 =
        // 11. Gold is let through first, so its entry is not looked into here.
        EXPECT_TRUE(itemId == GoldId || paid->ItemCount == count * 16 / 10) << itemId;
    }
}

} // namespace
} // namespace Quor
