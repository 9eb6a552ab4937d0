/*
 * Expands placeholders such as "{0,-5:F2}" into text. FormatArguments copies the literal stretches
 * and passes the inside of a placeholder to Fill, which cuts it into index, width and pattern,
 * asks the argument for its text and pads it. Fill reports a bad placeholder as an empty optional,
 * so that the exception can quote the whole format.
 */
#include "base/format.h"

#include "base/text.h"

#include <algorithm>
#include <cstdlib>

namespace Quor {
namespace {

constexpr int MaxWidth = 1000;

[[noreturn]] void ThrowMalformed(std::string_view format) {
    throw FormatError("the format \"" + std::string(format) + "\" is malformed or lacks an argument");
}

std::string Pad(const std::string& text, int width) {
    // A text that is already wide enough gives 0 here and is never cut. "abc" with width -5 lacks
    // 2 and gets them on the right.
    const int missing = std::max(std::abs(width) - Utf16Length(text), 0);
    const std::string padding(static_cast<std::size_t>(missing), ' ');
    return width < 0 ? text + padding : padding + text;
}

/// Removes the separator and all that follows it from `text`, and returns what followed.
std::optional<std::string_view> CutTail(std::string_view& text, char separator) {
    const std::size_t position = text.find(separator);
    if (position == std::string_view::npos) {
        return std::nullopt;
    }
    const std::string_view tail = text.substr(position + 1);
    text = text.substr(0, position);
    return tail;
}

std::optional<std::string> Fill(std::string_view placeholder, std::span<const FormatArgument> arguments) {
    // The pattern goes first because it may hold a comma itself: "0,10:#,0" leaves "0,10" and only
    // then is 10 cut off as the width.
    const std::string_view pattern = CutTail(placeholder, ':').value_or("");
    const auto width = TryParseInt(CutTail(placeholder, ',').value_or("0"));
    const auto index = TryParseInt(placeholder);
    if (!index || *index < 0 || *index >= std::ssize(arguments)) {
        return std::nullopt;
    }
    // The bound also keeps the smallest int, which has no positive counterpart, away from std::abs
    // in Pad.
    if (!width || *width < -MaxWidth || *width > MaxWidth) {
        return std::nullopt;
    }
    return Pad(arguments[static_cast<std::size_t>(*index)].Text(pattern), *width);
}

} // namespace

std::string FormatArguments(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string result;
    std::string_view rest = format;
    while (true) {
        const std::size_t brace = rest.find_first_of("{}");
        result += rest.substr(0, brace);
        if (brace == std::string_view::npos) {
            return result;
        }
        rest.remove_prefix(brace);
        // Doubled braces are tested before placeholders, so "{{0}}" gives "{0}".
        if (rest.starts_with("{{") || rest.starts_with("}}")) {
            result += rest.front();
            rest.remove_prefix(2);
            continue;
        }

        const std::size_t close = rest.find('}');
        // 0 means a closing brace without an opening one, npos an opening one that is never
        // closed.
        if (close == 0 || close == std::string_view::npos) {
            ThrowMalformed(format);
        }
        const auto filled = Fill(rest.substr(1, close - 1), arguments);
        if (!filled) {
            ThrowMalformed(format);
        }
        result += *filled;
        rest.remove_prefix(close + 1);
    }
}

} // namespace Quor
