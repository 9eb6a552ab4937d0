/*
 * Works out the vote's figures and texts from plain values, without touching the dialog or the
 * stores. GetVoteMood takes the share that GetVoteRate gives, and TextAt builds on UntilRefresh.
 */
#include "outgame/events/vote_rules.h"

#include "framework/utility/date_time_utility.h"
#include "framework/utility/math_utility.h"
#include "rules/text/text_manager.h"

#include <cmath>

namespace Quor {

using LocalAppConst::VeyraDialogue;

namespace {

constexpr int RateDecimals = 2;
constexpr TimeSpan CountingTime(TimeSpan::TicksPerMinute);

} // namespace

float GetVoteRate(int leftVotes, int rightVotes) {
    // Converted before adding, so large counts can't overflow an int and the division keeps its
    // fraction: 1 left and 2 right give 0.67.
    const float total = static_cast<float>(leftVotes) + static_cast<float>(rightVotes);
    return total == 0 ? 0.5F : MathUtility::CalculateRoundHalfUp(static_cast<float>(rightVotes) / total, RateDecimals);
}

VeyraDialogue GetVoteMood(bool isLeft, float rightRate, float threshold) {
    // In whole thousandths, so that a share exactly on the threshold counts for either side.
    const long rate = std::lround(rightRate * LocalAppConst::ThousandthRate);
    const long lead = std::lround(threshold * LocalAppConst::ThousandthRate);
    // With a threshold of 0.6 the left leads up to a right share of 0.4, the right from 0.6, and
    // between them both sides are Normal.
    const bool isLeftAhead = rate <= LocalAppConst::ThousandthRate - lead;
    if (!isLeftAhead && rate < lead) {
        return VeyraDialogue::Normal;
    }
    return isLeft == isLeftAhead ? VeyraDialogue::Win : VeyraDialogue::Lose;
}

std::optional<TimeSpan> VoteSchedule::UntilRefresh(DateTime now) const {
    // Fractions of a second are dropped, so the result is exactly zero for a whole second. With a
    // count at 12:00, 11:30 gives 31 minutes.
    const TimeSpan untilTodays = CycleStart + CountingTime - TimeSpan(now.Hour(), now.Minute(), now.Second());
    if (untilTodays >= TimeSpan()) {
        return untilTodays;
    }
    return (EndAt - now).TotalDays() < 1 ? std::nullopt : std::optional(untilTodays + Cycle);
}

std::string VoteSchedule::TextAt(DateTime now) const {
    const std::optional<TimeSpan> remaining = UntilRefresh(now);
    if (!remaining) {
        return TextManager::Get("vote_event_end_time_text");
    }
    // For that count, 11:59:30 shows the on-time text and 12:00:20 the aggregating one.
    const TimeSpan untilCount = *remaining - CountingTime;
    if (untilCount < TimeSpan()) {
        return TextManager::Get("vote_event_aggregating_text");
    }
    return TextManager::Get("vote_next_update_time_text") +
           (untilCount.TotalMinutes() < 1 ? TextManager::Get("vote_event_update_ontime_text")
                                          : DateTimeUtility::GetRemainingTimeForHour(untilCount) +
                                                DateTimeUtility::GetRemainingTimeForMinutes(untilCount));
}

} // namespace Quor
