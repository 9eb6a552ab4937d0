/*
 * Rounds float products and writes integers into a buffer that the caller provides.
 */
#include "framework/extensions/number_extensions.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace Quor {

float FloatExtension::Multiplication(float value, float magnification) {
    constexpr float AdjustDecimal = 100'000;
    const float product = value * magnification;
    if (product == 0) {
        return 0;
    }
    float scale = 1;
    // Brings the first significant digit before the point. For 0.01234567 the scale becomes 100,
    // then 10,000,000; 123456.7 is rounded up to 123457, which gives 0.0123457.
    while (std::abs(product * scale) < 1) {
        scale *= 10;
    }
    scale *= AdjustDecimal;

    const float scaled = std::abs(product) * scale;
    // A product that is infinite, NaN or too small to scale is returned unrounded.
    return std::isfinite(scaled) ? std::copysign(std::ceil(scaled) / scale, product) : product;
}

int NumberToCharArrayExtentions::ToCharsNonAlloc(int number, std::span<char> output, std::size_t start) {
    // A start beyond the end is clamped to an empty span, which then fails below like any other
    // lack of room.
    const std::span<char> room = output.subspan(std::min(start, output.size()));
    const auto [end, error] = std::to_chars(room.data(), room.data() + room.size(), number);
    if (error != std::errc()) {
        throw std::out_of_range("the digits do not fit the buffer");
    }
    return static_cast<int>(end - room.data());
}

} // namespace Quor
