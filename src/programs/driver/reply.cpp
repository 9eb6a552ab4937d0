/*
 * Turns text and numbers into JSON tokens of plain ASCII.
 */
#include "programs/driver/reply.h"

#include "base/text.h"

#include <cmath>
#include <fmt/core.h>

namespace Quor::Driver {

std::string Reply::Encode(std::string_view text) {
    std::string quoted = "\"";
    for (const char16_t unit : ToUtf16(text)) {
        const bool isPlain = unit >= ' ' && unit <= '~' && unit != '"' && unit != '\\';
        quoted += isPlain ? std::string(1, static_cast<char>(unit)) : fmt::format("\\u{:04x}", static_cast<int>(unit));
    }
    return quoted + '"';
}

std::string Reply::EncodeNumber(double number) {
    // JSON has no way to write NaN or infinity.
    return std::isfinite(number) ? fmt::format("{}", number) : "null";
}

} // namespace Quor::Driver
