/*
 * Stores a colour as four floats and does arithmetic on all of them, alpha included. The operators
 * do not clamp, so a result may leave the range from 0 to 1 until ToHex writes it.
 */
#pragma once

#include "engine/math/scalar.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Quor {

/// Channels from 0 to 1; alpha is not premultiplied.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    // Only declared here, because Color is not a complete type inside its own body. The values
    // follow below.
    static const Color White, Black, Clear, Gray, Red, Green, Blue, Yellow, Cyan, Magenta;

    static constexpr Color FromBytes(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = UINT8_MAX) {
        // A float divisor avoids integer division, which would turn every byte below 255 into 0.
        constexpr float Full = UINT8_MAX;
        return {r / Full, g / Full, b / Full, a / Full};
    }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    /// As "RRGGBBAA".
    std::string ToHex() const;

    // Compares exactly, with no allowance for rounding.
    constexpr bool operator==(const Color&) const = default;
};

inline constexpr Color Color::White{1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0};
inline constexpr Color Color::Clear{0, 0, 0, 0};
// Not equal to the parsed name "gray", whose channels are 128 / 255, about 0.502.
inline constexpr Color Color::Gray{0.5F, 0.5F, 0.5F};
inline constexpr Color Color::Red{1, 0, 0};
// Brighter than the parsed name "green", which is 008000.
inline constexpr Color Color::Green{0, 1, 0};
inline constexpr Color Color::Blue{0, 0, 1};
inline constexpr Color Color::Yellow{1, 1, 0};
inline constexpr Color Color::Cyan{0, 1, 1};
inline constexpr Color Color::Magenta{1, 0, 1};

// Alpha is added too, so the sum of two opaque colours has an alpha of 2.
constexpr Color operator+(Color x, Color y) {
    return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a};
}
constexpr Color operator-(Color x, Color y) {
    return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a};
}
// Works as a tint: white leaves the other colour as it is and black takes its red, green and blue
// to 0.
constexpr Color operator*(Color x, Color y) {
    return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a};
}
// Fades alpha along with the rest; WithAlpha changes alpha alone.
constexpr Color operator*(Color c, float factor) {
    return {c.r * factor, c.g * factor, c.b * factor, c.a * factor};
}

// A t outside 0 to 1 carries on past the ends, and channels may turn negative.
constexpr Color LerpUnclamped(Color from, Color to, float t) {
    return from + (to - from) * t;
}
constexpr Color Lerp(Color from, Color to, float t) {
    return LerpUnclamped(from, to, Clamp01(t));
}

/// Reads "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a common colour name in any
/// case.
std::optional<Color> ParseColor(std::string_view text);

} // namespace Quor
