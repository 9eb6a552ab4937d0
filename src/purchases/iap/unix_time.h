#pragma once

#include "base/date_time.h"

namespace Quor::QuorIAP {

/// An instant in whole Unix seconds. Its date-times are marked UTC, but read as the clock of a zone that lies so many
/// minutes ahead of it.
template <int UtcOffsetMinutes>
class UnixTime {
public:
    UnixTime() = default;
    explicit UnixTime(std::int64_t second) : Second(second) {}
    /// Throws `std::invalid_argument` for a date-time that is not marked UTC.
    explicit UnixTime(DateTime dateTime);

    static TimeSpan GetBaseUtcOffset() { return TimeSpan::FromMinutes(UtcOffsetMinutes); }

    DateTime ToDateTime() const { return DateTime::FromUnixSeconds(Second) + GetBaseUtcOffset(); }
    std::int64_t ToInt64() const { return Second; }
    std::string ToString() const { return ToDateTime().ToString("yyyy/MM/dd-HH:mm:ss"); }
    std::int64_t ConvertToJson() const { return Second; }

    explicit operator DateTime() const { return ToDateTime(); }
    explicit operator std::int64_t() const { return Second; }
    std::int64_t operator-(UnixTime other) const { return Second - other.Second; }
    auto operator<=>(const UnixTime&) const = default;

    std::int64_t Second = 0;
};

std::int64_t SecondsOfZoneClock(DateTime dateTime, TimeSpan utcOffset);

template <int UtcOffsetMinutes>
UnixTime<UtcOffsetMinutes>::UnixTime(DateTime dateTime) : Second(SecondsOfZoneClock(dateTime, GetBaseUtcOffset())) {}

} // namespace Quor::QuorIAP

template <int UtcOffsetMinutes>
struct std::hash<Quor::QuorIAP::UnixTime<UtcOffsetMinutes>> {
    std::size_t operator()(Quor::QuorIAP::UnixTime<UtcOffsetMinutes> time) const noexcept {
        return std::hash<std::int64_t>()(time.Second);
    }
};
