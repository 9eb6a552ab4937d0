#pragma once

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/math/vector.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

enum class TextAlign { Left, Center, Right };
enum class TextVerticalAlign { Top, Middle, Bottom };

/// Everything that decides where glyphs go. Colours are in `TextPaint`, so that
/// a fade needs no new layout.
struct TextFormat {
    float size = 28;
    /// When above 0, text that does not fit its box shrinks, down to this size.
    float minSize = 0;
    /// The distance between baselines, in sizes.
    float lineHeight = 1.3F;
    bool bold = false;
    bool italic = false;
    bool wrap = true;
    /// Whether the tags color, size, b, i, alpha, br, link, rotate, voffset and
    /// line-height are obeyed.
    bool richText = true;
    TextAlign align = TextAlign::Center;
    TextVerticalAlign verticalAlign = TextVerticalAlign::Middle;

    bool operator==(const TextFormat&) const = default;
};

/// How laid-out text is coloured.
struct TextPaint {
    /// For glyphs outside colour tags. Its alpha applies to everything, outline
    /// and shadow included.
    Color color{1, 1, 1, 1};
    /// When set, glyphs outside colour tags fade from `color` at their top to
    /// this at their foot.
    std::optional<Color> bottomColor;
    float outlineWidth = 0;
    Color outlineColor{0, 0, 0, 1};
    Vector2 shadowOffset;
    Color shadowColor{0, 0, 0, 0};
    /// Only so many characters are drawn, for text that types itself out;
    /// negative draws all.
    int visibleCharacters = -1;
};

/// One glyph of a layout.
struct PlacedGlyph {
    std::uint32_t id = 0;
    /// The pen on the baseline, from the bottom left corner of the box, y up.
    Vector2 position;
    float advance = 0;
    float size = 0;
    /// Degrees anticlockwise about the glyph's middle.
    float rotation = 0;
    /// The index of its character, tags not counted.
    int character = 0;
    bool bold = false;
    bool italic = false;
    std::optional<Color> color;
    float alpha = 1;
};

/// The area that a link tag covers on one line.
struct TextLink {
    std::string id;
    Rect area;
};

/// Text that has been shaped, wrapped and aligned in a box. Needs no graphics
/// context.
struct TextLayout {
    std::vector<PlacedGlyph> glyphs;
    std::vector<TextLink> links;
    /// The width of the longest line and the height of all lines.
    Vector2 size;
    /// The size in use after shrinking.
    float fontSize = 0;
    int lineCount = 0;
    /// The pen after the last character, where a caret goes.
    Vector2 end;

    /// The id of the link under a point of the box, or null.
    const std::string* LinkAt(Vector2 point) const;
};

/// Lays UTF-8 text out in a box. A side of 0 is unbounded: the box is as large
/// as the text that way, which measures it. Malformed tags and invalid bytes
/// are shown as text.
TextLayout LayOutText(std::string_view text, const TextFormat& format, Vector2 box);

/// The text as a reader sees it: without its tags.
std::string StripTags(std::string_view text);

/// How many layouts have been made so far. Tests use it to see that an
/// unchanged screen makes none.
std::uint64_t TextLayoutCount();

} // namespace Quor
