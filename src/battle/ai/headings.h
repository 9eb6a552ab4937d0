#pragma once

#include "engine/math/quaternion.h"
#include "engine/scene/object.h"

#include <optional>

namespace Quor {

class Node;

/// How a unit faces when it appears.
enum class PopupHeading {
    DefaultDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    TargetDirection,
    RandomDirection,
};

/// How it faces while it stands.
enum class StayHeading {
    KeepDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    TargetDirection,
    RandomDirection,
};

/// How it faces while it moves.
enum class MoveHeading { MoveDirection, UnderDirection, UpDirection, RightDirection, LeftDirection, TargetDirection };

/// How it faces while it attacks.
enum class CharacterHeading {
    TargetDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    RandomDirection,
    Spin,
    KeepDirection,
};

namespace Headings {

/// All these enumerations, and the direction of an attack, give the four sides of the screen the same numbers.
/// Nothing for any other number.
std::optional<Vector3> ScreenDirection(int heading);

/// Turns the node to the side of the screen that the heading names, if it names one.
void FaceScreenSide(Ref<Node> node, int heading);
void FaceRandomly(Ref<Node> node);
/// Stays upright, and stays as it is for a direction that is vertical or zero.
void FaceAlong(Ref<Node> node, Vector3 direction);

/// A positive angle turns +z towards +x.
Vector3 Yawed(Vector3 direction, float degrees);

} // namespace Headings

} // namespace Quor
