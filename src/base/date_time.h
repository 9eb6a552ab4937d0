#pragma once

#include <climits>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Quor {

/// A signed length of time in ticks of 100 ns.
class TimeSpan {
public:
    static constexpr std::int64_t TicksPerMillisecond = 10'000;
    static constexpr std::int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr std::int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr std::int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr std::int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(std::int64_t ticks) : _ticks(ticks) {}
    TimeSpan(int hours, int minutes, int seconds);

    /// These throw `std::out_of_range` for a length beyond that of the calendar.
    static TimeSpan FromDays(double days);
    static TimeSpan FromHours(double hours);
    static TimeSpan FromMinutes(double minutes);
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMilliseconds(double milliseconds);

    constexpr std::int64_t Ticks() const { return _ticks; }

    /// The components, each with the sign of the whole span.
    int Days() const { return static_cast<int>(_ticks / TicksPerDay); }
    int Hours() const { return static_cast<int>(_ticks % TicksPerDay / TicksPerHour); }
    int Minutes() const { return static_cast<int>(_ticks % TicksPerHour / TicksPerMinute); }
    int Seconds() const { return static_cast<int>(_ticks % TicksPerMinute / TicksPerSecond); }

    double TotalDays() const { return static_cast<double>(_ticks) / TicksPerDay; }
    double TotalHours() const { return static_cast<double>(_ticks) / TicksPerHour; }
    double TotalMinutes() const { return static_cast<double>(_ticks) / TicksPerMinute; }
    double TotalSeconds() const { return static_cast<double>(_ticks) / TicksPerSecond; }

    constexpr TimeSpan operator-() const { return TimeSpan(-_ticks); }
    constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(_ticks + other._ticks); }
    constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(_ticks - other._ticks); }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
    constexpr auto operator<=>(const TimeSpan&) const = default;

private:
    std::int64_t _ticks = 0;
};

enum class DateTimeKind { Unspecified, Utc, Local };

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// A calendar time in the years 1 to 9999, as ticks since 0001-01-01, marked with the zone it is read in.
///
/// Comparisons look at the ticks alone: bring both sides into one zone first. Leaving the calendar throws
/// `std::out_of_range`.
class DateTime {
public:
    constexpr DateTime() = default;
    explicit DateTime(std::int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified);
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             DateTimeKind kind = DateTimeKind::Unspecified);

    static DateTime MinValue() { return {}; }
    static DateTime MaxValue();
    static DateTime UnixEpoch();
    static DateTime FromUnixSeconds(std::int64_t seconds);
    static int DaysInMonth(int year, int month);

    /// The wall clock; see `SetWallClock`.
    static DateTime UtcNow();
    static DateTime Now();

    /// Reads ISO 8601, and also "/" in the date, a space for "T", and no time or no seconds. "Z" gives a UTC time, an
    /// offset gives the same instant in local time, and neither gives an unmarked time.
    static std::optional<DateTime> TryParse(std::string_view text);
    static DateTime Parse(std::string_view text);

    constexpr std::int64_t Ticks() const { return _ticks; }
    constexpr DateTimeKind Kind() const { return _kind; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    DayOfWeek Weekday() const;
    DateTime Date() const { return *this - TimeOfDay(); }
    TimeSpan TimeOfDay() const { return TimeSpan(_ticks % TimeSpan::TicksPerDay); }

    /// Keeps the day of the month, or takes the last day of a shorter month.
    DateTime AddMonths(int months) const;
    /// Keeps the time of day.
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    /// These three give the time after so much has passed, even if the clocks change meanwhile.
    DateTime AddHours(double hours) const { return After(TimeSpan::FromHours(hours)); }
    DateTime AddMinutes(double minutes) const { return After(TimeSpan::FromMinutes(minutes)); }
    DateTime AddSeconds(double seconds) const { return After(TimeSpan::FromSeconds(seconds)); }

    /// An unmarked time is taken to be in the other zone. The result stops at the ends of the calendar.
    DateTime ToLocalTime() const;
    DateTime ToUniversalTime() const;
    DateTime WithKind(DateTimeKind kind) const { return DateTime(_ticks, kind); }
    std::int64_t ToUnixSeconds() const;

    /// How far the device's zone is ahead of UTC at this time.
    TimeSpan LocalOffset() const;

    /// Replaces runs of y, M, d, H, h, m, s and f, as in "yyyy/MM/dd HH:mm"; the rest is copied.
    std::string ToString(std::string_view pattern = {}) const;

    /// "2024-05-01T09:30:00", seven digits of a fraction that is not zero, then "Z", the local offset or nothing.
    std::string ToIso8601() const;

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    /// Between two local times it counts the hours that pass, even if the clocks change meanwhile. Otherwise it looks
    /// at the ticks alone.
    TimeSpan operator-(DateTime other) const;
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    constexpr bool operator==(const DateTime& other) const { return _ticks == other._ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return _ticks <=> other._ticks; }

private:
    static constexpr int UnknownOffset = INT_MIN;

    DateTime After(TimeSpan span) const;

    std::int64_t _ticks = 0;
    DateTimeKind _kind = DateTimeKind::Unspecified;
    /// Kept from a conversion, because an hour is read twice when clocks are set back. Arithmetic forgets it.
    int _offsetInMinutes = UnknownOffset;
};

/// Gives the current time in UTC. It is called from any thread.
using WallClock = DateTime (*)();

/// Replaces the source of `DateTime::UtcNow` for the whole process; null restores the system's clock.
void SetWallClock(WallClock clock);

} // namespace Quor
