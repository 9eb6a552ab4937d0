#pragma once

#include <string>
#include <string_view>

namespace Quor {

/// Looks up the texts that the player reads, by key.
// TODO(app): the singleton, the text tables and the languages.
class TextManager {
public:
    static std::string Get(std::string_view key) { return "NotCorrectKey(" + std::string(key) + ")"; }
    static std::string GetUiText(std::string_view key) { return Get(key); }
};

} // namespace Quor
