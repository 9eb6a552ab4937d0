#pragma once

#include "base/date_time.h"

namespace Quor::LocalServer {

/// The rules count time in Unix seconds, as the master tables do. Days and weeks turn at local midnight.
using UnixTime = std::int64_t;

constexpr UnixTime Minute = 60;
constexpr UnixTime Hour = 60 * Minute;
constexpr UnixTime Day = 24 * Hour;

/// Local time, which goes on the wire with its offset.
DateTime ToDate(UnixTime time);
/// An absent date counts as long ago.
UnixTime ToUnix(const std::optional<DateTime>& date);

UnixTime StartOfDay(UnixTime time);
UnixTime EndOfDay(UnixTime time);
/// Weeks begin on Monday.
UnixTime StartOfWeek(UnixTime time);
UnixTime EndOfWeek(UnixTime time);
UnixTime StartOfMonth(UnixTime time);

/// Both ends are excluded, and a term from 0 to 0 is always open.
bool IsInTerm(UnixTime now, UnixTime start, UnixTime end);

/// Something that refills one unit at a time and is stored as the moment when it will be full again.
struct Stock {
    int Capacity = 0;
    UnixTime Interval = 0;

    /// Puts `fullAt` no further away than for an empty stock.
    void Bound(UnixTime now, std::optional<DateTime>& fullAt) const;

    int CountAt(UnixTime now, const std::optional<DateTime>& fullAt) const;

    /// Refuses the request with `refusal` when the stock is empty.
    void TakeOne(UnixTime now, std::optional<DateTime>& fullAt, int refusal) const;
};

} // namespace Quor::LocalServer
