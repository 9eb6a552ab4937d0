/*
 * Checks the rules that decide how many enemies follow a defeated one, which enemy drops what and
 * where summoned enemies may stand. No battle runs here: each test fills small tables or passes
 * plain values, asks the rule object directly and compares the answer with numbers worked out by
 * hand.
 */
#include "battle/map/spawning/respawn_table.h"
#include "battle/map/spawning/stage_drop_table.h"
#include "battle/map/spawning/summon_positions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/waves.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

#include <algorithm>

namespace Quor {
namespace {

class SpawnRulesTest : public EngineTest {
protected:
    SpawnRulesTest() { TestTables::UsePacked(); }
};

TEST_F(SpawnRulesTest, AChainMultipliesAndEndsWhereItWouldRepeat) {
    // Rows are addressed by their position, so character 1 turns into two of 2, each of those into
    // three of 3, and 3 would lead back to 1.
    TestTables::Use<MasterData::Characters>({
        {{"RespawnCharacter", 2}, {"RespawnNum", 2}},
        {{"RespawnCharacter", 3}, {"RespawnNum", 3}, {"BaseHp", 100}},
        {{"RespawnCharacter", 1}, {"RespawnNum", 5}, {"BaseHp", 10}},
    });
    const MasterData::Character root = MasterUtility::GetCharacter(1);
    RespawnTable table;
    // Has to come before the questions below, which are answered from the chain it follows.
    table.CheckRespawnData(root);
    // Two of character 2 and 2 * 3 = 6 of character 3 make 8. The step back to 1 is not taken, so
    // its 5 does not count.
    EXPECT_EQ(table.GetRespawnCount(root, 1, false), 2 + 2 * 3);
    // With true the health of the successors is added up instead: 200 + 60 = 260.
    EXPECT_EQ(table.GetRespawnCount(root, 1, true), 2 * 100 + 6 * 10);
    EXPECT_EQ(table.GetRespawnCharacterId(1, 2), 3);
    // The third step would repeat character 1, and 0 stands for no successor.
    EXPECT_EQ(table.GetRespawnCharacterId(1, 3), 0);
}

TEST_F(SpawnRulesTest, GoldIsSharedAndItemsGoRound) {
    using Drops = std::vector<StageDropTable::Drop>;
    const int gold = MasterUtility::GetConstInt("gold_item_id");
    TestTables::Use<MasterData::Waves>({{{"CharacterId1", 7}, {"CharacterId3", 7}}, {{"Mode", 1}}});
    StageDropTable table;

    table.Reset({1}, {{gold, 10}});
    // Gold is split among all three enemies, and what does not divide evenly goes to the first: 10
    // becomes 4, 3 and 3.
    EXPECT_EQ(table.Deal(1, {7, 7, 8}), (std::vector<Drops>{{{gold, 4}}, {{gold, 3}}, {{gold, 3}}}));

    table.Reset({1}, Drops(4, {5, 1}));
    // Items are dealt in turn, but only to characters that the wave's row names: the two sevens
    // get two each and 8 gets none.
    EXPECT_EQ(table.Deal(1, {7, 8, 7}), (std::vector<Drops>{Drops(2, {5, 1}), {}, Drops(2, {5, 1})}));

    table.Reset({2}, {{gold, 10}});
    EXPECT_TRUE(table.Deal(2, {}).empty());
}

TEST_F(SpawnRulesTest, SummonsKeepToTheirKindOfPlace) {
    using enum SummonPositions::Kind;
    struct Case {
        SummonPositions::Kind Kind;
        int Count;
        bool (*Holds)(Vector3);
    };
    const Case cases[] = {
        {Corners, 2, [](Vector3 place) { return place.x == 4 && std::abs(place.z) == 6; }},
        {AroundTarget, 9, [](Vector3 place) { return Distance(place, {4, 0, 5}) <= 1 && place.x <= 4; }},
        {BeforeSummoner, 9, [](Vector3 place) { return place.z >= 0 && place.Length() <= 2; }},
        {BehindSummoner, 9, [](Vector3 place) { return place.z <= 0 && place.Length() <= 2; }},
        {SummonPositions::Kind{6}, 0, nullptr},
    };
    for (const Case& summons : cases) {
        // The target is at the right edge, x = 4, so about half of its surroundings are out of
        // bounds. Its height of 3 is dropped.
        const SummonPositions positions{summons.Kind, {6, 4, -6, -4}, {}, Vector3::Forward, 2, {4, 3, 5}, 1};
        // The filter refuses the left half, which leaves two of the four corners. The other kinds
        // still give all nine, so refused places are drawn again.
        const std::vector<Vector3> places = positions.Draw(9, [](Vector3 place) { return place.x >= 0; });
        EXPECT_EQ(std::ssize(places), summons.Count);
        EXPECT_TRUE(std::ranges::all_of(places, summons.Holds));
    }
}

} // namespace
} // namespace Quor
