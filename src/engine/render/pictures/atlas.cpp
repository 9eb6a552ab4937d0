/*
 * Packs small pictures into square texture pages, in shelves from the top down, and remembers
 * where glyphs, corners and the solid pixel went. On a first request the picture is made and goes
 * through Add, which frames it and has Reserve find its place, on a new page if need be. Nothing
 * is removed singly: StartAfresh drops all places at once and raises the generation, so holders of
 * regions must compare it and ask again.
 */
#include "engine/render/pictures/atlas.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace Quor {
namespace {

constexpr int PageSide = 2048;
/// Each picture is framed by a copy of its edge, so that filtering never reads its neighbours.
constexpr int Gutter = 1;
constexpr int ShelfHeightStep = 8;
/// A screen that truly needs that much room must not have it rebuilt every frame.
constexpr int FramesBetweenCompactions = 120;
/// Starting afresh before the page is full spares the making of a second one, which takes several frames' time.
constexpr int CrowdedHeight = PageSide * 3 / 4;

/// How much of a pixel is covered, at a signed distance from an edge (negative inside).
float Coverage(float distance, int blur) {
    // A ramp one pixel wide: a distance of -0.5 gives 1, 0 gives 0.5 and 0.5 gives 0. With a blur
    // of 4 the fade runs from 4 outside to 4 inside.
    if (blur == 0) {
        return Clamp01(0.5F - distance);
    }
    const auto reach = static_cast<float>(blur);
    return SmoothStep(0, 1, InverseLerp(reach, -reach, distance));
}

Bitmap PaintCorner(CornerShape shape) {
    const int side = shape.Outset() + shape.Inset();
    const auto radius = static_cast<float>(shape.radius);
    const float centre = static_cast<float>(shape.Outset()) + radius;
    Bitmap picture({side, side});
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // Measured from the arc's centre to the middle of the pixel, and positive towards the
            // outer corner.
            const Vector2 fromCentre = Vector2{centre, centre} - ToVector2({x, y}) - Vector2{0.5F, 0.5F};
            // Below 0 just where the pixel lies inwards of the centre both ways; there the nearer
            // straight edge sets the distance.
            const float inside = std::min(std::max(fromCentre.x, fromCentre.y), 0.0F);
            const float distance = Max(fromCentre, Vector2::Zero).Length() + inside - radius;
            // The hole is the same shape shrunk by the ring's width. With a width of 2, a distance
            // of -1 stays covered and -3 is cut out.
            const float hole = shape.ringWidth > 0 ? Coverage(distance + shape.ringWidth, 0) : 0;
            // The sums are for a top left corner; writing the rows from the bottom up makes it the
            // bottom left one.
            picture.At(x, side - 1 - y) = Pixel::From(Color::White.WithAlpha(Coverage(distance, shape.blur) - hole));
        }
    }
    return picture;
}

} // namespace

int CornerShape::Inset() const {
    // The extra pixel puts the last row and column beyond the arc, the fade and the ring, where
    // the sides are straight.
    return std::max({radius, blur, CeilToInt(ringWidth)}) + 1;
}

Atlas& Atlas::Instance() {
    // Not freed at exit, when a window may still close.
    static Atlas* const atlas = new Atlas;
    return *atlas;
}

AtlasRegion Atlas::Add(const Bitmap& picture) {
    const Vector2Int size = picture.Size();
    const Vector2Int framed = size + Vector2Int{2 * Gutter, 2 * Gutter};
    Bitmap patch(framed);
    for (int y = 0; y < framed.y; ++y) {
        // Clamping repeats the first and last rows in the gutter. The picture needs at least one
        // pixel each way.
        const Pixel* source = &picture.At(0, Clamp(y - Gutter, 0, size.y - 1));
        Pixel* row = &patch.At(0, y);
        std::fill_n(row, Gutter, source[0]);
        std::copy_n(source, size.x, row + Gutter);
        std::fill_n(row + Gutter + size.x, Gutter, source[size.x - 1]);
    }
    // This has to come before _pages.back() is used, as it may open a new page.
    const Vector2Int corner = Reserve(framed);
    _pages.back()->Add({corner, std::move(patch)});
    const Vector2 topLeft = ToVector2(corner + Vector2Int{Gutter, Gutter}) / PageSide;
    const Vector2 extent = ToVector2(size) / PageSide;
    // The bottom left comes first, and v grows downwards: a 30 by 14 picture framed at (0, 0) runs
    // from (1, 15) to (31, 1), in 2048ths.
    return {_pages.back(), {topLeft.x, topLeft.y + extent.y}, {topLeft.x + extent.x, topLeft.y}};
}

Vector2Int Atlas::Reserve(Vector2Int size) {
    // Rounds up to a multiple of 8, so 17 becomes 24, and pictures of similar height can share a
    // shelf.
    const int height = (size.y + ShelfHeightStep - 1) / ShelfHeightStep * ShelfHeightStep;
    for (Shelf& shelf : _shelves) {
        if (shelf.height == height && shelf.usedWidth + size.x <= PageSide) {
            shelf.usedWidth += size.x;
            return {shelf.usedWidth - size.x, shelf.top};
        }
    }
    int top = FreeTop();
    if (_pages.empty() || top + height > PageSide) {
        OpenPage();
        top = 0;
    }
    _shelves.push_back({top, height, size.x});
    return {0, top};
}

int Atlas::FreeTop() const {
    return _shelves.empty() ? 0 : _shelves.back().top + _shelves.back().height;
}

void Atlas::OpenPage() {
    _pages.push_back(std::make_shared<Texture>(Vector2Int{PageSide, PageSide}, std::vector<Patch>()));
    // Shelves belong to the last page, so whatever room the earlier one had left is given up.
    _shelves.clear();
}

const AtlasGlyph& Atlas::Glyph(const GlyphRequest& request) {
    // The request's own bits are the key. A glyph that cannot be rasterised keeps its empty entry,
    // so it is not tried again until a fresh start.
    const auto [entry, isNew] = _glyphs.try_emplace(std::bit_cast<std::uint64_t>(request));
    if (isNew) {
        if (const std::optional<GlyphPicture> glyph = RasteriseGlyph(request)) {
            entry->second = {Add(glyph->pixels), ToVector2(glyph->offset), ToVector2(glyph->pixels.Size())};
        }
    }
    return entry->second;
}

const AtlasRegion& Atlas::Corner(CornerShape shape) {
    const auto [entry, isNew] = _corners.try_emplace(shape);
    if (isNew) {
        entry->second = Add(PaintCorner(shape));
    }
    return entry->second;
}

const AtlasRegion& Atlas::Solid() {
    // With its gutter this is a block of 3 by 3 white pixels, so filtering at its edge still reads
    // white.
    if (!_solid.texture) {
        _solid = Add(Bitmap({1, 1}, Pixel::White(UINT8_MAX)));
    }
    return _solid;
}

void Atlas::CompactIfCrowded() {
    // Stopping at the limit keeps the count from overflowing and lets the test for equality below
    // hold until the page is crowded.
    _framesSinceCompaction = std::min(_framesSinceCompaction + 1, FramesBetweenCompactions);
    const bool isCrowded = _pages.size() > 1 || FreeTop() > CrowdedHeight;
    if (isCrowded && _framesSinceCompaction == FramesBetweenCompactions) {
        StartAfresh();
    }
}

void Atlas::StartAfresh() {
    // Keeps the first page for reuse. The minimum matters when there is none yet, as resizing to 1
    // would add a null page.
    _pages.resize(std::min(_pages.size(), std::size_t{1}));
    // The kept page will show other pictures at the same coordinates, and PictureCells mixes the
    // version into its fingerprints to notice that.
    std::ranges::for_each(_pages, &Texture::RenewVersion, &std::shared_ptr<Texture>::operator*);
    _shelves.clear();
    _glyphs.clear();
    _corners.clear();
    _solid = {};
    _framesSinceCompaction = 0;
    ++_generation;
}

} // namespace Quor
