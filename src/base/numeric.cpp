#include "base/numeric.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace Quor {
namespace {

template <class Integer>
Integer Truncate(double value) {
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value)) {
        return 0;
    }
    if (value >= static_cast<double>(Limits::max())) {
        return Limits::max();
    }
    if (value <= static_cast<double>(Limits::min())) {
        return Limits::min();
    }
    return static_cast<Integer>(value);
}

std::int64_t NonZero(std::int32_t divisor) {
    if (divisor == 0) {
        throw std::domain_error("division by zero");
    }
    return divisor;
}

} // namespace

std::int32_t TruncateToInt(double value) {
    return Truncate<std::int32_t>(value);
}

std::int64_t TruncateToLong(double value) {
    return Truncate<std::int64_t>(value);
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
    return std::nearbyint(value);
}

double RoundHalfToEven(double value) {
    return std::nearbyint(value);
}

bool Approximately(float left, float right) {
    constexpr float RelativeTolerance = 1e-6F;
    constexpr float SmallestTolerance = 8 * std::numeric_limits<float>::denorm_min();
    const float magnitude = std::max(std::abs(left), std::abs(right));
    return std::abs(right - left) < std::max(RelativeTolerance * magnitude, SmallestTolerance);
}

std::int32_t CheckedDivide(std::int32_t dividend, std::int32_t divisor) {
    return WrapToInt(dividend / NonZero(divisor));
}

std::int32_t CheckedRemainder(std::int32_t dividend, std::int32_t divisor) {
    return WrapToInt(dividend % NonZero(divisor));
}

} // namespace Quor
