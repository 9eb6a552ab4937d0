#pragma once

#include "engine/math/vector.h"

namespace Quor {

/// An axis-aligned rectangle, given by its lowest corner and its size.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static constexpr Rect FromMinMax(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }

    /// The low edges belong to the rectangle and the high ones do not.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
    }

    constexpr bool Overlaps(const Rect& other) const { return !Intersection(other).IsEmpty(); }

    constexpr Rect Intersection(const Rect& other) const {
        const Vector2 min = Quor::Max(Min(), other.Min());
        const Vector2 max = Quor::Min(Max(), other.Max());
        return FromMinMax(min, Quor::Max(min, max));
    }

    constexpr Rect Union(const Rect& other) const {
        return FromMinMax(Quor::Min(Min(), other.Min()), Quor::Max(Max(), other.Max()));
    }

    /// Grown on every side; a negative margin shrinks it.
    constexpr Rect Expanded(float margin) const {
        return {x - margin, y - margin, width + 2 * margin, height + 2 * margin};
    }

    constexpr bool operator==(const Rect&) const = default;
};

} // namespace Quor
