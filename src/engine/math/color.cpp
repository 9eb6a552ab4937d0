/*
 * Converts colours to and from text. ParseColor strips the "#" or looks up a name, and both ways
 * end in ParseHex, so names and digits follow the same rules. Text that fits neither gives an
 * empty optional.
 */
#include "engine/math/color.h"

#include "base/text.h"

#include <fmt/format.h>

#include <array>
#include <charconv>

namespace Quor {
namespace {

struct NamedColor {
    // Matched without regard to case.
    std::string_view name;
    // In the form ParseHex takes, without the "#".
    std::string_view digits;
};

constexpr NamedColor NamedColors[] = {
    {"aqua", "00FFFF"},   {"black", "000000"},     {"blue", "0000FF"},    {"brown", "A52A2A"},   {"clear", "00000000"},
    {"cyan", "00FFFF"},   {"darkblue", "0000A0"},  {"fuchsia", "FF00FF"}, {"gray", "808080"},    {"green", "008000"},
    {"grey", "808080"},   {"lightblue", "ADD8E6"}, {"lime", "00FF00"},    {"magenta", "FF00FF"}, {"maroon", "800000"},
    {"navy", "000080"},   {"olive", "808000"},     {"orange", "FFA500"},  {"purple", "800080"},  {"red", "FF0000"},
    {"silver", "C0C0C0"}, {"teal", "008080"},      {"white", "FFFFFF"},   {"yellow", "FFFF00"},
};

std::optional<Color> ParseHex(std::string_view digits) {
    const bool isShort = digits.size() == 3 || digits.size() == 4;
    if (!isShort && digits.size() != 6 && digits.size() != 8) {
        return std::nullopt;
    }
    constexpr int Hexadecimal = 16;
    constexpr std::uint8_t DoubleDigit = 0x11;
    const std::size_t width = isShort ? 1 : 2;
    // Alpha starts at full, so three-channel text gives an opaque colour.
    std::array<std::uint8_t, 4> channels{0, 0, 0, UINT8_MAX};
    for (std::size_t i = 0; i < digits.size() / width; ++i) {
        const char* first = digits.data() + i * width;
        // The parser stops at the first character that is not a hex digit. Comparing the end
        // pointer therefore rejects "1G" as well as "G1".
        if (std::from_chars(first, first + width, channels[i], Hexadecimal).ptr != first + width) {
            return std::nullopt;
        }
        if (isShort) {
            // Repeats the digit: F becomes FF, since 15 * 17 = 255, and 8 becomes 88.
            channels[i] *= DoubleDigit;
        }
    }
    return Color::FromBytes(channels[0], channels[1], channels[2], channels[3]);
}

int ToByte(float channel) {
    // Clamping comes first so that a channel such as 1.5 is written as FF and does not spill into
    // a third digit.
    return RoundToInt(Clamp01(channel) * UINT8_MAX);
}

} // namespace

std::string Color::ToHex() const {
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", ToByte(r), ToByte(g), ToByte(b), ToByte(a));
}

std::optional<Color> ParseColor(std::string_view text) {
    if (text.starts_with('#')) {
        return ParseHex(text.substr(1));
    }
    // No name starts with "#", so the two forms cannot be confused.
    for (const auto& [name, digits] : NamedColors) {
        if (EqualsIgnoreCase(text, name)) {
            return ParseHex(digits);
        }
    }
    return std::nullopt;
}

} // namespace Quor
