#pragma once

#include "engine/render/pictures/bitmap.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace Quor {

/// How high above the baseline the middle of capitals and ideographs lies, in sizes.
inline constexpr float GlyphMiddle = 0.37F;

/// A glyph that shaping chose. Distances are in sizes.
struct ShapedGlyph {
    std::uint32_t id = 0;
    /// The index of the first character it stands for.
    std::size_t character = 0;
    float advance = 0;
    Vector2 offset;
};

/// One way to rasterise a glyph. It is packed into eight bytes to serve as a key.
struct GlyphRequest {
    static constexpr int StepsPerPixel = 4;
    static constexpr int LargestSize = 256;

    std::uint16_t id = 0;
    /// The size, the outline's width and the shift to the right are in steps.
    std::uint16_t size = 0;
    std::uint16_t outline = 0;
    std::uint8_t shift = 0;
    bool bold = false;
};

/// A glyph in white, and where its bottom left corner lies from the pen.
struct GlyphPicture {
    Bitmap pixels;
    Vector2Int offset;
};

/// Shapes a run of text that is set in one weight.
std::vector<ShapedGlyph> ShapeRun(std::u32string_view text, bool bold);

/// Nothing for a glyph without ink.
std::optional<GlyphPicture> RasteriseGlyph(const GlyphRequest& request);

} // namespace Quor
