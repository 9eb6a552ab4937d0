/*
 * Turns time spans and dates into the player's wording. LargestUnit picks a unit, UnitText fetches
 * that unit's text from TextManager and fills in the number, and the public methods differ in the
 * unit they ask for and in the key prefix. Remaining times go through RemainingText, which gives
 * an empty string for a unit larger than the span reaches, so its results can simply be joined.
 */
#include "base/format.h"
#include "framework/utility/date_time_utility.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {
namespace {

// RemainingText compares units with >=, so they must stay in order from the smallest to the
// largest.
enum class TimeUnit { Minute, Hour, Day, Month };

TimeUnit LargestUnit(TimeSpan span) {
    constexpr int DaysPerMonth = 30;
    // A month is a flat 30 days: 29 days is still a Day, while 30 days is a Month, whose text
    // takes no number.
    if (span.Days() >= DaysPerMonth) {
        return TimeUnit::Month;
    }
    if (span.Days() >= 1) {
        return TimeUnit::Day;
    }
    return span.Hours() >= 1 ? TimeUnit::Hour : TimeUnit::Minute;
}

/// The texts of elapsed and of remaining times have the same keys but for a prefix.
std::string UnitText(const std::string& keyPrefix, TimeUnit unit, TimeSpan span) {
    switch (unit) {
    case TimeUnit::Month:
        return TextManager::Get(keyPrefix + "over_month_ago");
    case TimeUnit::Day:
        return Format(TextManager::Get(keyPrefix + "day_ago_format"), span.Days());
    case TimeUnit::Hour:
        return Format(TextManager::Get(keyPrefix + "hour_ago_format"), span.Hours());
    case TimeUnit::Minute:
        break;
    }
    return Format(TextManager::Get(keyPrefix + "minute_ago_format"), span.Minutes());
}

/// A time that has passed leaves 0 minutes.
std::string RemainingText(TimeUnit unit, TimeSpan span) {
    // For a span of 3 hours, Minute and Hour give a text, while Day and Month give "". A negative
    // span ranks as Minute.
    return LargestUnit(span) >= unit ? UnitText("daily_quest_", unit, std::max(span, TimeSpan())) : "";
}

/// Days and hours end in a space, for the unit that may follow.
std::string WithoutFinalSpace(std::string text) {
    if (text.ends_with(' ')) {
        text.pop_back();
    }
    return text;
}

} // namespace

std::string DateTimeUtility::GetElapsedTimeText(DateTime before, DateTime now) {
    // Anything under a minute, including a `before` that lies after `now`, reads as 1 minute.
    const TimeSpan elapsed = std::max(now - before, TimeSpan::FromMinutes(1));
    return UnitText("", LargestUnit(elapsed), elapsed);
}

std::string DateTimeUtility::GetTimeRemainingText(TimeSpan diffTime) {
    return RemainingText(LargestUnit(diffTime), diffTime);
}

std::string DateTimeUtility::GetDailyQuestElapsedTimeText(DateTime before, DateTime now) {
    // Uses the prefixed texts and has no one-minute floor, so 30 seconds reads as 0 minutes.
    return GetTimeRemainingText(now - before);
}

std::string DateTimeUtility::GetRemainingTimeForMonth(TimeSpan span) {
    return RemainingText(TimeUnit::Month, span);
}

std::string DateTimeUtility::GetRemainingTimeForDay(TimeSpan span) {
    return RemainingText(TimeUnit::Day, span);
}

std::string DateTimeUtility::GetRemainingTimeForHour(TimeSpan span) {
    return RemainingText(TimeUnit::Hour, span);
}

std::string DateTimeUtility::GetRemainingTimeForMinutes(TimeSpan span) {
    return RemainingText(TimeUnit::Minute, span);
}

std::string DateTimeUtility::GetRemainingTimeInFull(TimeSpan span) {
    // The month text is left out on purpose of the sum: 45 days reads as 45 days, followed by the
    // hours and minutes.
    return GetRemainingTimeForDay(span) + GetRemainingTimeForHour(span) + GetRemainingTimeForMinutes(span);
}

std::string DateTimeUtility::GetRemainingTextForTime(TimeSpan span, bool isAppendLine) {
    const std::string first = GetTimeRemainingText(span);
    const char* separator = isAppendLine ? "\n" : "";
    switch (LargestUnit(span)) {
    case TimeUnit::Day:
        return WithoutFinalSpace(first + separator + GetRemainingTimeForHour(span));
    case TimeUnit::Hour:
        // Minutes of zero are dropped here, whereas the Day case above keeps its hours even at
        // zero.
        return WithoutFinalSpace(first + separator + (span.Minutes() > 0 ? GetRemainingTimeForMinutes(span) : ""));
    default:
        return first;
    }
}

std::string DateTimeUtility::GetDateTimeText(DateTime time) {
    return Format(TextManager::Get("receieve_date_time_text"), time.Year(), time.Month(), time.Day(), time.Hour(),
                  ToText(time.Minute(), "d2"));
}

} // namespace Quor
