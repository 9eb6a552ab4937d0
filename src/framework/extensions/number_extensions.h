#pragma once

#include <span>

namespace Quor {

/// Master data keeps rates, factors and distances in thousandths.
inline namespace QuorIntExtensions {

constexpr float ThousandthRateToFloat(int thousandths) {
    return static_cast<float>(thousandths) / 1000;
}

/// Towards zero, like the next one.
constexpr int ThousandthRate(int thousandths) {
    return thousandths / 1000;
}

constexpr int ThousandthToPercentage(int thousandths) {
    return thousandths / 10;
}

} // namespace QuorIntExtensions

inline namespace IntExtensions {

constexpr bool IsEven(int number) {
    return number % 2 == 0;
}

} // namespace IntExtensions

inline namespace FloatExtension {

/// The product, rounded away from zero at its fifth decimal or, below 1, at its sixth significant digit.
float Multiplication(float value, float magnification);

constexpr float ToPerThousand(float value) {
    return value / 1000;
}

} // namespace FloatExtension

inline namespace NumberToCharArrayExtentions {

/// Writes the digits from `start` on and returns their number. Throws `std::out_of_range` when they do not fit.
int ToCharsNonAlloc(int number, std::span<char> output, std::size_t start = 0);

} // namespace NumberToCharArrayExtentions

} // namespace Quor
