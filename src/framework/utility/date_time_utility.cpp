/*
 * Works out recovering points from the time at which they will be full, and tests times against
 * optional bounds.
 */
#include "framework/utility/date_time_utility.h"

#include "protocol/recovery.h"

namespace Quor {
namespace {

constexpr int MinuteInSeconds = 60;

} // namespace

int DateTimeUtility::GetCurrentPoint(DateTime now, DateTime fullRecovery, int intervalMinutes, int maxPoint) {
    return RecoveredCount((fullRecovery - now).TotalSeconds(), static_cast<double>(intervalMinutes) * MinuteInSeconds,
                          maxPoint);
}

TimeSpan DateTimeUtility::GetRecoveryTime(DateTime now, DateTime fullRecovery, int intervalSeconds, int maxPoint) {
    const int current = GetCurrentPoint(now, fullRecovery, intervalSeconds / MinuteInSeconds, maxPoint);
    // With 7 of 10 points, 2 more follow the next one. At 300 seconds each and full recovery 800
    // seconds away, the next is due in 800 - 600 = 200 seconds.
    const double pointsAfterNext = static_cast<double>(maxPoint) - current - 1;
    return fullRecovery - now - TimeSpan::FromSeconds(intervalSeconds * pointsAfterNext);
}

DateTime DateTimeUtility::GetDateTimeFromISO(std::string_view text) {
    return DateTime::Parse(text);
}

bool DateTimeUtility::IsFutureDateTime(std::string_view futureIso, std::string_view pastIso) {
    return GetDateTimeFromISO(futureIso) > GetDateTimeFromISO(pastIso);
}

bool DateTimeExtension::IsEndExpire(DateTime time, std::optional<DateTime> endAt) {
    // The end itself already counts as expired here, whereas `ValidateExpire` still accepts it.
    return endAt && *endAt <= time;
}

bool DateTimeExtension::ValidateExpire(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end) {
    if (start && end && *start >= *end) {
        return false;
    }
    // A missing bound is replaced by `time`, so its comparison holds.
    return start.value_or(time) <= time && time <= end.value_or(time);
}

} // namespace Quor
