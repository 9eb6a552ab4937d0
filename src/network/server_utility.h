#pragma once

#include <cstdint>
#include <string_view>

/// The server's flags are set by 1 and by nothing else.
namespace Quor::ServerUtility {

constexpr bool IntToBool(std::int64_t value) {
    return value == 1;
}

constexpr bool StringToBool(std::string_view value) {
    return value == "1";
}

} // namespace Quor::ServerUtility
