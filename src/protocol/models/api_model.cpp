/*
 * Checks texts before they are used in a header or as part of a file name.
 */
#include "protocol/models/api_model.h"

#include "base/files.h"

#include <algorithm>
#include <cctype>

namespace Quor::Server::Models {

bool IsSafeInHeader(std::string_view text) {
    // Taking each byte as `unsigned char` matters: `std::iscntrl` is undefined for negative
    // values, which bytes above 127 can be as plain `char`. An empty text passes.
    return std::ranges::none_of(text, [](unsigned char letter) { return std::iscntrl(letter) != 0; });
}

bool IsSafeInFileName(std::string_view text) {
    // An empty text is let through before `Files::IsSafeName` is asked.
    return text.empty() || Files::IsSafeName(text);
}

} // namespace Quor::Server::Models
