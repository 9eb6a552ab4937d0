#pragma once

#include "base/date_time.h"

namespace Quor::DateTimeUtility {

/// These name the largest unit that the span fills, in the player's language.
std::string GetElapsedTimeText(DateTime before, DateTime now);
std::string GetTimeRemainingText(TimeSpan diffTime);
std::string GetDailyQuestElapsedTimeText(DateTime before, DateTime now);

/// One unit of a remaining time. All but the minutes are empty when the span does not fill the unit.
std::string GetRemainingTimeForMonth(TimeSpan span);
std::string GetRemainingTimeForDay(TimeSpan span);
std::string GetRemainingTimeForHour(TimeSpan span);
std::string GetRemainingTimeForMinutes(TimeSpan span);

/// Its days, hours and minutes: no minutes when it is over.
std::string GetRemainingTimeInFull(TimeSpan span);

/// The two largest units of a remaining time.
std::string GetRemainingTextForTime(TimeSpan span, bool isAppendLine = false);

std::string GetDateTimeText(DateTime time);

/// How many recovering points there are now. Negative when full recovery is further away than all their intervals.
int GetCurrentPoint(DateTime now, DateTime fullRecovery, int intervalMinutes, int maxPoint);

/// The time until the next point. The interval counts in whole minutes.
TimeSpan GetRecoveryTime(DateTime now, DateTime fullRecovery, int intervalSeconds, int maxPoint);

/// These throw `FormatError` for a text that is not a time.
DateTime GetDateTimeFromISO(std::string_view text);
bool IsFutureDateTime(std::string_view futureIso, std::string_view pastIso);

} // namespace Quor::DateTimeUtility

namespace Quor::DateTimeExtension {

bool IsEndExpire(DateTime time, std::optional<DateTime> endAt);

/// Whether `time` is within the bounds that are given, which count as inside. A term without length holds no time.
bool ValidateExpire(DateTime time, std::optional<DateTime> start, std::optional<DateTime> end);

} // namespace Quor::DateTimeExtension
