/*
 * Rounds doubles to 32-bit integers and compares floats. The floor, ceiling and nearest versions
 * round first and leave NaN and the range to TruncateToInt.
 */
#include "base/numeric.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Quor {

std::int32_t TruncateToInt(double value) {
    using Limits = std::numeric_limits<std::int32_t>;
    // NaN fails both comparisons below and would reach the cast, which is undefined for it.
    if (std::isnan(value)) {
        return 0;
    }
    if (value >= Limits::max()) {
        return Limits::max();
    }
    return value <= Limits::min() ? Limits::min() : static_cast<std::int32_t>(value);
}

std::int32_t FloorToInt(double value) {
    return TruncateToInt(std::floor(value));
}

std::int32_t CeilToInt(double value) {
    return TruncateToInt(std::ceil(value));
}

std::int32_t RoundToInt(double value) {
    return TruncateToInt(RoundHalfToEven(value));
}

float RoundHalfToEven(float value) {
    // Follows the thread's current rounding mode, which is half to even unless somebody changes
    // it.
    return std::nearbyint(value);
}

double RoundHalfToEven(double value) {
    return std::nearbyint(value);
}

bool Approximately(float left, float right) {
    constexpr float RelativeTolerance = 1e-6F;
    constexpr float SmallestTolerance = 8 * std::numeric_limits<float>::denorm_min();
    const float magnitude = std::max(std::abs(left), std::abs(right));
    // The comparison is strict, so without the smallest tolerance two zeros would not count as
    // equal.
    return std::abs(right - left) < std::max(RelativeTolerance * magnitude, SmallestTolerance);
}

} // namespace Quor
