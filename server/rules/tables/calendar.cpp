/*
 * Converts between Unix seconds and local dates, finds where days, weeks and months begin, and
 * manages stocks that refill over time. A missing date counts as time 0. A Stock works out its
 * count from the time at which it will be full.
 */
#include "server/rules/tables/calendar.h"

#include "protocol/recovery.h"
#include "server/refusal.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

constexpr int DaysInWeek = 7;

DateTime MondayOf(UnixTime time) {
    const DateTime day = ToDate(time).Date();
    const int sinceMonday = static_cast<int>(day.Weekday()) - static_cast<int>(DayOfWeek::Monday);
    // Adding 7 keeps the remainder from going negative. If Sunday is 0 and Monday 1, Sunday gives
    // -1, then 6 days back.
    return day.AddDays(-((sinceMonday + DaysInWeek) % DaysInWeek));
}

} // namespace

DateTime ToDate(UnixTime time) {
    return DateTime::FromUnixSeconds(time).ToLocalTime();
}

UnixTime ToUnix(const std::optional<DateTime>& date) {
    return date ? date->ToUnixSeconds() : 0;
}

UnixTime StartOfDay(UnixTime time) {
    return ToUnix(ToDate(time).Date());
}

UnixTime EndOfDay(UnixTime time) {
    return ToUnix(ToDate(time).Date().AddDays(1));
}

UnixTime StartOfWeek(UnixTime time) {
    return ToUnix(MondayOf(time));
}

UnixTime EndOfWeek(UnixTime time) {
    return ToUnix(MondayOf(time).AddDays(DaysInWeek));
}

UnixTime StartOfMonth(UnixTime time) {
    const DateTime day = ToDate(time).Date();
    // On the 17th this goes back 16 days, to the 1st.
    return ToUnix(day.AddDays(1 - day.Day()));
}

bool IsInTerm(UnixTime now, UnixTime start, UnixTime end) {
    // Two zeros mean no term at all. The bounds themselves lie outside it.
    return (start == 0 && end == 0) || (start < now && now < end);
}

void Stock::Bound(UnixTime now, std::optional<DateTime>& fullAt) const {
    // An empty stock needs Capacity intervals to fill, so no later time makes sense.
    if (const UnixTime latest = now + Capacity * Interval; ToUnix(fullAt) > latest) {
        fullAt = ToDate(latest);
    }
}

int Stock::CountAt(UnixTime now, const std::optional<DateTime>& fullAt) const {
    // Without an interval the stock never runs down, and the division is avoided.
    if (Interval <= 0) {
        return Capacity;
    }
    const auto secondsLeft = static_cast<double>(ToUnix(fullAt) - now);
    return std::max(0, RecoveredCount(secondsLeft, static_cast<double>(Interval), Capacity));
}

void Stock::TakeOne(UnixTime now, std::optional<DateTime>& fullAt, int refusal) const {
    Require(CountAt(now, fullAt) > 0, refusal);
    // A full stock starts from now, a partly used one from its full time. With an interval of 100
    // at time 1000, a full time of 900 becomes 1100, and the next take makes it 1200.
    fullAt = ToDate(std::max(now, ToUnix(fullAt)) + Interval);
}

} // namespace Quor::LocalServer
