#pragma once

#include <cstdint>

// Conversions and integer arithmetic that are defined for every input.
namespace Quor {

/// Towards zero. Values out of range saturate and NaN gives 0, here and in the three roundings below.
std::int32_t TruncateToInt(double value);

std::int32_t FloorToInt(double value);
std::int32_t CeilToInt(double value);

/// Halves go to the even neighbour: 0.5 gives 0 and 1.5 gives 2.
std::int32_t RoundToInt(double value);
float RoundHalfToEven(float value);
double RoundHalfToEven(double value);

/// Equal to within a millionth of the larger magnitude.
bool Approximately(float left, float right);

/// The low 32 bits.
constexpr std::int32_t WrapToInt(std::int64_t value) {
    return static_cast<std::int32_t>(value);
}

/// The nearest 32-bit value.
constexpr std::int32_t SaturateToInt(std::int64_t value) {
    if (value > INT32_MAX) {
        return INT32_MAX;
    }
    return value < INT32_MIN ? INT32_MIN : static_cast<std::int32_t>(value);
}

constexpr std::int32_t WrappingAdd(std::int32_t left, std::int32_t right) {
    return WrapToInt(std::int64_t{left} + right);
}

constexpr std::int32_t WrappingSubtract(std::int32_t left, std::int32_t right) {
    return WrapToInt(std::int64_t{left} - right);
}

} // namespace Quor
