#pragma once

#include "base/date_time.h"

namespace Quor {

/// Works out what has piled up while the player was away.
// TODO(outgame/bonuses): the bonus itself. Until then it is never full.
class TimeBonusDialogModel {
public:
    /// The time at which the bonus stops growing.
    static DateTime CheckTimeBonusUpperLimit() { return DateTime::MaxValue(); }
};

} // namespace Quor
