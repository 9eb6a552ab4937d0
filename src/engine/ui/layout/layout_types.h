#pragma once

#include "engine/math/rect.h"
#include "engine/math/vector.h"

#include <optional>
#include <string_view>

namespace Quor {

enum class Axis { X, Y };

constexpr float& Along(Vector2& vector, Axis axis) {
    return axis == Axis::X ? vector.x : vector.y;
}
constexpr float Along(const Vector2& vector, Axis axis) {
    return axis == Axis::X ? vector.x : vector.y;
}

/// A margin or padding. Written "all", "vertical horizontal", "top horizontal bottom" or "top right bottom left".
struct Edges {
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
    float Left = 0;

    float Sum(Axis axis) const { return axis == Axis::X ? Left + Right : Top + Bottom; }
    Rect Inset(Rect area) const;
    Rect Outset(Rect area) const;
    bool operator==(const Edges&) const = default;
};

/// A width or height: a number, "fit" for that of the content, or "auto" to leave it to the place the node is in.
struct Length {
    std::optional<float> Units;
    bool Fits = false;

    bool IsAuto() const { return !Units && !Fits; }
    bool operator==(const Length&) const = default;
};

/// Where things go along one axis. `Start` is the left or the top, and may be written so.
enum class Alignment { Auto, Start, Center, End, Stretch, Between };

/// Where a node is pinned in its parent: "fill", "center", "top", "bottom-left", "center-right", "top-center"...
struct Anchor {
    Alignment Horizontal = Alignment::Auto;
    Alignment Vertical = Alignment::Auto;

    bool operator==(const Anchor&) const = default;
};

/// How much room something wants along one axis, and the least it can do with.
struct Extent {
    float Least = 0;
    float Preferred = 0;

    Extent Plus(float units) const { return {Least + units, Preferred + units}; }
    Extent Plus(Extent other) const { return {Least + other.Least, Preferred + other.Preferred}; }
    Extent AtLeast(Extent other) const;
};

bool ParseField(std::string_view text, Edges& value);
bool ParseField(std::string_view text, Length& value);
bool ParseField(std::string_view text, Alignment& value);
bool ParseField(std::string_view text, Anchor& value);

} // namespace Quor
