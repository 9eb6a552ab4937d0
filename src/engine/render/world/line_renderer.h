#pragma once

#include "engine/render/pictures/sprite.h"
#include "engine/render/world/facing.h"
#include "engine/render/world/renderer.h"

#include <deque>
#include <span>

namespace Quor {

/// The base of lines and trails: a band through a row of points.
class RibbonRenderer : public FlatRenderer {
public:
    float Width = 0.1F;
    /// At the last point. The colour multiplies `Color`.
    std::optional<float> EndWidth;
    Quor::Color EndColor = Quor::Color::White;
    /// Drawn along each segment, left to right. Without one the band is solid.
    Shared<Sprite> Picture;
    /// `Ground` lays the band flat; otherwise it turns to the camera.
    Quor::Facing Facing = Quor::Facing::Camera;

protected:
    void DrawRibbon(WorldCanvas& canvas, std::span<const Vector3> points) const;

private:
    FIELDS(Width, EndWidth, EndColor, Picture, Facing)
};

/// A band through given points.
class LineRenderer final : public RibbonRenderer {
public:
    void Draw(WorldCanvas& canvas) override;

    std::vector<Vector3> Points;
    /// Whether the points are in the world rather than relative to the node.
    bool WorldSpace = false;
    FIELDS(Points, WorldSpace)
};

/// A band that its node leaves behind. It starts afresh each time it is enabled.
class TrailRenderer final : public RibbonRenderer {
public:
    TrailRenderer();
    void Draw(WorldCanvas& canvas) override;
    void Clear() { _marks.clear(); }

    float Lifetime = 0.25F;
    bool Emitting = true;

private:
    /// Where the node was at a time.
    struct Mark {
        Vector3 position;
        double time = 0;
    };

    void OnEnable() override { Clear(); }
    void LateUpdate() override;

    /// Newest first.
    std::deque<Mark> _marks;
    FIELDS(Lifetime, Emitting)
};

} // namespace Quor
