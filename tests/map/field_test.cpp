/*
 * Plays battles on replaced master tables and checks when enemies appear, when a stage counts as
 * clear and what the gimmicks on a floor do to the player. The fixture lays down a short chapter
 * first; a test then sets its own enemies, floor or constants before the stage that is to use them
 * begins. After that the test drives the game loop itself, by running frames or seconds or by
 * waiting for a condition with a time limit. Tables may also be swapped between two stages of one
 * battle, which is how some tests give the second stage other enemies than the first.
 */
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "battle/map/gimmicks/change_map.h"
#include "battle/map/gimmicks/gimmick_object.h"
#include "battle/map/gimmicks/tipped_saw.h"
#include "battle/map/gimmicks/warp_floor.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/game_constants.h"
#include "tests/support/battle_test.h"

#include <set>

namespace Quor {
namespace {

constexpr int Archer = 1002;
constexpr int SplittingSlime = 1017;

class FieldTest : public BattleTest {
protected:
    // One wave per stage is the default; a test that needs more calls UseStages again before the
    // stage in question starts.
    FieldTest() { UseStages(1); }

    /// Two stages without experience, so that no choice of skills stops the clock.
    static void UseStages(int waveTimes) {
        const auto stage = [&](int number) {
            return TestTables::RowCells{{"ChapterId", FirstChapter}, {"StageNumber", number},  {"EnemyGrade", 1},
                                        {"FloorGroupId", 101},       {"WaveTimes", waveTimes}, {"WaveInterval", 3000}};
        };
        // The second stage gives the wormhole somewhere to lead: tests wait for CurrentStage to
        // become 2.
        TestTables::Use<MasterData::Stages>({stage(1), stage(2)});
    }

    // Use replaces the table as a whole, so every row is copied and just the one with this key
    // gets the new value. A key that no row has leaves all values as they were.
    static void UseConstant(const std::string& key, int value) {
        std::vector<TestTables::RowCells> rows;
        for (const auto& row : MasterUtility::GetTable<MasterData::GameConstants>()) {
            rows.push_back(
                {{"TextKey", row.TextKey()}, {"Value", row.TextKey() == key ? std::to_string(value) : row.Value()}});
        }
        TestTables::Use<MasterData::GameConstants>(rows);
    }

    /// Defeats whoever shows until the stage is clear, and gives their number.
    static int ClearStage() {
        // The fight happens inside the condition that RunWithin keeps asking. Each Defeat is
        // counted, so the sum is right only while a defeated enemy is gone from Enemies() by the
        // next call.
        int defeated = 0;
        RunWithin(30, [&] {
            // The way out must not stand open while an enemy is on the field. This is checked at
            // each call, so it covers the gaps between waves and respawns too.
            EXPECT_TRUE(Enemies().empty() || !FindComponent<ChangeMap>());
            for (const Ref<EnemyUnit>& enemy : Enemies()) {
                Defeat(enemy);
                ++defeated;
            }
            return Battle()->IsClearStage;
        });
        // The number is returned even if the stage is not clear after 30 seconds, so callers
        // compare it with the number they expect.
        return defeated;
    }
};

TEST_F(FieldTest, EnemiesBeyondTheCapWaitTheirTurn) {
    UseConstant("limit_enemy_count", 5);
    // Eight enemies against a cap of five: five show at first, the other three follow as places
    // become free, and ClearStage counts 8 in all.
    UseEnemies(std::vector(8, Archer));
    StartBattle();
    Loop::RunSeconds(1);
    Shot("markers");
    EXPECT_TRUE(Enemies().empty());
    Wake();
    ASSERT_TRUE(RunUntil([] { return Battle()->IsShowEnemy(); }));
    EXPECT_EQ(Enemies().size(), 5U);
    EXPECT_EQ(ClearStage(), 8);
}

TEST_F(FieldTest, AnEnemyWithoutASpawnTimeStandsThereAtOnce) {
    StartBattle();
    EXPECT_TRUE(Enemies().empty());
    // The row names no spawn time, which is the case under test. It is the only row of the new
    // table and is asked for as character 1.
    TestTables::Use<MasterData::Characters>({{{"Model", "archer"}, {"BaseHp", 100}, {"IngameScale", 1000}}});
    UseEnemies({1});
    // Ends the first stage without a fight, so that the next one is set up from the tables just
    // replaced.
    Battle()->EndStage();
    ASSERT_TRUE(RunUntil([] { return Battle()->CurrentStage == 2 && Battle()->CanPause; }));
    // Wake is not called for this stage: the enemy has to be there as soon as the battle can be
    // paused.
    EXPECT_EQ(Enemies().size(), 1U);
}

TEST_F(FieldTest, WavesStartAtTheCentreLineAndFollowByCountDown) {
    UseEnemies({Archer});
    StartBattle();
    Wake();
    ClearStage();

    UseStages(2);
    // The store already holds the wave list of stage 2, so the second wave is put into that list
    // as well as into the table. Its first id is used again, which gives both waves the same
    // enemies.
    auto& plannedWaves = GetDataStore<StageWavesDataStore>()->GetStageWave(2)->WaveIds;
    // The braces copy the id first, so that the argument does not refer into the list while the
    // list grows.
    plannedWaves.push_back(int{plannedWaves.at(0)});
    // Standing on the wormhole is what takes the player to the next stage.
    PlacePlayer(FindComponent<ChangeMap>()->GetNode()->Position());
    ASSERT_TRUE(RunUntil([] { return Battle()->CurrentStage == 2 && !Battle()->IninitializingStage; }));
    Wake();
    // Time alone must not start the waves: four seconds after waking the field is still empty, and
    // the first enemy comes only once the player stands at the centre.
    Loop::RunSeconds(4);
    EXPECT_TRUE(Enemies().empty());

    PlacePlayer(Vector3::Zero);
    ASSERT_TRUE(RunWithin(2, [] { return Enemies().size() == 1; }));
    // With this much health the first enemy stays alive, so the second wave can only have come by
    // the countdown and not because the first was beaten.
    Enemies().at(0)->UnitStatus.Hp = 100'000;
    EXPECT_TRUE(RunWithin(8, [] { return Enemies().size() == 2; }));
    EXPECT_EQ(ClearStage(), 2);
}

TEST_F(FieldTest, AChainHoldsTheWormholeShut) {
    UseEnemies({SplittingSlime});
    StartBattle();
    Wake();
    // Read before the fight, while the whole chain is still to come. The stage then takes one
    // slime plus this many successors to clear.
    const int successors = Battle()->SpawnManager->CurrentRespawnEnemyCount();
    ASSERT_GT(successors, 1);
    EXPECT_EQ(ClearStage(), 1 + successors);

    // A set drops equal pairs, so its size shows that the original and each successor have a
    // GenerationId and ChildId pair of their own.
    std::set<std::pair<int, int>> identities;
    for (const LocalEnemyData& record : Battle()->SpawnManager->GetEnemyRecords()) {
        identities.emplace(record.GenerationId, record.ChildId);
    }
    EXPECT_EQ(std::ssize(identities), 1 + successors);
}

TEST_F(FieldTest, APuffOfAnArrivalEndsByItself) {
    StartBattle();
    // The effect hangs in the temporary area of its pool table while it plays, so the child count
    // shows it come and go.
    const Ref<Node> shown =
        BattlePoolManager::Instance()->GetPoolTable(PoolType::BulletModel)->Area(CacheArea::Temporary);
    const Task<> puff = SpawnManager::PlaySpawnEffect({});
    EXPECT_TRUE(RunUntil([&] { return shown->ChildCount() == 1; }));
    RunUntilDone(puff);
    EXPECT_EQ(shown->ChildCount(), 0);
}

TEST_F(FieldTest, ASawRunsItsRailAndHurts) {
    UseFloor(107);
    StartArena();
    const Ref<Node> saw = FindComponent<TippedSaw>()->GetNode();
    // Passing 3.9 and then -3.9 shows that the saw reaches both ends and turns round.
    EXPECT_TRUE(RunWithin(5, [&] { return saw->Position().x > 3.9F; }));
    EXPECT_TRUE(RunWithin(5, [&] { return saw->Position().x < -3.9F; }));

    // Puts the player in the middle of the rail, at the saw's own height and depth, so that the
    // saw has to pass through.
    PlacePlayer(saw->Position().WithX(0));
    EXPECT_TRUE(RunWithin(3, [] { return ThePlayer()->HitPoint < ThePlayer()->MaxHitPoint; }));
    Shot("saw");

    const Ref<Node> blade = FindNode("tippedSawModel");
    // Both values are copied before the clock stops, to compare with them afterwards: the saw must
    // keep its place while its blade goes on turning.
    const auto [position, turn] = std::pair(saw->Position(), blade->LocalRotation());
    Time::SetScale(0);
    Loop::RunFrames(5);
    EXPECT_EQ(saw->Position(), position);
    // Compares where the blade's right side points instead of the quaternions, since two different
    // quaternions can stand for the same turn.
    EXPECT_FALSE(Approximately(blade->LocalRotation() * Vector3::Right, turn * Vector3::Right))
        << "it turns in a pause";
}

TEST_F(FieldTest, AWarpFloorSendsThePlayerOneWay) {
    UseFloor(109);
    StartArena();
    const auto pads = FindComponents<WarpFloor>();
    // Five seconds leave time for a trip back as well. The player is still at the first pad then,
    // so that pad does not return him.
    PlacePlayer(pads.at(1)->GetNode()->Position());
    Loop::RunSeconds(5);
    EXPECT_LT(Distance(PlayerPosition(), pads.at(0)->GetNode()->Position()), 0.1F);
    Shot("warp");
}

TEST_F(FieldTest, TheTargetsCallTheHiddenBossOnlyOnAClearedStage) {
    // Stands on each target for three frames so that the touch is noticed, then moves away from
    // them all.
    const auto touchTargets = [] {
        for (const Ref<GimmickObject>& target : FindComponents<GimmickObject>()) {
            PlacePlayer(target->GetNode()->Position());
            Loop::RunFrames(3);
        }
        PlacePlayer({0, 0, -6});
    };
    UseFloor(110);
    UseEnemies({Archer});
    StartBattle();
    Wake();
    // Touched while the stage is not yet clear, the targets must do nothing, not even later:
    // IsRunGimmick is still false after the fight.
    touchTargets();
    ClearStage();
    EXPECT_FALSE(Battle()->IsRunGimmick);
    PlacePlayer({0, 0, 4});
    Loop::RunSeconds(2);
    Shot("wormhole");

    // The same touches after the fight call an enemy, and the wormhole goes away until that enemy
    // is beaten.
    touchTargets();
    ASSERT_TRUE(RunWithin(6, [] { return !Enemies().empty(); }));
    EXPECT_FALSE(FindComponent<ChangeMap>());

    // Taken once the boss is there. The time must not grow during the extra fight, not even
    // through a special attack.
    const std::int64_t clearTime = Battle()->GetClearTimeMilliSecond();
    // Keeps the boss alive through the special attack, so that it is still there to be defeated
    // below.
    Enemies().at(0)->UnitStatus.Hp = 1'000'000;
    ThePlayer()->SetLimitExp(1'000'000);
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    ASSERT_TRUE(RunUntil([] { return ThePlayer()->IsSpecialAttackProcess; }));
    ASSERT_TRUE(RunWithin(20, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    Loop::RunSeconds(0.5);
    EXPECT_EQ(Battle()->GetClearTimeMilliSecond(), clearTime);
    Defeat(Enemies().at(0));
    EXPECT_TRUE(RunWithin(6, [] { return static_cast<bool>(FindComponent<ChangeMap>()); }));
}

} // namespace
} // namespace Quor
