/*
 * Draws bands through rows of points: a line's points are given, a trail's are marks that its node
 * drops as it moves. Both hand world points to DrawRibbon, which sets a left and a right edge at
 * each point and joins neighbours with quads. A trail ages and adds marks in LateUpdate, and Draw
 * passes them on newest first, so the band starts near the node.
 */
#include "engine/render/world/line_renderer.h"

#include "engine/loop/time.h"
#include "engine/render/pictures/atlas.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/world_canvas.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr float ShortestTrailStep = 0.05F;
constexpr Vector2 RibbonPicturePixels{64, 64};

} // namespace

REGISTER_COMPONENT(LineRenderer);
REGISTER_COMPONENT(TrailRenderer);

void RibbonRenderer::DrawRibbon(WorldCanvas& canvas, std::span<const Vector3> points) const {
    // With one point, last would be 0, and progress divides by it.
    if (points.size() < 2) {
        return;
    }
    struct Rung {
        Vector3 left;
        Vector3 right;
        Quor::Color color;
    };
    const std::size_t last = points.size() - 1;
    const Vector3 normal = Facing == Quor::Facing::Ground ? Vector3::Down : canvas.GetView().eye.z;
    const float scale = GetNode()->WorldScale().x;
    const auto rungAt = [&](std::size_t i) {
        const float progress = static_cast<float>(i) / static_cast<float>(last);
        // At an inner point the direction runs from the neighbour before to the one after, which
        // evens out the bend: point 1 of three uses points[2] - points[0]. An end uses its one
        // segment.
        const Vector3 direction = points[std::min(i + 1, last)] - points[std::max<std::size_t>(i, 1) - 1];
        const float width = Lerp(Width, EndWidth.value_or(Width), progress) * scale;
        const Vector3 side = Cross(normal, direction).Normalized() * (width / 2);
        return Rung{points[i] + side, points[i] - side, Lerp(Quor::Color::White, EndColor, progress)};
    };

    const AtlasRegion picture =
        Picture ? Picture->GetTexture()->RegionFor(RibbonPicturePixels) : Atlas::Instance().Solid();
    DrawList& list = ListIn(canvas);
    Rung from = rungAt(0);
    for (std::size_t i = 1; i <= last; ++i) {
        const Rung to = rungAt(i);
        list.AddWorldQuad({from.right, to.right, to.left, from.left}, {from.color, to.color, to.color, from.color},
                          picture);
        from = to;
    }
}

void LineRenderer::Draw(WorldCanvas& canvas) {
    const Basis basis = WorldSpace ? Basis() : BasisOf(*GetNode());
    std::vector<Vector3> points(Points.size());
    std::transform(Points.begin(), Points.end(), points.begin(), [&](Vector3 point) { return basis.Point(point); });
    DrawRibbon(canvas, points);
}

TrailRenderer::TrailRenderer() {
    // The last point is the oldest mark, so the trail narrows and fades towards its tail.
    EndWidth = 0;
    EndColor = Quor::Color::White.WithAlpha(0);
}

void TrailRenderer::LateUpdate() {
    // The oldest mark is at the back, so the loop can stop at the first that is young enough.
    while (!_marks.empty() && Time::Now() - _marks.back().time > Lifetime) {
        _marks.pop_back();
    }
    const Vector3 position = GetNode()->Position();
    // A resting node soon shows no band: its old marks expire, and the single new one is too few
    // to draw.
    if (Emitting && (_marks.empty() || Distance(position, _marks.front().position) >= ShortestTrailStep)) {
        _marks.push_front({position, Time::Now()});
    }
}

void TrailRenderer::Draw(WorldCanvas& canvas) {
    std::vector<Vector3> points(_marks.size());
    std::transform(_marks.begin(), _marks.end(), points.begin(), [](const Mark& mark) { return mark.position; });
    DrawRibbon(canvas, points);
}

} // namespace Quor
