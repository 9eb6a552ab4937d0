/*
 * Does the arithmetic of `TimeSpan` and `DateTime` on a 64-bit count of ticks and converts between
 * ticks, calendar fields, Unix seconds and the device's zone. Calendar fields go through the day
 * count of `std::chrono`, and zone offsets come from `localtime_r`. The `DateTime` constructors
 * defined here check their range, so results outside the years 1 to 9999 throw, while zone
 * conversions are clamped beforehand. The current time comes from a clock that can be replaced for
 * the whole process.
 */
#include "base/date_time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <stdexcept>

namespace Quor {
namespace {

namespace chrono = std::chrono;

constexpr int LastYear = 9999;
constexpr int MonthsPerYear = 12;
constexpr int DaysPerWeek = 7;
// Days from 0001-01-01 to 1970-01-01, and below from 0001-01-01 to the end of 9999. `MaxTicks` is
// the last tick of 9999-12-31.
constexpr std::int64_t DaysBeforeUnixEpoch = 719'162;
constexpr std::int64_t DaysInCalendar = 3'652'059;
constexpr std::int64_t UnixEpochTicks = DaysBeforeUnixEpoch * TimeSpan::TicksPerDay;
constexpr std::int64_t MaxTicks = DaysInCalendar * TimeSpan::TicksPerDay - 1;

// Atomic, because `UtcNow` may read it on one thread while another replaces it.
std::atomic<WallClock> replacedClock = nullptr;

void RequireInCalendar(bool condition) {
    if (!condition) {
        throw std::out_of_range("a date or time is outside the calendar");
    }
}

/// The whole units are scaled as integers, so that a count of seconds stays exact however large it is.
TimeSpan SpanOf(double count, std::int64_t ticksPerUnit) {
    const auto unit = static_cast<double>(ticksPerUnit);
    // Must come before the cast, which is undefined for a number that `int64_t` cannot hold. NaN
    // fails the comparison and throws as well.
    RequireInCalendar(std::abs(count) * unit <= static_cast<double>(MaxTicks));
    // 1.5 seconds are 1 * 10,000,000 ticks plus 0.5 * 10,000,000, rounded, so 15,000,000. For a
    // negative count both parts are negative.
    const double whole = std::trunc(count);
    return TimeSpan(static_cast<std::int64_t>(whole) * ticksPerUnit + std::llround((count - whole) * unit));
}

chrono::year_month MonthOf(int year, int month) {
    RequireInCalendar(year >= 1 && year <= LastYear && month >= 1 && month <= MonthsPerYear);
    return chrono::year(year) / month;
}

chrono::year_month_day CalendarDay(std::int64_t ticks) {
    return chrono::sys_days(chrono::days(ticks / TimeSpan::TicksPerDay - DaysBeforeUnixEpoch));
}

// Both sides are cut to whole seconds before the subtraction. Half a second before 1970 thus gives
// -1; subtracting first would round it towards zero.
std::int64_t SecondsSinceEpoch(std::int64_t ticks) {
    return ticks / TimeSpan::TicksPerSecond - UnixEpochTicks / TimeSpan::TicksPerSecond;
}

TimeSpan ZoneOffsetAt(std::int64_t utcTicks) {
    const std::time_t instant = SecondsSinceEpoch(utcTicks);
    std::tm local{};
    localtime_r(&instant, &local);
    // Offsets from before standard time have seconds, which ISO 8601 cannot carry.
    return TimeSpan(local.tm_gmtoff * TimeSpan::TicksPerSecond / TimeSpan::TicksPerMinute * TimeSpan::TicksPerMinute);
}

// Clamping keeps a time near either end of the calendar from throwing just because the zone moves
// it across.
DateTime Shifted(std::int64_t ticks, TimeSpan offset, DateTimeKind kind) {
    return DateTime(std::clamp<std::int64_t>(ticks + offset.Ticks(), 0, MaxTicks), kind);
}

DateTime SystemTime() {
    using Tick = chrono::duration<std::int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;
    const auto elapsed = chrono::duration_cast<Tick>(chrono::system_clock::now().time_since_epoch());
    return DateTime::UnixEpoch() + TimeSpan(elapsed.count());
}

} // namespace

// The parts need not be in their usual ranges: 90 minutes give 1:30. The `DateTime` constructor
// below relies on this to detect bad fields.
TimeSpan::TimeSpan(int hours, int minutes, int seconds)
    : TimeSpan(FromHours(hours) + FromMinutes(minutes) + FromSeconds(seconds)) {}

TimeSpan TimeSpan::FromDays(double days) {
    return SpanOf(days, TicksPerDay);
}

TimeSpan TimeSpan::FromHours(double hours) {
    return SpanOf(hours, TicksPerHour);
}

TimeSpan TimeSpan::FromMinutes(double minutes) {
    return SpanOf(minutes, TicksPerMinute);
}

TimeSpan TimeSpan::FromSeconds(double seconds) {
    return SpanOf(seconds, TicksPerSecond);
}

TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
    return SpanOf(milliseconds, TicksPerMillisecond);
}

DateTime::DateTime(std::int64_t ticks, DateTimeKind kind) : _ticks(ticks), _kind(kind) {
    RequireInCalendar(ticks >= 0 && ticks <= MaxTicks);
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) : _kind(kind) {
    RequireInCalendar(day >= 1 && day <= DaysInMonth(year, month));
    const TimeSpan time(hour, minute, second);
    // The span carries excess into the next unit, so a field that comes back changed was out of
    // range: minute 75 returns as 15, and hour 24 as 0. Hour -1 would come back unchanged, hence
    // the test of the sign.
    RequireInCalendar(time >= TimeSpan() && time.Hours() == hour && time.Minutes() == minute &&
                      time.Seconds() == second);
    // Negative before 1970: 0001-01-01 is day -719,162, which brings the sum to zero ticks.
    const std::int64_t unixDay = chrono::sys_days(MonthOf(year, month) / day).time_since_epoch().count();
    _ticks = UnixEpochTicks + unixDay * TimeSpan::TicksPerDay + time.Ticks();
}

DateTime DateTime::MaxValue() {
    return DateTime(MaxTicks);
}

DateTime DateTime::UnixEpoch() {
    return DateTime(UnixEpochTicks, DateTimeKind::Utc);
}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    // Seconds within the calendar are far below 2^53, so the conversion to `double` is exact.
    return UnixEpoch().AddSeconds(static_cast<double>(seconds));
}

int DateTime::DaysInMonth(int year, int month) {
    return static_cast<int>(static_cast<unsigned>((MonthOf(year, month) / chrono::last).day()));
}

DateTime DateTime::UtcNow() {
    // Read once, so that a change to null between the test and the call does no harm.
    const WallClock clock = replacedClock;
    return clock != nullptr ? clock() : SystemTime();
}

DateTime DateTime::Now() {
    return UtcNow().ToLocalTime();
}

int DateTime::Year() const {
    return static_cast<int>(CalendarDay(_ticks).year());
}

int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(CalendarDay(_ticks).month()));
}

int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(CalendarDay(_ticks).day()));
}

DayOfWeek DateTime::Weekday() const {
    // The calendar begins on a Monday.
    return static_cast<DayOfWeek>((_ticks / TimeSpan::TicksPerDay + 1) % DaysPerWeek);
}

DateTime DateTime::AddMonths(int months) const {
    // Counts months from zero, with January as 0. For 2024-01-31 plus one month, 24,289 gives year
    // 2024 and remainder 1, so February, and the day becomes 29. A result before year 1 or after
    // 9999 throws in `DaysInMonth`.
    const std::int64_t monthIndex = std::int64_t{Year()} * MonthsPerYear + (Month() - 1) + months;
    const auto year = static_cast<int>(monthIndex / MonthsPerYear);
    const auto month = static_cast<int>(monthIndex % MonthsPerYear) + 1;
    return DateTime(year, month, std::min(Day(), DaysInMonth(year, month))).WithKind(_kind) + TimeOfDay();
}

DateTime DateTime::ToLocalTime() const {
    if (_kind == DateTimeKind::Local) {
        return *this;
    }
    const TimeSpan offset = ZoneOffsetAt(_ticks);
    DateTime local = Shifted(_ticks, offset, DateTimeKind::Local);
    // Set last, since the constructor leaves the offset unknown. With it, `ToUniversalTime` finds
    // the way back even from an hour that occurs twice.
    local._offsetInMinutes = static_cast<int>(offset.Ticks() / TimeSpan::TicksPerMinute);
    return local;
}

DateTime DateTime::ToUniversalTime() const {
    return _kind == DateTimeKind::Utc ? *this : Shifted(_ticks, -LocalOffset(), DateTimeKind::Utc);
}

std::int64_t DateTime::ToUnixSeconds() const {
    return SecondsSinceEpoch(ToUniversalTime()._ticks);
}

TimeSpan DateTime::LocalOffset() const {
    if (_offsetInMinutes != UnknownOffset) {
        return TimeSpan(_offsetInMinutes * TimeSpan::TicksPerMinute);
    }
    // For a local time this reads the local ticks as if they were UTC, so near a clock change the
    // offset may be that of the wrong side.
    const TimeSpan estimate = ZoneOffsetAt(_ticks);
    if (_kind == DateTimeKind::Utc) {
        return estimate;
    }
    // If a zone goes from +1 to +2 at 01:00 UTC, local 01:30 is first looked up at 01:30 UTC and
    // gives +2. The second look, at 23:30 UTC the day before, gives the right +1.
    const TimeSpan offset = ZoneOffsetAt(_ticks - estimate.Ticks());
    // Only for a time that a clock change skips do the two differ: the smaller one puts it after the change.
    return std::min(offset, ZoneOffsetAt(_ticks - offset.Ticks()));
}

DateTime DateTime::operator+(TimeSpan span) const {
    // Keeps the sum below from overflowing. A very negative span needs no such test, as the ticks
    // are not negative and the constructor rejects a sum below zero.
    RequireInCalendar(span.Ticks() <= MaxTicks);
    return DateTime(_ticks + span.Ticks(), _kind);
}

TimeSpan DateTime::operator-(DateTime other) const {
    if (_kind == DateTimeKind::Local && other._kind == DateTimeKind::Local) {
        // Local times on either side of a clock change have different offsets, so their ticks are
        // comparable only in UTC.
        return TimeSpan(ToUniversalTime()._ticks - other.ToUniversalTime()._ticks);
    }
    return TimeSpan(_ticks - other._ticks);
}

DateTime DateTime::After(TimeSpan span) const {
    return _kind == DateTimeKind::Local ? (ToUniversalTime() + span).ToLocalTime() : *this + span;
}

void SetWallClock(WallClock clock) {
    replacedClock = clock;
}

} // namespace Quor
