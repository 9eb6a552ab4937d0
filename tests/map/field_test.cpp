#include "battle/map/gimmicks/change_map.h"
#include "battle/map/gimmicks/gimmick_object.h"
#include "battle/map/gimmicks/tipped_saw.h"
#include "battle/map/gimmicks/warp_floor.h"
#include "engine/scene/lookup.h"
#include "tests/support/battle_test.h"

namespace Quor {
namespace {

constexpr int Slime = 1001;

class FieldTest : public BattleTest {
protected:
    /// Defeats whoever shows until the stage is clear, and gives their number.
    static int ClearStage() {
        int defeated = 0;
        RunWithin(30, [&] {
            EXPECT_TRUE(Enemies().empty() || !FindComponent<ChangeMap>());
            for (const Ref<EnemyUnit>& enemy : Enemies()) {
                Defeat(enemy);
                ++defeated;
            }
            return Battle()->IsClearStage;
        });
        return defeated;
    }
};

TEST_F(FieldTest, ASawRunsItsRailAndHurts) {
    UseFloor(107);
    StartArena();
    const Ref<Node> saw = FindComponent<TippedSaw>()->GetNode();
    EXPECT_TRUE(RunWithin(5, [&] { return saw->Position().x > 3.9F; }));
    EXPECT_TRUE(RunWithin(5, [&] { return saw->Position().x < -3.9F; }));

    PlacePlayer(saw->Position().WithX(0));
    EXPECT_TRUE(RunWithin(3, [] { return ThePlayer()->HitPoint < ThePlayer()->MaxHitPoint; }));
    Shot("saw");
}

TEST_F(FieldTest, AWarpFloorSendsThePlayerOneWay) {
    UseFloor(109);
    StartArena();
    const auto pads = FindComponents<WarpFloor>();
    PlacePlayer(pads.at(1)->GetNode()->Position());
    Loop::RunSeconds(5);
    EXPECT_LT(Distance(PlayerPosition(), pads.at(0)->GetNode()->Position()), 0.1F);
    Shot("warp");
}

TEST_F(FieldTest, TheTargetsCallTheHiddenBossOnlyOnAClearedStage) {
    const auto touchTargets = [] {
        for (const Ref<GimmickObject>& target : FindComponents<GimmickObject>()) {
            PlacePlayer(target->GetNode()->Position());
            Loop::RunFrames(3);
        }
        PlacePlayer({0, 0, -6});
    };
    UseFloor(110);
    UseEnemies({Slime});
    StartBattle();
    Wake();
    touchTargets();
    ClearStage();
    EXPECT_FALSE(Battle()->IsRunGimmick);
    Loop::RunSeconds(1);
    Shot("wormhole");

    touchTargets();
    ASSERT_TRUE(RunWithin(6, [] { return !Enemies().empty(); }));
    EXPECT_FALSE(FindComponent<ChangeMap>());
    Defeat(Enemies().at(0));
    EXPECT_TRUE(RunWithin(6, [] { return static_cast<bool>(FindComponent<ChangeMap>()); }));
}

} // namespace
} // namespace Quor
