#pragma once

#include "base/date_time.h"

#include <cstdint>

namespace Quor {

/// The server's clock: the time of a reply plus the unscaled time since. It runs on while the game is paused.
///
/// It speaks local time, as replies do once they are read. Seconds are Unix seconds.
class ServerDateTime {
public:
    /// Starts from the device's clock.
    ServerDateTime();
    explicit ServerDateTime(DateTime serverTime);

    DateTime Now() const;
    /// As the reply gave it, without the time since.
    DateTime ReplyTime() const { return _dateTime; }
    DateTime ToLoaclDateTime(std::int64_t seconds) const;

    /// Whether now is before or after the given time.
    bool IsBefore(DateTime time) const;
    bool IsBefore(std::int64_t seconds) const;
    bool IsAfter(DateTime time) const;
    bool IsAfter(std::int64_t seconds) const;

    /// Neither end belongs to the term.
    bool IsInTerm(DateTime from, DateTime to) const;
    bool IsInTerm(std::int64_t from, std::int64_t to) const;

    bool operator==(const ServerDateTime&) const = default;

private:
    DateTime _dateTime;
    double _time;
};

} // namespace Quor
