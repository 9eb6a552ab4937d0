#pragma once

#include "base/format.h"

#include <string>
#include <string_view>

namespace Quor {

struct Color;

/// Looks up the texts that the player reads, by key. A missing key reads "NotCorrectKey(key)", and an empty one is
/// no text.
class TextManager {
public:
    /// From `texts` and `local_texts`.
    static std::string Get(std::string_view key);
    /// From `ui_texts` and `local_ui_texts`.
    static std::string GetUiText(std::string_view key);
    /// For a wording that the code fixes: the game text with that very key, or else the wording as it stands.
    static std::string GetFixedText(std::string_view wording);
    /// Whether there is a game text of that key.
    static bool Has(std::string_view key);

    /// Fills the placeholders of a game text.
    template <class... Values>
    static std::string Format(std::string_view formatKey, const Values&... values) {
        return Quor::Format(Get(formatKey), values...);
    }
    template <class... Values>
    static std::string FormatFixed(std::string_view wording, const Values&... values) {
        return Quor::Format(GetFixedText(wording), values...);
    }

    static std::string GetColorText(Color color, std::string_view text);
    static std::string GetColorString(Color color, std::string_view key);

    /// Loads add and overwrite entries, and remove none. Without a language they take the player's.
    static void LoadLocal();
    static void LoadLocal(std::string_view language);
    static void LoadUiTextLocal();
    static void LoadUiTextLocal(std::string_view language);
    static void LoadRemote();
    static void LoadUiTextRemote();
    static bool IsTextInitilized();

    /// Lets the `key` of a template's text name an interface text or else a game text.
    static void InstallTranslator();

    static std::string ReplaceEscapeCharacter(std::string_view textValue);
};

} // namespace Quor
