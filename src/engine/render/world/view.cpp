/*
 * Converts between world space, screen pixels and clip space for one camera, and tests spheres
 * against what it sees. Points are first measured from the eye along its unit axes; perspective
 * then divides by the depth, while an orthographic view does not. `ToWorld` undoes `ToScreen`
 * because the depth is carried along in z.
 */
#include "engine/render/world/view.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr float SmallestDepth = 1e-4F;

/// One row of a matrix: a linear function of a point.
struct Row {
    Vector3 gradient;
    float constant = 0;
};

// Takes rows but writes them out column by column, as `Matrix` is stored.
Matrix FromRows(Row x, Row y, Row z, Row w) {
    return {x.gradient.x, y.gradient.x, z.gradient.x, w.gradient.x, x.gradient.y, y.gradient.y,
            z.gradient.y, w.gradient.y, x.gradient.z, y.gradient.z, z.gradient.z, w.gradient.z,
            x.constant,   y.constant,   z.constant,   w.constant};
}

} // namespace

float View::PixelsPerUnit(float depth) const {
    // Keeps the depth away from zero, so the division stays finite, but preserves its sign for
    // points behind the eye.
    const float distance = std::copysign(std::max(std::abs(depth), SmallestDepth), depth);
    // With 1080 pixels, a half height of 0.5 and a depth of 10, one unit covers 1080 / (2 * 0.5 *
    // 10) = 108 pixels.
    return pixels.y / (2 * halfHeight * (orthographic ? 1 : distance));
}

bool View::Sees(Vector3 centre, float radius) const {
    const Vector3 offset = centre - eye.origin;
    const float depth = Dot(offset, eye.z);
    if (depth + radius < nearPlane || depth - radius > farPlane) {
        return false;
    }
    // Measured at the far side of the sphere, where the view is widest. This may let through a
    // sphere just outside, but does not reject one that reaches into view.
    const float reachUp = halfHeight * (orthographic ? 1 : depth + radius);
    const float reachAcross = reachUp * pixels.x / pixels.y;
    return std::abs(Dot(offset, eye.y)) - radius <= reachUp && std::abs(Dot(offset, eye.x)) - radius <= reachAcross;
}

Vector3 View::ToScreen(Vector3 point) const {
    const Vector3 offset = point - eye.origin;
    const float depth = Dot(offset, eye.z);
    return ToVector3(pixels / 2 + Vector2{Dot(offset, eye.x), Dot(offset, eye.y)} * PixelsPerUnit(depth), depth);
}

Vector3 View::ToWorld(Vector3 screenPoint) const {
    return eye.Point(ToVector3((screenPoint.XY() - pixels / 2) / PixelsPerUnit(screenPoint.z), screenPoint.z));
}

Matrix View::WorldToClip() const {
    const auto along = [this](Vector3 axis, float scale, float shift) {
        return Row{axis * scale, shift - Dot(axis, eye.origin) * scale};
    };
    const Row x = along(eye.x, pixels.y / (pixels.x * halfHeight), 0);
    const Row y = along(eye.y, 1 / halfHeight, 0);
    const float range = farPlane - nearPlane;
    if (orthographic) {
        return FromRows(x, y, along(eye.z, 2 / range, -(farPlane + nearPlane) / range), {Vector3::Zero, 1});
    }
    // Once divided by w, which is the depth, the near plane lands on -1 and the far plane on 1.
    // For planes at 1 and 3 the row is 2 * depth - 3, giving -1 / 1 and 3 / 3.
    const Row z = along(eye.z, (farPlane + nearPlane) / range, -2 * farPlane * nearPlane / range);
    return FromRows(x, y, z, along(eye.z, 1, 0));
}

Matrix PixelsToClip(Vector2Int size) {
    const Vector2 half = ToVector2(size) / 2;
    // For a width of 800, x = 0 becomes -1 and x = 800 becomes 1.
    return FromRows({Vector3::Right / half.x, -1}, {Vector3::Up / half.y, -1}, {}, {Vector3::Zero, 1});
}

} // namespace Quor
