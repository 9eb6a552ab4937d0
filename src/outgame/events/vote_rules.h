#pragma once

#include "base/date_time.h"
#include "protocol/local_app_const.h"

#include <optional>

namespace Quor {

/// The right side's share of the votes, to two places.
float GetVoteRate(int leftVotes, int rightVotes);

/// What a side says about how it stands. `threshold` is the share that counts as a lead.
LocalAppConst::VeyraDialogue GetVoteMood(bool isLeft, float rightRate, float threshold);

/// When the votes are counted. The new totals are fetched a minute after each count.
struct VoteSchedule {
    /// None when the vote ends first.
    std::optional<TimeSpan> UntilRefresh(DateTime now) const;
    std::string TextAt(DateTime now) const;

    /// A time of day.
    TimeSpan CycleStart;
    TimeSpan Cycle;
    DateTime EndAt;
};

} // namespace Quor
