/*
 * Feeds one mission row with four missions in turn and checks its progress text, its reward text
 * and its reward box. The row is reused throughout, so values left over from the previous mission
 * would show up as wrong texts.
 */
#include "engine/assets/templates.h"
#include "outgame/achievements/achievement_list_content_view.h"
#include "protocol/models/achievement.h"
#include "protocol/schema/achievements.h"
#include "protocol/schema/item_packs.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using MissionRow = GameTest;

constexpr int Coins = 100003;
constexpr int Crystal = 100002;

TEST_F(MissionRow, ShowsWhatIsDoneAndWhatItPays) {
    const struct {
        TestTables::RowCells Cells;
        int Count;
        const char *Progress, *Reward;
    } cases[] = {
        {{{"TargetType", 1}, {"TargetValueA", 101}, {"RewardItemId1", Coins}, {"RewardItemQuantity1", 50}},
         1,
         "1/1",
         "x50"},
        {{{"TargetValueA", 10}, {"ItemPackGroupId", 7}}, 12, "12/10", "x3"},
        {{{"MissionType", 2}, {"TargetValueA", 2}, {"RewardItemId1", Coins}}, 0, "0/2", ""},
        {{{"TargetValueA", 5}, {"RewardItemId1", Coins}, {"RewardItemId2", Crystal}}, 4, "4/5", ""},
    };
    // The table rows carry no Id. The missions below ask for 1, 2, 3 and 4 in the order of the
    // cases, so the two orders must stay in step.
    std::vector<TestTables::RowCells> table;
    for (const auto& each : cases) {
        table.push_back(each.Cells);
        table.back().emplace("Description", "mission_clear_desert");
    }
    TestTables::Use<MasterData::Achievements>(table);
    // The second case names group 7 instead of a reward item, so its "x3" comes from this quantity
    // of 3.
    TestTables::Use<MasterData::ItemPacks>({{{"GroupId", 7}, {"ItemId", Coins}, {"QuantityMin", 3}}});

    const Ref<Node> shelf = Templates::Spawn("tests/ui/shelf")->FindDescendant("shelf");
    const auto row =
        Clone(Templates::Load("ui/missions/mission_row"), shelf)->GetComponent<AchievementListContentView>();
    Mission previous;
    for (int id = 0; const auto& each : cases) {
        const auto mission =
            Share(Models::UserAchievement{.AchievementId = ++id, .State = 2, .ConditionalCount = each.Count});
        row->Refresh(mission, row, [](Mission) {});
        Loop::RunFrames(1);
        EXPECT_EQ(TextOf("questItemProgressbarText"), each.Progress);
        EXPECT_EQ(TextOf("dailyQuestPointRewardText"), each.Reward);
        // The box belongs only to the last case, the one with two reward items, so a new case must
        // go before it.
        EXPECT_EQ(Inspection::Find("boxButton").has_value(), id == std::ssize(cases));
        EXPECT_TRUE(row->Comparison(mission));
        // There is no previous mission on the first pass. After that, the row must no longer match
        // the one it showed before.
        EXPECT_FALSE(previous && row->Comparison(previous));
        previous = mission;
    }
}

} // namespace
} // namespace Quor
