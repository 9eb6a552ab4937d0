#include "framework/utility/utils.h"

#include "base/format.h"
#include "base/numeric.h"
#include "base/text.h"
#include "engine/loop/random.h"
#include "framework/utility/utility.h"
#include "platform/services/links.h"
#include "platform/services/reachability.h"
#include "platform/window/clipboard.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr int SecondsPerMinute = 60;
constexpr int SecondsPerHour = 60 * SecondsPerMinute;

} // namespace

float Utils::EaseOutQuint(float start, float end, float value) {
    constexpr float Quintic = 5;
    return (end - start) * (std::pow(value - 1, Quintic) + 1) + start;
}

float Utils::PercentToDecimalPoint(float percent) {
    return percent / 100;
}

int Utils::FloorToInt(float number) {
    return Quor::FloorToInt(TryParseDouble(ToText(number, "G7")).value_or(number));
}

bool Utils::RandomByPercent(int percent) {
    return Utility::Draw(percent);
}

int Utils::Random(int count) {
    return Quor::Random::Range(0, count);
}

int Utils::Random(int min, int max) {
    return Quor::Random::Range(min, SaturateToInt(std::int64_t{max} + 1));
}

std::string Utils::SecondToTimeString(int seconds) {
    return Format("{0:00}:{1:00}", seconds / SecondsPerMinute, seconds % SecondsPerMinute);
}

std::string Utils::SecToHHmmssString(int seconds) {
    return Format("{0:00}:{1}", seconds / SecondsPerHour, SecondToTimeString(seconds % SecondsPerHour));
}

int Utils::HHmmssToSec(int hours, int minutes, int seconds) {
    return WrapToInt(std::int64_t{hours} * SecondsPerHour + std::int64_t{minutes} * SecondsPerMinute + seconds);
}

std::string Utils::DateTimeToPeriod(DateTime start, DateTime end) {
    return Format("{0:HH:mm}～{1:HH:mm}", start, end);
}

int Utils::GetNewLineNum(std::string_view text) {
    return static_cast<int>(std::ranges::count(text, '\n'));
}

bool Utils::IsNetworkConnection() {
    return Reachability::IsReachable;
}

void Utils::CopyClipboard(const std::string& text) {
    Clipboard::SetText(text);
}

void Utils::OpenURL(const std::string& url) {
    Links::Open(url);
}

} // namespace Quor
