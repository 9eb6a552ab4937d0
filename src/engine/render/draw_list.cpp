/*
 * Turns boxes and sprites into textured triangles, batched by texture. Shapes are cut into quads
 * in the caller's units; their corners then go through the placement, the clip and the surface
 * that sets them in space, while world quads skip these three. Pictures are picked for the size in
 * pixels, so the state must be set before a shape is added and does not touch what was added
 * earlier. Vertices of a fan are written in one go and then closed, because its indices count back
 * from the last vertex.
 */
#include "engine/render/draw_list.h"

#include "engine/render/pictures/atlas.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr Rect Whole{0, 0, 1, 1};
constexpr float UprightTolerance = 1e-4F;
/// Larger corners are magnified from a picture of this radius or blur.
constexpr float LargestCorner = 160;
// Ring widths are rounded up to this step, so that similar widths share a picture and a thin ring
// never rounds to nothing: 1.2 becomes 1.5, and 0.1 becomes 0.5.
constexpr float RingWidthStep = 0.5F;
// In pixels. Keeps a tiny or zero tile size from producing a flood of quads.
constexpr float SmallestTile = 4;
/// In pixels. A fill without a texture costs a software rasteriser a quarter as much, but breaks the batch.
constexpr float SmallestUntexturedFill = 180 * 180;
/// In pixels: what shallower sides must spare to be worth their extra triangles.
constexpr float SmallestSaving = 32 * 32;
/// A quad gains at most one corner from each side of the clip.
constexpr std::size_t MostCorners = 8;

/// The four lines that cut one axis of a sliced shape into three.
using Cuts = std::array<float, 4>;

/// Borders that would overlap shrink in proportion.
Cuts CutAxis(float start, float length, float before, float after) {
    // With length 10 and borders of 8 and 12, shrink is 0.5 and the cuts from 0 are 0, 4, 4 and
    // 10: the middle is empty, and the borders meet without crossing.
    const float shrink = before + after > length ? length / (before + after) : 1;
    return {start, start + before * shrink, start + length - after * shrink, start + length};
}

// Column and row run from 0 to 2, with row 0 at the bottom. Where the cuts run backwards the cell
// is mirrored.
Rect Cell(const Cuts& columns, const Cuts& rows, std::size_t column, std::size_t row) {
    return Rect::FromMinMax({columns[column], rows[row]}, {columns[column + 1], rows[row + 1]});
}

/// One axis of a rounded shape, cut into three, and the shares of its corner's picture that they show.
struct RoundedAxis {
    Cuts places;
    // Runs from 0 up to a share, stays there, and returns to 0. The middle cell so stretches a
    // single line of the picture, and the last one shows it mirrored.
    Cuts parts;
};

/// The axes of a rounded shape's nine cells.
struct RoundedCells {
    RoundedAxis columns;
    RoundedAxis rows;
    /// Those of the cells between two corners.
    RoundedAxis sideColumns;
    RoundedAxis sideRows;
};

RoundedCells CutRoundedShape(Rect area, const CornerShape& shape, float scale) {
    // The length of the corner picture's side in the caller's units; scale is picture pixels per
    // unit.
    const float side = static_cast<float>(shape.Outset() + shape.Inset()) / scale;
    const Rect outer = area.Expanded(static_cast<float>(shape.Outset()) / scale);
    const auto cut = [side](float start, float length, float reach) {
        return RoundedAxis{CutAxis(start, length, reach, reach), {0, reach / side, reach / side, 0}};
    };
    // Corners may not pass the middle of the shape. If the picture covers 40 units and the shape
    // is 60 wide, each corner gets 30 and shows 0.75 of the picture.
    const Vector2 reach = Min({side, side}, outer.Size() / 2);
    // A side needs the picture only as deep as its edge reaches; further in it is plain, or empty.
    const float edge = (static_cast<float>(shape.Outset() + shape.blur + 1) + std::ceil(shape.ringWidth)) / scale;
    // Compares the textured area that shallower sides would spare, in pixels. At scale 1, with a
    // reach of 40, an edge of 4 and a width of 200, that is 36 * 200 = 7200, well over the 1024
    // needed.
    const bool hasDeepSides = (reach.y - edge) * outer.width * scale * scale >= SmallestSaving ||
                              (reach.x - edge) * outer.height * scale * scale >= SmallestSaving;
    const Vector2 depth = hasDeepSides ? Min(reach, {edge, edge}) : reach;
    return {.columns = cut(outer.x, outer.width, reach.x),
            .rows = cut(outer.y, outer.height, reach.y),
            .sideColumns = cut(outer.x, outer.width, depth.x),
            .sideRows = cut(outer.y, outer.height, depth.y)};
}

/// Where a clock hand leaves the unit square, `turn` of the way round from twelve o'clock.
Vector2 ClockPoint(float turn, bool clockwise) {
    const float angle = turn * 2 * Pi;
    const Vector2 hand{clockwise ? std::sin(angle) : -std::sin(angle), std::cos(angle)};
    // Dividing by twice the longer component puts the point on the border of the square. An eighth
    // of a turn clockwise has equal components and gives the corner (1, 1); a quarter gives (1,
    // 0.5).
    return Vector2{0.5F, 0.5F} + hand / (2 * std::max(std::abs(hand.x), std::abs(hand.y)));
}

} // namespace

// The longer axis decides, so that a picture chosen by this is fine enough in both directions.
float Placement::Magnification() const {
    return std::sqrt(std::max(xAxis.LengthSquared(), yAxis.LengthSquared()));
}

// Neither turned nor mirrored. Only then do the mapped minimum and maximum of a rectangle describe
// it fully, which IsClippedAway and SnappedToPixels depend on.
bool Placement::IsUpright() const {
    return std::abs(xAxis.y) < UprightTolerance && std::abs(yAxis.x) < UprightTolerance && xAxis.x > 0 && yAxis.y > 0;
}

void DrawList::AddBox(Rect area, const BoxPaint& paint) {
    if (area.IsEmpty() || IsClippedAway(area.Expanded(paint.blur))) {
        return;
    }
    area = SnappedToPixels(area);
    // Taken from the snapped area before any inset, so the colours do not shift when a border
    // makes the fill smaller.
    const Gradient fill{paint.bottomColor.value_or(paint.color), paint.color, area.y, area.Max().y};
    const bool hasBorder = paint.borderWidth > 0 && paint.borderColor.a > 0;
    if (fill.top.a > 0 || fill.bottom.a > 0) {
        // Under a solid border the fill stops short, or it would show as a fringe around the corners.
        const float inset = hasBorder && paint.borderColor.a >= 1 && paint.radius > 0 ? paint.borderWidth / 2 : 0;
        // A radius of 8 under a border of 2 becomes 7, which keeps the fill's corner concentric
        // with the border. If the radius falls to zero or below, the fill gets square corners.
        AddRoundedShape(area.Expanded(-inset), paint.radius - inset, 0, paint.blur, fill);
    }
    if (hasBorder) {
        AddRoundedShape(area, paint.radius, paint.borderWidth, 0, {paint.borderColor, paint.borderColor});
    }
}

/// Stretches one small picture of a corner over nine cells, mirrored for the other three corners.
void DrawList::AddRoundedShape(Rect area, float radius, float ringWidth, float blur, const Gradient& gradient) {
    if (radius <= 0 && ringWidth <= 0 && blur <= 0) {
        AddFill(area, gradient);
        return;
    }
    const float halfSide = std::min(area.width, area.height) / 2;
    radius = Clamp(radius, 0.0F, halfSide);
    ringWidth = std::min(ringWidth, halfSide);
    // Caps the picture, not the shape: a radius of 400 at magnification 1 gives a scale of 0.4,
    // hence a picture of radius 160 that is drawn 2.5 times as large.
    const float scale = std::min(state.placement.Magnification(), LargestCorner / std::max({radius, blur, ringWidth}));
    // An inset can leave nothing of the box, and a collapsed placement gives a scale of 0. Written
    // with a negation, the test also stops a scale that is not a number.
    if (halfSide <= 0 || !(scale > 0)) {
        return;
    }
    // Whole pixels let shapes of nearly the same size ask for the same picture.
    const CornerShape shape{.radius = RoundToInt(radius * scale),
                            .ringWidth = std::ceil(ringWidth * scale / RingWidthStep) * RingWidthStep,
                            .blur = RoundToInt(blur * scale)};
    const AtlasRegion& corner = Atlas::Instance().Corner(shape);
    const auto [columns, rows, sideColumns, sideRows] = CutRoundedShape(area, shape, scale);
    const auto addCell = [&](const RoundedAxis& across, const RoundedAxis& up, std::size_t column, std::size_t row) {
        AddQuad(Cell(across.places, up.places, column, row), corner, Cell(across.parts, up.parts, column, row),
                gradient);
    };
    // Each pass adds two corners and the side between them, at the bottom and then at the top, and
    // one upright side, left and then right.
    for (const std::size_t end : {0, 2}) {
        addCell(columns, rows, 0, end);
        addCell(columns, rows, 2, end);
        addCell(columns, sideRows, 1, end);
        addCell(sideColumns, rows, end, 1);
    }
    if (ringWidth <= 0) {
        // A ring is empty inside, but a filled shape still lacks its middle. This is the part
        // between the corners' columns, from the bottom side to the top side.
        AddFill(Cell(columns.places, sideRows.places, 1, 1), gradient);
        // Shallow sides leave a strip next to each upright side. With corners 40 deep and sides 4
        // deep in a width of 200, the strips run from 4 to 40 and from 160 to 196. With full sides
        // they have no width, and AddQuad skips them.
        const Cuts besides{sideColumns.places[1], columns.places[1], columns.places[2], sideColumns.places[2]};
        AddFill(Cell(besides, rows.places, 0, 1), gradient);
        AddFill(Cell(besides, rows.places, 2, 1), gradient);
    }
}

void DrawList::AddFill(Rect area, const Gradient& gradient) {
    const float pixels = area.width * area.height * state.placement.xAxis.Length() * state.placement.yAxis.Length();
    // A fill of 100 by 100 pixels uses the atlas and can stay in the batch; one of 200 by 200 is
    // over the 32400 limit and goes without a texture.
    AddQuad(area, pixels < SmallestUntexturedFill ? Atlas::Instance().Solid() : AtlasRegion(), Whole, gradient);
}

void DrawList::AddSprite(Rect area, const Sprite& sprite, Color color) {
    AddSpritePart(area, sprite, Whole, color);
}

void DrawList::AddSpritePart(Rect area, const Sprite& sprite, Rect part, Color color) {
    if (area.IsEmpty() || IsClippedAway(area)) {
        return;
    }
    // The picture is chosen for the whole sprite: half of it drawn 50 wide needs the detail of one
    // 100 wide. A mirrored part has a negative size, hence the absolute values; a part of zero
    // size would divide by zero.
    const Vector2 wholeSize{area.width / std::abs(part.width), area.height / std::abs(part.height)};
    AddQuad(area, PictureFor(sprite, wholeSize), part, {color, color});
}

void DrawList::AddSlicedSprite(Rect area, const Sprite& sprite, SliceBorder border, Color color) {
    if (area.IsEmpty() || IsClippedAway(area)) {
        return;
    }
    const AtlasRegion picture = PictureFor(sprite, sprite.size);
    const Cuts columns = CutAxis(area.x, area.width, border.left, border.right);
    const Cuts rows = CutAxis(area.y, area.height, border.bottom, border.top);
    // The same borders as shares of the sprite: 10 units of a sprite 40 wide are 0.25. When the
    // area is too small, the places shrink but these shares do not, so the borders are squeezed
    // and not cropped.
    const Cuts partColumns = CutAxis(0, 1, border.left / sprite.size.x, border.right / sprite.size.x);
    const Cuts partRows = CutAxis(0, 1, border.bottom / sprite.size.y, border.top / sprite.size.y);
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            AddQuad(Cell(columns, rows, column, row), picture, Cell(partColumns, partRows, column, row),
                    {color, color});
        }
    }
}

void DrawList::AddTiledSprite(Rect area, const Sprite& sprite, Vector2 tileSize, Color color) {
    // Turns the limit from pixels into units, as the tile size is in units.
    const float smallest = SmallestTile / state.placement.Magnification();
    tileSize = Max(tileSize, {smallest, smallest});
    const AtlasRegion picture = PictureFor(sprite, tileSize);
    // Rounded up, so the last tile may be partial: a width of 100 with tiles of 30 takes 4, and
    // the last is 10 wide and shows a third of the picture.
    const Vector2Int count{CeilToInt(area.width / tileSize.x), CeilToInt(area.height / tileSize.y)};
    for (int row = 0; row < count.y; ++row) {
        for (int column = 0; column < count.x; ++column) {
            // Both ends are computed from the index, not summed up, so neighbouring tiles share
            // exactly the same edge and leave no gap.
            const Vector2 start = area.Min() + Scale(ToVector2({column, row}), tileSize);
            const Vector2 end = area.Min() + Scale(ToVector2({column + 1, row + 1}), tileSize);
            const Rect tile = Rect::FromMinMax(start, Min(end, area.Max()));
            AddQuad(tile, picture, {0, 0, tile.width / tileSize.x, tile.height / tileSize.y}, {color, color});
        }
    }
}

void DrawList::AddSpriteSector(Rect area, const Sprite& sprite, float amount, bool clockwise, Color color) {
    constexpr float Eighth = 0.125F;
    const AtlasRegion picture = PictureFor(sprite, area.Size());
    const auto cornerAt = [&](Vector2 fraction) {
        return Corner{state.placement.Apply(area.Min() + Scale(area.Size(), fraction)), picture.At(fraction), color};
    };
    amount = Clamp01(amount);
    // Eighths put a wedge boundary on every corner of the square, so each wedge ends on a single
    // straight side and cuts no corner off. An amount of 0.3 gives two full wedges and one from
    // 0.25 to 0.3; 0 gives none.
    for (float turn = 0; turn < amount; turn += Eighth) {
        const std::array wedge{cornerAt({0.5F, 0.5F}), cornerAt(ClockPoint(turn, clockwise)),
                               cornerAt(ClockPoint(std::min(turn + Eighth, amount), clockwise))};
        AddPolygon(wedge, picture.texture);
    }
}

void DrawList::AddWorldQuad(const std::array<Vector3, 4>& corners, const std::array<Color, 4>& colors,
                            const AtlasRegion& picture) {
    // The corners go round from bottom left over bottom right and top right to top left, and the
    // colours follow the same order. Tint, grey and additive still apply.
    AddVertex(corners[0], picture.bottomLeft, colors[0]);
    AddVertex(corners[1], {picture.topRight.x, picture.bottomLeft.y}, colors[1]);
    AddVertex(corners[2], picture.topRight, colors[2]);
    AddVertex(corners[3], {picture.bottomLeft.x, picture.topRight.y}, colors[3]);
    CloseFan(corners.size(), picture.texture);
}

void DrawList::Clear() {
    _vertices.clear();
    _indices.clear();
    _batches.clear();
    state = {};
    surface = {};
}

void DrawList::AddQuad(Rect area, const AtlasRegion& picture, Rect part, const Gradient& gradient) {
    if (area.IsEmpty()) {
        return;
    }
    const Placement& placement = state.placement;
    const Vector2 low = area.Min();
    const Vector2 high = area.Max();
    const Vector2 lowUv = picture.At(part.Min());
    const Vector2 highUv = picture.At(part.Max());
    // Sampled at the quad's own edges, so that the cells of one shape continue a common gradient.
    const Color bottom = gradient.At(low.y);
    const Color top = gradient.At(high.y);
    const std::array corners{Corner{placement.Apply(low), lowUv, bottom},
                             Corner{placement.Apply({high.x, low.y}), {highUv.x, lowUv.y}, bottom},
                             Corner{placement.Apply(high), highUv, top},
                             Corner{placement.Apply({low.x, high.y}), {lowUv.x, highUv.y}, top}};
    AddPolygon(corners, picture.texture);
}

void DrawList::AddPolygon(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture) {
    const auto isInside = [this](const Corner& corner) { return state.clip->Contains(corner.position); };
    // The clip is a rectangle, so a polygon with all corners inside lies inside as a whole. The
    // test for a clip must come first, since isInside reads it.
    if (!state.clip || std::all_of(corners.begin(), corners.end(), isInside)) {
        AddFan(corners, texture);
    } else {
        AddClippedPolygon(corners, texture);
    }
}

/// Cuts the polygon by each side of the clip in turn.
void DrawList::AddClippedPolygon(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture) {
    struct Side {
        Vector2 point;
        Vector2 inward;
    };
    const Rect& clip = *state.clip;
    const std::array sides{Side{clip.Min(), Vector2::Right}, Side{clip.Min(), Vector2::Up},
                           Side{clip.Max(), Vector2::Left}, Side{clip.Max(), Vector2::Down}};
    // Each pass reads the corners that the previous one wrote, so the two buffers take turns.
    std::array<std::array<Corner, MostCorners>, 2> buffers;
    for (std::size_t pass = 0; pass < sides.size(); ++pass) {
        auto& kept = buffers[pass % 2];
        std::size_t count = 0;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Corner& from = corners[i];
            const Corner& to = corners[(i + 1) % corners.size()];
            const float fromDepth = Dot(from.position - sides[pass].point, sides[pass].inward);
            const float toDepth = Dot(to.position - sides[pass].point, sides[pass].inward);
            // A corner exactly on the line counts as outside, but is not lost: the crossing
            // towards an inner neighbour falls on the corner itself.
            if (fromDepth > 0 && count < MostCorners) {
                kept[count++] = from;
            }
            if ((fromDepth > 0) != (toDepth > 0) && count < MostCorners) {
                // The depths lie on different sides of zero, so the divisor is never 0. From depth
                // 3 to depth -1, t is 0.75. Position, picture and colour share it, so the picture
                // does not slide.
                const float t = fromDepth / (fromDepth - toDepth);
                kept[count++] = {Lerp(from.position, to.position, t), Lerp(from.uv, to.uv, t),
                                 Lerp(from.color, to.color, t)};
            }
        }
        corners = std::span(kept).first(count);
    }
    AddFan(corners, texture);
}

void DrawList::AddFan(std::span<const Corner> corners, const std::shared_ptr<Texture>& texture) {
    // Clipping can leave no corners at all, and fewer than three make no triangle.
    if (corners.size() < 3) {
        return;
    }
    for (const Corner& corner : corners) {
        const Vector3 position = surface.origin + surface.right * corner.position.x + surface.up * corner.position.y;
        AddVertex(position, corner.uv, corner.color);
    }
    CloseFan(corners.size(), texture);
}

void DrawList::AddVertex(Vector3 position, Vector2 uv, Color color) {
    Pixel pixel = Pixel::From(color * state.tint);
    if (state.additive) {
        pixel.a = 0; // A premultiplied colour that covers nothing is added to what is behind.
    }
    // Grey travels with each vertex, so a change of it does not break the batch.
    _vertices.push_back({position, uv, pixel, state.grey ? 1.0F : 0.0F});
}

void DrawList::CloseFan(std::size_t cornerCount, const std::shared_ptr<Texture>& texture) {
    // Valid only while the fan's corners are the last vertices in the list.
    IndexFan(_vertices.size() - cornerCount, cornerCount, texture);
}

void DrawList::IndexFan(std::size_t firstCorner, std::size_t cornerCount, const std::shared_ptr<Texture>& texture) {
    // Only the last batch is compared, never an earlier one, because later shapes must be drawn
    // over earlier ones.
    if (_batches.empty() || _batches.back().texture != texture) {
        _batches.push_back({texture, static_cast<std::uint32_t>(_indices.size())});
    }
    const auto first = static_cast<std::uint32_t>(firstCorner);
    // Four corners from vertex 8 give the triangles 8, 9, 10 and 8, 10, 11. This needs a convex
    // polygon.
    for (std::uint32_t corner = 2; corner < cornerCount; ++corner) {
        _indices.push_back(first);
        _indices.push_back(first + corner - 1);
        _indices.push_back(first + corner);
        _batches.back().indexCount += 3;
    }
}

AtlasRegion DrawList::PictureFor(const Sprite& sprite, Vector2 drawnSize) const {
    return sprite.GetTexture()->RegionFor(drawnSize * state.placement.Magnification());
}

bool DrawList::IsClippedAway(Rect area) const {
    if (state.tint.a <= 0) {
        return true;
    }
    if (!state.clip || !state.placement.IsUpright()) {
        // For a turned or mirrored placement nothing is ruled out here; AddPolygon still clips it
        // exactly.
        return false;
    }
    return !state.clip->Overlaps(
        Rect::FromMinMax(state.placement.Apply(area.Min()), state.placement.Apply(area.Max())));
}

/// Edges that fall between pixels would be soft. A hairline keeps at least one pixel.
Rect DrawList::SnappedToPixels(Rect area) const {
    const Placement& placement = state.placement;
    if (!state.snapsToPixels || !placement.IsUpright()) {
        return area;
    }
    const auto rounded = [](Vector2 pixel) { return Vector2{std::round(pixel.x), std::round(pixel.y)}; };
    const auto inUnits = [&](Vector2 pixel) {
        return Scale(pixel - placement.origin, {1 / placement.xAxis.x, 1 / placement.yAxis.y});
    };
    const Vector2 low = rounded(placement.Apply(area.Min()));
    // An area from 3.1 to 3.3 pixels rounds to 3 at both ends, and is widened to run from 3 to 4.
    const Vector2 high = Max(rounded(placement.Apply(area.Max())), low + Vector2::One);
    return Rect::FromMinMax(inUnits(low), inUnits(high));
}

} // namespace Quor
