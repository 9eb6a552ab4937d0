/*
 * Checks an event's voting rules: which mood each side's speaker shows for a share of the votes,
 * and what is said about the next count. The current time is passed in, so no clock is involved.
 */
#include "outgame/events/vote_rules.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using Vote = GameTest;
using enum LocalAppConst::VeyraDialogue;

TEST_F(Vote, ASideLeadsFromTheThresholdOn) {
    // 3 of 5 votes is a rate of 0.6, which just reaches the threshold; at 41 to 59 neither side
    // does.
    const struct {
        int Left;
        int Right;
        LocalAppConst::VeyraDialogue LeftSays;
        LocalAppConst::VeyraDialogue RightSays;
    } cases[] = {{0, 0, Normal, Normal}, {3, 2, Win, Lose}, {2, 3, Lose, Win}, {41, 59, Normal, Normal}};
    for (const auto& each : cases) {
        const float rate = GetVoteRate(each.Left, each.Right);
        EXPECT_EQ(GetVoteMood(true, rate, 0.6F), each.LeftSays) << rate;
        EXPECT_EQ(GetVoteMood(false, rate, 0.6F), each.RightSays) << rate;
    }
}

TEST_F(Vote, TheTimeOfTheNextCountIsToldUntilNoneIsLeft) {
    // Counts come daily at 12:00, so on 2 January at 14:00 the next one would fall after the end
    // at midnight.
    const VoteSchedule schedule{TimeSpan(12, 0, 0), TimeSpan::FromDays(1), DateTime(2031, 1, 3)};
    const std::pair<DateTime, std::string> cases[] = {
        {{2031, 1, 1, 11, 30}, "Next count in 30m"},
        {{2031, 1, 1, 11, 59, 30}, "Next count in a moment"},
        {{2031, 1, 1, 12, 0, 30}, "Counting the votes..."},
        {{2031, 1, 1, 12, 1, 1}, "Next count in 23h 58m"},
        {{2031, 1, 2, 14}, "No more counts come before the event ends."},
    };
    for (const auto& [now, text] : cases) {
        EXPECT_EQ(schedule.TextAt(now), text);
    }
    EXPECT_EQ(schedule.UntilRefresh({2031, 1, 1, 12, 1}), TimeSpan());
}

} // namespace
} // namespace Quor
