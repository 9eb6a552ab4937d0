/*
 * Runs a clock from one known moment: the constructor pairs that moment with a reading of the
 * realtime counter, and Now adds what the counter has gained since. Every comparison goes through
 * Now, and the overloads for Unix seconds convert before they compare.
 */
#include "persistence/server_date_time.h"

#include "engine/loop/time.h"

namespace Quor {

ServerDateTime::ServerDateTime() : ServerDateTime(DateTime::Now()) {}

ServerDateTime::ServerDateTime(DateTime serverTime) : _dateTime(serverTime), _time(Time::Realtime()) {}

DateTime ServerDateTime::Now() const {
    // A time of 12:00:00 taken when the counter read 50 gives 12:00:10 once it reads 60.
    return _dateTime.AddSeconds(Time::Realtime() - _time);
}

DateTime ServerDateTime::ToLoaclDateTime(std::int64_t seconds) const {
    return DateTime::FromUnixSeconds(seconds).ToLocalTime();
}

bool ServerDateTime::IsBefore(DateTime time) const {
    // Both sides become universal time, so values of different kinds compare as moments. At the
    // exact moment itself, neither IsBefore nor IsAfter holds.
    return Now().ToUniversalTime() < time.ToUniversalTime();
}

bool ServerDateTime::IsBefore(std::int64_t seconds) const {
    return IsBefore(ToLoaclDateTime(seconds));
}

bool ServerDateTime::IsAfter(DateTime time) const {
    return Now().ToUniversalTime() > time.ToUniversalTime();
}

bool ServerDateTime::IsAfter(std::int64_t seconds) const {
    return IsAfter(ToLoaclDateTime(seconds));
}

bool ServerDateTime::IsInTerm(DateTime from, DateTime to) const {
    return IsAfter(from) && IsBefore(to);
}

bool ServerDateTime::IsInTerm(std::int64_t from, std::int64_t to) const {
    return IsAfter(from) && IsBefore(to);
}

} // namespace Quor
