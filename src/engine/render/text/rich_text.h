#pragma once

#include "engine/render/text/text_layout.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

/// What the tags in force make of a character.
struct CharacterStyle {
    float size = 0;
    float lineHeight = 0;
    float alpha = 1;
    float rotation = 0;
    float rise = 0;
    bool bold = false;
    bool italic = false;
    std::optional<Color> color;
    /// An index into `RichText::links`.
    std::optional<std::size_t> link;
};

/// Text with its tags taken out and turned into a style for each character.
struct RichText {
    std::u32string characters;
    std::vector<CharacterStyle> styles;
    std::vector<std::string> links;
};

/// Anything that is not a well-formed tag is kept as text, and each invalid byte becomes U+FFFD.
RichText ParseRichText(std::string_view text, const TextFormat& format);

} // namespace Quor
