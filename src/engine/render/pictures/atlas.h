#pragma once

#include "engine/render/pictures/texture.h"
#include "engine/render/text/font.h"

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

namespace Quor {

/// The shape of one corner of a rounded rectangle, in pixels.
struct CornerShape {
    int radius = 0;
    /// Above 0, only a ring of this width inside the edge is covered.
    float ringWidth = 0;
    int blur = 0;

    /// How far the corner's picture reaches outside the rectangle, and inside it.
    int Outset() const { return blur + 1; }
    int Inset() const;
    auto operator<=>(const CornerShape&) const = default;
};

/// A glyph's picture, and where it lies from the pen in pixels.
struct AtlasGlyph {
    AtlasRegion region;
    Vector2 offset;
    Vector2 size;
};

/// Packs glyphs, corners and small sprites into a few large textures, so that they can be drawn together.
class Atlas {
public:
    static constexpr int LargestSprite = 400;

    static Atlas& Instance();

    AtlasRegion Add(const Bitmap& picture);
    const AtlasGlyph& Glyph(const GlyphRequest& request);
    /// The bottom left corner of a rounded rectangle. Its top and right edges continue the straight sides.
    const AtlasRegion& Corner(CornerShape shape);
    const AtlasRegion& Solid();

    /// Starts afresh on the first page once that is nearly full. Call it between frames.
    void CompactIfCrowded();
    /// For when the graphics device goes, which alone has the pages' pixels.
    void StartAfresh();
    /// Changes with each fresh start, after which the regions handed out before are void.
    int Generation() const { return _generation; }

private:
    /// A row of pictures of about the same height.
    struct Shelf {
        int top = 0;
        int height = 0;
        int usedWidth = 0;
    };

    Vector2Int Reserve(Vector2Int size);
    int FreeTop() const;
    void OpenPage();

    std::vector<std::shared_ptr<Texture>> _pages;
    /// Those of the last page; earlier pages are full.
    std::vector<Shelf> _shelves;
    int _framesSinceCompaction = 0;
    int _generation = 1;
    std::unordered_map<std::uint64_t, AtlasGlyph> _glyphs;
    std::map<CornerShape, AtlasRegion> _corners;
    AtlasRegion _solid;
};

} // namespace Quor
