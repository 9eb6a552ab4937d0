/*
 * Keeps a box as its lowest and highest corners, and each method returns a new box.
 */
#pragma once

#include "engine/math/vector.h"

namespace Quor {

/// An axis-aligned box in the world.
struct Bounds {
    Vector3 Min;
    Vector3 Max;

    constexpr Bounds Moved(Vector3 offset) const { return {Min + offset, Max + offset}; }
    // A margin of 1 makes the box 2 longer on each axis, and a negative one shrinks it.
    constexpr Bounds Expanded(float margin) const { return {Min - Vector3::One * margin, Max + Vector3::One * margin}; }
    constexpr Bounds Union(const Bounds& other) const { return {Quor::Min(Min, other.Min), Quor::Max(Max, other.Max)}; }
};

} // namespace Quor
