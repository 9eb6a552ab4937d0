/*
 * Lets units make their moves and measures the path they take. Spawn writes a one-row characters
 * table from a move type, a pattern and a few columns, and spawns the unit from it. Follow waits
 * until the unit is moving, then samples its position until it leaves the Move state or time runs
 * out, and returns the sums as a Trip. Most tests check such a trip; the others watch facing,
 * obstacles or hiding, or drive a mover directly.
 */
#include "battle/ai/moves/ai_unit_move_rush.h"
#include "tests/ai/ai_test.h"

namespace Quor {
namespace {

using AIUnitConst::MovePattern;
using AIUnitConst::MoveType;

/// What a unit did during one move.
struct Trip {
    Vector3 Start;
    Vector3 End;
    // Sum of the horizontal steps, so a winding path is longer than the distance from Start to
    // End.
    float Length = 0;
    // Includes height, unlike Length. The two are equal only for a move made in one level step.
    float LongestStep = 0;
    float Peak = 0;
    bool WasHidden = false;
    // Set once a single step changes both x and z.
    bool WentDiagonally = false;
    bool LeftTheMap = false;
    /// How much nearer to the player it got.
    float Gain = 0;
};

class MoveTest : public AiTest {
protected:
    static constexpr int CharacterId = 1;

    void SetUp() override {
        StartOpenArena();
        DisarmPlayer();
    }

    /// A mole with these columns, and a weapon that is never ready unless the row says otherwise.
    static Ref<EnemyUnit> Spawn(MoveType type, MovePattern pattern, TestTables::RowCells row = {}) {
        constexpr int SlowWeapon = 10151;
        // Inserting doesn't replace columns that are already there, so those passed in win over
        // these defaults. Distances and speeds are in thousandths: 2000 is 2 units, or 2 units a
        // second.
        row.insert({{"Id", CharacterId},
                    {"Model", "mole"},
                    {"BaseHp", 100},
                    {"HpGradeGrowth", 40},
                    {"IngameScale", 1000},
                    {"Weapon1", SlowWeapon},
                    {"MoveType", static_cast<int>(type)},
                    {"MovePattern", static_cast<int>(pattern)},
                    {"MoveSpeed", 2000},
                    {"MoveDistanceMin", 2000},
                    {"MoveDistanceMax", 2900},
                    {"MoveIntervalMin", 200},
                    {"MoveIntervalMax", 200}});
        TestTables::Use<MasterData::Characters>({row});
        return SpawnEnemy(CharacterId, {1, 0, 2});
    }

    static void PlaceRock(Vector3 position, float width) {
        const Ref<Node> rock = Node::Create("rock");
        // Units avoid rocks by layer, so without this one the box would not count as an obstacle.
        rock->SetLayer(Layers::Index(BattleLayers::Obstacle));
        rock->SetPosition(position);
        rock->AddComponent<BoxCollider>()->SetSize({width, 3, width});
    }

    static Trip Follow(Ref<EnemyUnit> enemy, double seconds = 10) {
        // Start must be taken once the move has begun, so that standing about beforehand isn't
        // measured.
        EXPECT_TRUE(Reaches(enemy, State::Move));
        const MapEdges map = BattleManager::GetMapSizePosition();
        Trip trip{.Start = enemy->GetNode()->Position(), .End = enemy->GetNode()->Position()};
        // The result is ignored on purpose: when time runs out, the trip covers what was seen so
        // far. The hop and the ball tests use this.
        RunWithin(seconds, [&] {
            const Vector3 position = enemy->GetNode()->Position();
            // The exchange stores the new position in End and hands back the previous one, which
            // gives the step of this frame.
            const Vector3 step = position - std::exchange(trip.End, position);
            trip.Length += step.WithY(0).Length();
            trip.LongestStep = std::max(trip.LongestStep, step.Length());
            trip.Peak = std::max(trip.Peak, position.y);
            trip.WasHidden |= enemy->IsHide();
            trip.WentDiagonally |= step.x != 0 && step.z != 0;
            // Comparing absolute values with the right and top edges covers all four sides, as the
            // map is centred on the origin.
            trip.LeftTheMap |= std::abs(position.x) > map.Right || std::abs(position.z) > map.Top;
            // The state is tested after the position is recorded, so the step of the frame in
            // which the move ends still counts.
            return enemy->GetState() != State::Move;
        });
        // Measured against the player's starting place, so a test that moves the player can't use
        // Gain.
        trip.Gain = Distance(trip.Start, PlayerPlace) - Distance(trip.End, PlayerPlace);
        return trip;
    }
};

TEST_F(MoveTest, AWalkFollowsItsPatternForTheWholeUnitsOfItsLongestMove) {
    struct Case {
        MovePattern Pattern;
        float LeastGain;
        float MostGain;
    };
    // The longest move is 2.9 units, of which 2 whole ones count. A straight approach therefore
    // gains about 2, leaving gains nothing, and a random walk may end anywhere between.
    for (const Case& test : {Case{MovePattern::Approach, 1.9F, 2.1F}, Case{MovePattern::Beside, 1.9F, 2.1F},
                             Case{MovePattern::Leave, -2.1F, 0}, Case{MovePattern::Random, -2.1F, 2.1F}}) {
        SCOPED_TRACE(static_cast<int>(test.Pattern));
        const Ref<EnemyUnit> enemy = Spawn(MoveType::Path, test.Pattern);
        const Trip trip = Follow(enemy);
        EXPECT_NEAR(trip.Length, 2, 0.1);
        EXPECT_GT(trip.Gain, test.LeastGain);
        EXPECT_LT(trip.Gain, test.MostGain);
        Defeat(enemy);
    }
}

TEST_F(MoveTest, AnApproachEndsAtTheDistanceThatTheUnitKeeps) {
    // Equal bounds of 4000 leave a single distance to keep, 4 units, so the end point can be
    // checked closely.
    const Trip trip = Follow(
        Spawn(MoveType::Path, MovePattern::Approach, {{"SustainDistanceMin", 4000}, {"SustainDistanceMax", 4000}}));
    EXPECT_NEAR(Distance(trip.End, PlayerPlace), 4, 0.05);
}

TEST_F(MoveTest, AFourDirectionWalkerKeepsToTheAxes) {
    const Trip trip = Follow(Spawn(MoveType::Path, MovePattern::Approach, {{"MoveDirection", 1}}));
    EXPECT_FALSE(trip.WentDiagonally);
    // Walking along the axes is a detour, so less is gained than the 1.9 expected of a straight
    // approach.
    EXPECT_GT(trip.Gain, 1.5F);
}

TEST_F(MoveTest, AHopFliesAnArcAndLandsEvenIfASpecialMoveCutsItShort) {
    const Ref<EnemyUnit> enemy = Spawn(MoveType::Jump, MovePattern::Approach, {{"ValA", 3000}, {"MoveSpeed", 1000}});
    const Trip trip = Follow(enemy);
    EXPECT_NEAR(trip.Peak, 2.25, 0.01);
    EXPECT_EQ(trip.End.y, 0);
    EXPECT_GT(trip.Gain, 1.9F);

    // Half a second is too short for the hop, so this second one is left in mid-air. The special
    // move has to bring the unit down, or it would stay hanging at that height.
    ASSERT_GT(Follow(enemy, 0.5).End.y, 1);
    PlaySpecialMove();
    EXPECT_EQ(enemy->GetNode()->Position().y, 0);
}

TEST_F(MoveTest, AWarpCoversItsWayInOneFrame) {
    const Trip trip = Follow(Spawn(MoveType::Warp, MovePattern::Leave));
    EXPECT_GT(trip.LongestStep, 1.9F);
    // Exact equality holds only if no other frame moved the unit, not even slightly.
    EXPECT_EQ(trip.LongestStep, trip.Length);
    EXPECT_LT(trip.Gain, 0);
}

TEST_F(MoveTest, AUnitAppearsStandsAndWalksFacingAsItsRowSays) {
    constexpr int Up = 2;
    constexpr int Left = 4;
    constexpr int ToItsTarget = 5;
    const auto isFacing = [](Ref<EnemyUnit> unit, Vector3 direction) {
        // The direction is flattened to the ground, so a difference in height can't spoil the
        // angle.
        return Angle(unit->GetNode()->Forward(), direction.WithY(0)) < 1;
    };
    const Ref<EnemyUnit> arrived = Spawn(MoveType::Stay, MovePattern::Approach, {{"PopupHeading", ToItsTarget}});
    // Checked without running a frame here: the unit has to face the player as it appears, not
    // turn afterwards.
    EXPECT_TRUE(isFacing(arrived, PlayerPlace - arrived->GetNode()->Position()));

    const Ref<EnemyUnit> standing = Spawn(MoveType::Stay, MovePattern::Approach, {{"StandHeading", Left}});
    EXPECT_TRUE(RunWithin(2, [&] { return isFacing(standing, Vector3::Left); }));

    // Both headings contradict the way the unit goes. The first faces up while it walks down
    // towards the player, and the second faces the player while it walks away.
    const Ref<EnemyUnit> walking = Spawn(MoveType::Path, MovePattern::Approach, {{"MoveHeading", Up}});
    const Ref<EnemyUnit> leaving = Spawn(MoveType::Path, MovePattern::Leave, {{"MoveHeading", ToItsTarget}});
    ASSERT_TRUE(Reaches(walking, State::Move) && Reaches(leaving, State::Move));
    Loop::RunFrames(2);
    EXPECT_TRUE(isFacing(walking, Vector3::Forward));
    EXPECT_TRUE(isFacing(leaving, PlayerPlace - leaving->GetNode()->Position()));
}

TEST_F(MoveTest, ARootedUnitNeverMoves) {
    // Reaches has to fail here, so the test watches the full 3 seconds.
    EXPECT_FALSE(Reaches(Spawn(MoveType::Stay, MovePattern::Approach), State::Move, 3));
}

TEST_F(MoveTest, AShieldBearerThatTurnsSlowlyDoesNotWalkIntoARock) {
    constexpr int Turtle = 1014;
    const Ref<EnemyUnit> enemy = SpawnEnemy(Turtle, {1, 0, 4});
    const Ref<Node> body = enemy->GetNode();
    // The rock lies on the straight line to the player, 1.5 units ahead, so the turtle has to turn
    // in time to get round it.
    PlaceRock(MoveTowards(body->Position(), PlayerPlace, 1.5F), 1);

    EXPECT_FALSE(
        RunWithin(8, [&] { return BattleManager::IsOverlapObstacle(body->Position(), enemy->CapsuleColliderInfo); }));
}

TEST_F(MoveTest, AShieldBearerFitsBetweenRocksThatStandOneCellApart) {
    constexpr int Turtle = 1014;
    const Ref<Node> body = SpawnEnemy(Turtle, {0, 0, 4})->GetNode();
    // Rocks 1 wide at x -1 and 1 leave a gap from -0.5 to 0.5. Their near side is at z 1.5, so a
    // body below 1.4 has come past them.
    PlaceRock({-1, 0, 2}, 1);
    PlaceRock({1, 0, 2}, 1);
    EXPECT_TRUE(RunWithin(8, [&] { return body->Position().z < 1.4F; }));
}

TEST_F(MoveTest, ADiverSurfacesWithOrWithoutStopTests) {
    // Spawn keeps the columns given here, so a Weapon1 of 0 replaces the slow weapon.
    const TestTables::RowCells rows[] = {{}, {{"Weapon1", 0}}, {{"IsContinueMove", 1}}};
    for (const TestTables::RowCells& row : rows) {
        const Ref<EnemyUnit> enemy = Spawn(MoveType::Dive, MovePattern::Random, row);
        const Trip trip = Follow(enemy);
        EXPECT_TRUE(trip.WasHidden);
        EXPECT_GT(trip.Length, 1.9F);
        // Follow returns in the frame in which the move ends, so the diver must be visible again
        // by then, not some time later.
        EXPECT_EQ(enemy->GetState(), State::Stay);
        EXPECT_FALSE(enemy->IsHide());
        Defeat(enemy);
    }
}

TEST_F(MoveTest, ADiverWhoseMoveEndsBelowARockDigsOnToFreeGround) {
    // Its goal is 2.9 away, but the stop tests count whole units.
    const Ref<EnemyUnit> enemy = Spawn(MoveType::Dive, MovePattern::Approach, {{"MoveDistanceMin", 2900}});
    PlaceRock(MoveTowards(enemy->GetNode()->Position(), PlayerPlace, 2), 0.3F);

    const Trip trip = Follow(enemy);
    EXPECT_GT(trip.Length, 2);
    EXPECT_FALSE(enemy->IsHide());
    EXPECT_FALSE(BattleManager::IsOverlapObstacle(trip.End, enemy->CapsuleColliderInfo));
}

TEST_F(MoveTest, ADiverCannotBeHitBelowAndGetsOverSpecialMoves) {
    const Ref<EnemyUnit> enemy = Spawn(MoveType::Dive, MovePattern::Random);
    // The first special move interrupts the diver on its way down, the second while it is below.
    // It must get through both and surface again.
    ASSERT_TRUE(RunUntil([&] { return enemy->IsHideAnimPlay; }));
    PlaySpecialMove();
    ASSERT_TRUE(RunUntil([&] { return enemy->IsHide(); }));
    EXPECT_EQ(enemy->Damage({.DamageValue = 10}), 0);
    Loop::RunSeconds(0.3);
    Shot("Diver_below");
    PlaySpecialMove();
    EXPECT_TRUE(RunUntil([&] { return !enemy->IsHide(); }));
}

TEST_F(MoveTest, ABallKeepsBouncingInsideTheMap) {
    for (const int isFly : {0, 1}) {
        const Ref<EnemyUnit> enemy =
            Spawn(MoveType::Reflect, MovePattern::Random,
                  {{"IsContinueMove", 1}, {"IsFly", isFly}, {"ValA", 50}, {"ValB", 50}, {"MoveSpeed", 4000}});
        const Trip trip = Follow(enemy, 20);
        // At 4 units a second, 20 seconds give 80 units. Little may be lost at the bounces, and
        // leaving the Move state early would end the trip short of 75.
        EXPECT_GT(trip.Length, 75) << isFly;
        EXPECT_FALSE(trip.LeftTheMap) << isFly;
        Defeat(enemy);
    }
}

TEST_F(MoveTest, ARushMoverAlsoServesAsAUnitsOwn) {
    // A unit that stays put has no move of its own to interfere with the mover under test.
    const Ref<EnemyUnit> enemy = Spawn(MoveType::Stay, MovePattern::Approach);
    const Ref<Node> body = enemy->GetNode();
    const float distance = Distance(body->Position(), PlayerPlace);
    const auto mover = New<AIUnitMoveRush>();
    mover->Initialize(enemy);
    mover->StartMove();
    EXPECT_TRUE(RunWithin(5, [&] {
        // The mover isn't attached to the unit's own updates, so the test has to update it in each
        // frame.
        mover->Update();
        return mover->IsStopped();
    }));
    EXPECT_NEAR(distance - Distance(body->Position(), PlayerPlace), 2, 0.1);

    const Ref<Node> stand = mover->CreateMoveTestObject();
    // The test object is made once and then reused, so a second call returns the same node.
    EXPECT_EQ(mover->CreateMoveTestObject(), stand);
    EXPECT_EQ(stand->GetComponent<CapsuleCollider>()->Radius(), enemy->HitRadius);
}

/// Opens the stop test that familiars have and no mover uses.
class FamiliarStop final : public IAIUnitMove {
public:
    using IAIUnitMove::IsChangeStayStateForFamiliar;
};

TEST_F(MoveTest, AFamiliarsMoveCanEndBesideThePlayer) {
    const Ref<EnemyUnit> unit = Spawn(MoveType::Stay, MovePattern::Approach);
    const auto mover = New<FamiliarStop>();
    mover->Initialize(unit);
    // The question also has an effect: when the answer is yes, it stops the mover. With the player
    // far away it must leave the mover running, so IsStopped is checked after both calls.
    EXPECT_FALSE(mover->IsChangeStayStateForFamiliar());
    EXPECT_FALSE(mover->IsStopped());
    PlacePlayer(unit->GetNode()->Position() + Vector3::Right);
    EXPECT_TRUE(mover->IsChangeStayStateForFamiliar());
    EXPECT_TRUE(mover->IsStopped());
}

// Uses the plain fixture because the floor has to be chosen before the arena starts, and MoveTest
// already opens one in SetUp.
TEST_F(AiTest, TheRostersBallDoesNotGetStuckAmongRocksAndWater) {
    constexpr int FloorWithObstacles = 104;
    UseFloor(FloorWithObstacles);
    StartArena();
    DisarmPlayer();
    const Ref<Node> ball = SpawnEnemy(1012, {0, 0, -2})->GetNode();
    // A minute is split into stretches of 5 seconds, so a ball that gets stuck late isn't excused
    // by the distance it covered before.
    for (int stretch = 0; stretch < 12; ++stretch) {
        Heal();
        float length = 0;
        Vector3 last = ball->Position();
        RunWithin(5, [&] {
            length += Distance(ball->Position(), std::exchange(last, ball->Position()));
            // Never satisfied, so the stretch runs its full time.
            return false;
        });
        EXPECT_GT(length, 8) << "in stretch " << stretch;
    }
}

} // namespace
} // namespace Quor
