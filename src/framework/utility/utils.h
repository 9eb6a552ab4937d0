#pragma once

#include "base/date_time.h"

namespace Quor::Utils {

/// Includes both bounds, which may come in either order.
template <class Number>
constexpr bool InRange(Number value, Number from, Number to) {
    return (from <= value && value <= to) || (to <= value && value <= from);
}

float EaseOutQuint(float start, float end, float value);
float PercentToDecimalPoint(float percent);

/// Floors the number as it reads at seven digits, so that 2.9999998 gives 3.
int FloorToInt(float number);

bool RandomByPercent(int percent);
/// From 0 to `count` - 1.
int Random(int count);
/// Includes both bounds.
int Random(int min, int max);

/// "02:05", and "100:00" for long times.
std::string SecondToTimeString(int seconds);
/// "01:02:05".
std::string SecToHHmmssString(int seconds);
int HHmmssToSec(int hours, int minutes, int seconds);
/// "09:00～17:30".
std::string DateTimeToPeriod(DateTime start, DateTime end);

int GetNewLineNum(std::string_view text);

bool IsNetworkConnection();
void CopyClipboard(const std::string& text);
/// In the desktop's browser; web addresses only.
void OpenURL(const std::string& url);

} // namespace Quor::Utils
