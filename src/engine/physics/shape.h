#pragma once

#include "engine/math/bounds.h"
#include "engine/math/quaternion.h"

#include <optional>

namespace Quor {

/// A convex solid placed in the world: everything within `Radius` of an oriented box. A box of no size makes it a
/// sphere, and one that has only length a capsule.
struct Shape {
    Vector3 Center;
    Quaternion Rotation;
    Vector3 HalfSize;
    float Radius = 0;

    static Shape Point(Vector3 position) { return {.Center = position}; }
    static Shape Sphere(Vector3 center, float radius) { return {.Center = center, .Radius = radius}; }
    /// The two points are the centres of the round ends.
    static Shape Capsule(Vector3 first, Vector3 second, float radius);
    static Shape Box(Vector3 center, Vector3 halfSize, Quaternion rotation = {});

    Shape Moved(Vector3 offset) const { return {Center + offset, Rotation, HalfSize, Radius}; }
    Bounds GetBounds() const;
};

/// Where a moving shape first touches another.
struct Impact {
    float Distance = 0;
    Vector3 Point;
    /// Of the surface that was hit.
    Vector3 Normal;
};

/// The shortest move that takes one shape out of another.
struct Penetration {
    Vector3 Direction;
    float Depth = 0;
};

/// What a sweep makes of a shape that it overlaps before it has moved.
enum class StartOverlap {
    /// It is passed through. One that only the moving shape's rounding has entered still blocks the way further in, so
    /// that a unit that cuts a corner is not pushed into the rock.
    Skip,
    /// It is hit at distance 0, with the normal against the direction.
    Report,
};

/// Whether the shapes overlap, or come within `margin` of each other.
bool Touches(const Shape& first, const Shape& second, float margin = 0);
/// `direction` has length 1.
std::optional<Impact> Sweep(const Shape& moving, Vector3 direction, float distance, const Shape& target,
                            StartOverlap startOverlap);
/// How to move `shape` out of `obstacle`; nothing when they are apart.
std::optional<Penetration> ComputePenetration(const Shape& shape, const Shape& obstacle);

} // namespace Quor
