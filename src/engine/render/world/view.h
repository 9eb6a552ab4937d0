#pragma once

#include "engine/math/vector.h"

#include <array>

namespace Quor {

/// A frame of reference: where something is, and its axes with their lengths.
struct Basis {
    Vector3 x{1, 0, 0};
    Vector3 y{0, 1, 0};
    Vector3 z{0, 0, 1};
    Vector3 origin;

    Vector3 Direction(Vector3 local) const { return x * local.x + y * local.y + z * local.z; }
    Vector3 Point(Vector3 local) const { return origin + Direction(local); }
};

/// A 4x4 matrix, column by column.
using Matrix = std::array<float, 16>;

/// What a camera sees at one moment.
struct View {
    /// Unit axes; the camera looks along z.
    Basis eye;
    bool orthographic = false;
    /// Half the height of the picture in world units: at a distance of 1, or at any distance when orthographic.
    float halfHeight = 1;
    float nearPlane = 0;
    float farPlane = 1;
    Vector2 pixels{1, 1};

    float Depth(Vector3 point) const { return Dot(point - eye.origin, eye.z); }
    float PixelsPerUnit(float depth) const;
    bool Sees(Vector3 centre, float radius) const;
    /// Pixels from the bottom left corner in x and y, and the depth in z.
    Vector3 ToScreen(Vector3 point) const;
    Vector3 ToWorld(Vector3 screenPoint) const;
    Matrix WorldToClip() const;
};

/// Maps pixels from the bottom left corner of a target to clip space.
Matrix PixelsToClip(Vector2Int size);

} // namespace Quor
