#pragma once

#include "engine/math/vector.h"

namespace Quor {

/// An axis-aligned box in the world.
struct Bounds {
    Vector3 Min;
    Vector3 Max;

    constexpr Vector3 Center() const { return (Min + Max) / 2; }
    constexpr Vector3 Size() const { return Max - Min; }
    constexpr Bounds Moved(Vector3 offset) const { return {Min + offset, Max + offset}; }
    constexpr Bounds Expanded(float margin) const { return {Min - Vector3::One * margin, Max + Vector3::One * margin}; }
    constexpr Bounds Union(const Bounds& other) const { return {Quor::Min(Min, other.Min), Quor::Max(Max, other.Max)}; }
    constexpr Vector3 ClosestPoint(Vector3 point) const { return Quor::Min(Quor::Max(point, Min), Max); }

    constexpr bool Overlaps(const Bounds& other) const {
        // Combined without branches: in a scan of many boxes, which side fails first is unpredictable.
        bool overlaps = Min.x <= other.Max.x;
        overlaps &= other.Min.x <= Max.x;
        overlaps &= Min.z <= other.Max.z;
        overlaps &= other.Min.z <= Max.z;
        return overlaps && Min.y <= other.Max.y && other.Min.y <= Max.y;
    }
};

} // namespace Quor
