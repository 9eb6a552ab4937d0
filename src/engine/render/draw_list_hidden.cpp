/*
 * Walks a finished draw list from its last painted shape back to its first and rebuilds the
 * indices from what can be seen. Large opaque upright quads become covers; a shape further back is
 * dropped if one cover encloses it, cut around the covers if it is a large upright quad, or else
 * kept whole. Cut pieces get new vertices, and the corners they replace stay behind without an
 * index. The walk relies on the index order in which fans were added and leaves it reversed, so a
 * list goes through once before `Clear`.
 */
#include "engine/render/draw_list.h"
#include "engine/render/picture_cells.h"
#include "engine/render/pictures/texture.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace Quor {
namespace {

/// In pixels. A cut that spares less than this costs more in triangles than it saves.
constexpr float SmallestCut = 48 * 48;
/// An edge this near to the border between two pixels lies on it.
constexpr float EdgeTolerance = 0.01F;

// Two negative sides would multiply to a positive area, hence the test.
float AreaOf(Rect rect) {
    return rect.IsEmpty() ? 0 : rect.width * rect.height;
}

bool Encloses(Rect outer, Rect inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.Max().x <= outer.Max().x && inner.Max().y <= outer.Max().y;
}

Rect WholePixelsWithin(Rect rect) {
    const Rect wider = rect.Expanded(EdgeTolerance);
    return Rect::FromMinMax({std::ceil(wider.x), std::ceil(wider.y)},
                            {std::floor(wider.Max().x), std::floor(wider.Max().y)});
}

// From 100 to 200 at share 0.25 gives 125. Equal ends stay as they are, so a cut leaves an opaque
// quad opaque.
Pixel Blend(Pixel from, Pixel to, float share) {
    const auto channel = [&](std::uint8_t Pixel::* member) {
        return static_cast<std::uint8_t>(RoundToInt(std::lerp<float>(from.*member, to.*member, share)));
    };
    return {channel(&Pixel::r), channel(&Pixel::g), channel(&Pixel::b), channel(&Pixel::a)};
}

Rect BoundsOf(std::span<const DrawVertex> corners) {
    Vector2 low = corners.front().position.XY();
    Vector2 high = low;
    for (const DrawVertex& corner : corners) {
        low = Min(low, corner.position.XY());
        high = Max(high, corner.position.XY());
    }
    return Rect::FromMinMax(low, high);
}

/// A polygon whose sides and picture are square with the screen, and whose colour changes only with height.
class UprightQuad {
public:
    static std::optional<UprightQuad> Of(std::span<const DrawVertex> corners, Rect bounds) {
        const auto at = [&](Vector2 point) -> const DrawVertex* {
            const auto found = std::ranges::find_if(
                corners, [&](const DrawVertex& each) { return Distance(each.position.XY(), point) < EdgeTolerance; });
            return found == corners.end() ? nullptr : &*found;
        };
        const DrawVertex* low = at(bounds.Min());
        const DrawVertex* high = at(bounds.Max());
        const DrawVertex* lowRight = at({bounds.Max().x, bounds.y});
        // The bottom right corner must have its v near the bottom left's and its u near the top
        // right's. With uv (0, 0) at `low` and (1, 1) at `high`, (1, 0) passes; a picture turned
        // by a quarter has (0, 1) here and is refused. Mirrored pictures pass.
        if (!low || !high || !lowRight || !at({bounds.x, bounds.Max().y}) || lowRight->color != low->color ||
            std::abs(lowRight->uv.y - low->uv.y) > std::abs(lowRight->uv.y - high->uv.y) ||
            std::abs(lowRight->uv.x - high->uv.x) > std::abs(lowRight->uv.x - low->uv.x)) {
            return std::nullopt;
        }
        return UprightQuad(*low, *high);
    }

    DrawVertex At(Vector2 point) const {
        const Vector2 share{InverseLerp(_low.position.x, _high.position.x, point.x),
                            InverseLerp(_low.position.y, _high.position.y, point.y)};
        return {{point.x, point.y, _low.position.z},
                _low.uv + Scale(_high.uv - _low.uv, share),
                Blend(_low.color, _high.color, share.y),
                _low.grey};
    }

    /// The pixels through which nothing shows.
    Rect OpaqueArea(Texture* texture) const {
        if (_low.color.a != UINT8_MAX || _high.color.a != UINT8_MAX) {
            return {};
        }
        const Rect core = texture != nullptr ? texture->OpaqueCore() : Rect();
        // An equal u or v at both corners would make `PointOf` divide by zero.
        if (texture != nullptr && (core.IsEmpty() || _low.uv.x == _high.uv.x || _low.uv.y == _high.uv.y)) {
            return {};
        }
        const Vector2 first = texture != nullptr ? PointOf(core.Min()) : _low.position.XY();
        const Vector2 second = texture != nullptr ? PointOf(core.Max()) : _high.position.XY();
        return WholePixelsWithin(Rect::FromMinMax(Min(first, second), Max(first, second)));
    }

private:
    UprightQuad(const DrawVertex& low, const DrawVertex& high) : _low(low), _high(high) {}

    /// The nearest point of the quad to where a texture coordinate is drawn.
    Vector2 PointOf(Vector2 uv) const {
        // If u runs from 0.25 to 0.75, a core edge at 0.5 lies halfway across, and one at 0 is
        // clamped to the left side.
        const Vector2 share{Clamp01((uv.x - _low.uv.x) / (_high.uv.x - _low.uv.x)),
                            Clamp01((uv.y - _low.uv.y) / (_high.uv.y - _low.uv.y))};
        return _low.position.XY() + Scale((_high.position - _low.position).XY(), share);
    }

    // Copies, since cutting appends to the vertex list, which may move the corners they came from.
    DrawVertex _low;
    DrawVertex _high;
};

/// Calls `keep` with each piece of the area that the covers leave in view.
void ForEachUncovered(Rect area, std::span<const Rect> covers, const auto& keep) {
    if (area.IsEmpty()) {
        return;
    }
    // The covers passed over here overlap the area too little to be worth a cut, and its pieces no
    // more than that, so the recursion goes on with those that follow.
    const auto cover = std::ranges::find_if(
        covers, [&](Rect each) { return Encloses(each, area) || AreaOf(each.Intersection(area)) >= SmallestCut; });
    if (cover == covers.end()) {
        keep(area);
        return;
    }
    const Vector2 low = Max(area.Min(), cover->Min());
    const Vector2 high = Min(area.Max(), cover->Max());
    // Strips of full width below and above, and between them what is left and right of the cover.
    // An area of 100 by 100 with a cover from (20, 30) to (80, 90) leaves 100 by 30, twice 20 by
    // 60, and 100 by 10. A cover that encloses the area leaves empty pieces, which end the
    // recursion.
    for (const Rect piece :
         {Rect::FromMinMax(area.Min(), {area.Max().x, low.y}), Rect::FromMinMax({area.x, low.y}, {low.x, high.y}),
          Rect::FromMinMax({high.x, low.y}, {area.Max().x, high.y}), Rect::FromMinMax({area.x, high.y}, area.Max())}) {
        ForEachUncovered(piece, std::span(cover + 1, covers.end()), keep);
    }
}

} // namespace

/// Goes from front to back, so the new list comes out in reverse. Its triangles need no particular winding.
bool DrawList::RemoveHidden(Rect screen, PictureCells* cells) {
    const std::vector<std::uint32_t> indices = std::exchange(_indices, {});
    const std::vector<DrawBatch> batches = std::exchange(_batches, {});
    _indices.reserve(indices.size());
    std::vector<Rect> covers;
    if (cells != nullptr) {
        cells->Begin(screen);
    }
    for (const DrawBatch& batch : batches | std::views::reverse) {
        for (std::uint32_t end = batch.firstIndex + batch.indexCount; end > batch.firstIndex;) {
            // The last triangle of a fan holds the fan's first and last corners. Indices 8 9 10 8
            // 10 11 give first corner 8 and count 4, and `end` moves back by 6.
            const std::uint32_t firstCorner = indices[end - 3];
            const std::uint32_t cornerCount = indices[end - 1] - firstCorner + 1;
            end -= 3 * (cornerCount - 2);
            KeepUncovered(firstCorner, cornerCount, batch.texture, screen, covers, cells);
        }
    }
    std::ranges::reverse(_indices);
    std::ranges::reverse(_batches);
    for (DrawBatch& batch : _batches) {
        // Of 18 indices, a batch that held 0 to 5 holds 12 to 17 after the reversal.
        batch.firstIndex = static_cast<std::uint32_t>(_indices.size()) - batch.firstIndex - batch.indexCount;
    }
    // Covers that hide the screen only together do not count.
    return std::ranges::any_of(covers, [&](Rect cover) { return Encloses(cover, screen); });
}

void DrawList::KeepUncovered(std::size_t firstCorner, std::size_t cornerCount, const std::shared_ptr<Texture>& texture,
                             Rect screen, std::vector<Rect>& covers, PictureCells* cells) {
    const auto corners = std::span(_vertices).subspan(firstCorner, cornerCount);
    const Rect bounds = BoundsOf(corners);
    const Rect shown = bounds.Intersection(screen);
    if (shown.IsEmpty() || std::ranges::any_of(covers, [&](Rect cover) { return Encloses(cover, shown); })) {
        return;
    }
    if (cells != nullptr) {
        cells->Add(shown, corners, texture.get(), covers);
    }
    const auto quad = AreaOf(shown) >= SmallestCut ? UprightQuad::Of(corners, bounds) : std::nullopt;
    if (!quad) {
        IndexFan(firstCorner, cornerCount, texture);
        return;
    }
    ForEachUncovered(shown, covers, [&](Rect piece) {
        const Vector2 low = piece.Min();
        const Vector2 high = piece.Max();
        _vertices.insert(_vertices.end(),
                         {quad->At(low), quad->At({high.x, low.y}), quad->At(high), quad->At({low.x, high.y})});
        CloseFan(4, texture);
    });
    // Added after the quad's own pieces, or it would hide them. Covers stay sorted from large to
    // small, so the largest are tried first.
    if (const Rect opaque = quad->OpaqueArea(texture.get()); AreaOf(opaque) >= SmallestCut) {
        const auto isLarger = [](Rect a, Rect b) { return AreaOf(a) > AreaOf(b); };
        covers.insert(std::ranges::upper_bound(covers, opaque, isLarger), opaque);
    }
}

} // namespace Quor
