#include "battle/hud/encounters/npc.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/battle_rewards.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"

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
        for (StartBattle(stage.ChapterId()); prize().Gift() != GoldId; StartBattle(stage.ChapterId())) {
            KillBattle();
            LocalBattleSaveData::DeleteResumeData();
        }
        while (Battle()->CurrentStage < stage.StageNumber()) {
            const int next = Battle()->CurrentStage + 1;
            Battle()->EndStage();
            ASSERT_TRUE(RunUntil([&] { return Battle()->CurrentStage == next && !Battle()->IninitializingStage; }));
        }
        if (RunWithin(1, QuorDialogUtility::IsOpen)) {
            Tap("detailBackgroundButton"); // The notice of the stage's elements.
            RunUntil([] { return !QuorDialogUtility::IsOpen(); });
        }
        Wake();
        RunUntilDone(Battle()->SpawnManager->SpawnNPC(MasterUtility::GetNpc(Jester), NpcAppearType::Stage, {}));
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
    }

    static void Fall() {
        Battle()->ResurrectionTimes = 0;
        ThePlayer()->DieNow();
        ASSERT_TRUE(RunWithin(20, [] { return Inspection::Find("tapHint").has_value(); }));
        EXPECT_EQ(Battle()->BattleState, APIBattleState::Lose);
    }

    static void Retreat() { EXPECT_TRUE(RunUntilDone(Battle()->RetreatBattle())); }

protected:
    static int Gold() { return GetDataStore<UserDataStore>()->AllGold.Value(); }

    void Begin(int chapterId = FirstChapter) {
        StartBattle(chapterId);
        Wake();
        PlacePlayer({0, 0, 0.5F});
        ASSERT_TRUE(RunUntil([] { return !Enemies().empty(); }));
    }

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

struct Course {
    const char* Name;
    void (PaymentTest::*Reach)();
    void (*End)();
    bool IsStagePaid;
};

class PaymentAtTheEndTest : public PaymentTest, public testing::WithParamInterface<Course> {};

TEST_P(PaymentAtTheEndTest, TheGoldShownIsTheGoldPaid) {
    const Course& course = GetParam();
    ASSERT_NO_FATAL_FAILURE((this->*course.Reach)());
    const int goldBefore = Gold();
    const int stage = Battle()->CurrentStage;
    const int ofStage = Battle()->GetTotalGoldToCurrentStage(stage) - Battle()->GetTotalGoldToCurrentStage(stage - 1);
    ASSERT_GT(ofStage, 0);
    ASSERT_NO_FATAL_FAILURE(course.End());
    EXPECT_EQ(Gold() - goldBefore, Battle()->GetAcquiredGoldValue());
    EXPECT_EQ(Battle()->GetAcquiredGoldValue() > 0, course.IsStagePaid);
}

INSTANTIATE_TEST_SUITE_P(
    Moments, PaymentAtTheEndTest,
    testing::Values(Course{"FallingToTheHiddenBoss", &PaymentTest::MeetTheHiddenBoss, PaymentTest::Fall, true},
                    Course{"RetreatingFromTheHiddenBoss", &PaymentTest::MeetTheHiddenBoss, PaymentTest::Retreat, true},
                    Course{"FallingAfterTheHiddenBoss", &PaymentTest::BeatTheHiddenBoss, PaymentTest::Fall, true},
                    Course{"FallingToTheSmallOnes", &PaymentTest::LeaveTheSmallOnes, PaymentTest::Fall, false},
                    Course{"RetreatingFromTheSmallOnes", &PaymentTest::LeaveTheSmallOnes, PaymentTest::Retreat, false},
                    Course{"FallingAfterTheWheel", &PaymentTest::LeaveTheVisitorInMidFight, PaymentTest::Fall, true},
                    Course{"RetreatingAfterTheWheel", &PaymentTest::LeaveTheVisitorInMidFight, PaymentTest::Retreat,
                           true}),
    [](const auto& info) { return std::string(info.param.Name); });

TEST_F(PaymentTest, AWinWithTwoFavouredAgentsPaysTheBonusThatTheResultShows) {
    constexpr int ChapterThatFavoursThem = 3001;
    Party = {10, 2};
    StartBattle(ChapterThatFavoursThem);
    const int goldBefore = Gold();
    while (!Inspection::Find("tapHint")) {
        const int stage = Battle()->CurrentStage;
        Wake();
        PlacePlayer({0, 0, 0.5F});
        ASSERT_NO_FATAL_FAILURE(Fight([] { return Battle()->IsClearStage; }));
        Battle()->EndStage();
        ASSERT_TRUE(RunWithin(60, [&] {
            if (Inspection::Find("user_rank_up_dialog")) {
                PressBack();
            }
            return Battle()->CurrentStage > stage ? Battle()->CanPause : Inspection::Find("tapHint").has_value();
        }));
    }
    EXPECT_EQ(Gold() - goldBefore, Battle()->GetAcquiredGoldValue());
    EXPECT_EQ(TextOf("resultDropBonusCountText"), "x1.6");
    for (auto [itemId, count] : BattleRewards::DropsOfStages(GetDataStore<StageDropItemsDataStore>()->List, 3)) {
        const auto paid = Battle()->ReceiveItems.Find([&](const auto& item) { return item->ItemId == itemId; });
        EXPECT_TRUE(itemId == GoldId || paid->ItemCount == count * 16 / 10) << itemId;
    }
}

} // namespace
} // namespace Quor
