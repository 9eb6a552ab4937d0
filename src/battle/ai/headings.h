#pragma once

#include "engine/math/quaternion.h"
#include "engine/scene/object.h"
#include "protocol/character_const.h"

#include <optional>

namespace Quor {

class Node;

namespace Headings {

/// All enumerations of headings, and the direction of an attack, give the four sides of the screen the same numbers.
/// Nothing for any other heading.
std::optional<Vector3> ScreenDirection(StayHeading heading);

template <class Heading>
std::optional<Vector3> ScreenDirection(Heading heading) {
    return ScreenDirection(static_cast<StayHeading>(heading));
}

void FaceRandomly(Ref<Node> node);
/// Stays upright, and stays as it is for a direction that is vertical or zero.
void FaceAlong(Ref<Node> node, Vector3 direction);
/// Turns the node to the side of the screen that the heading names, if it names one.
template <class Heading>
void FaceScreenSide(Ref<Node> node, Heading heading) {
    if (const auto direction = ScreenDirection(heading)) {
        FaceAlong(node, *direction);
    }
}

/// How much of a remaining turn to make in this frame, when that share of it is made in a sixtieth of a second.
float ShareOfTurn(float share);

/// A positive angle turns +z towards +x.
Vector3 Yawed(Vector3 direction, float degrees);

} // namespace Headings

} // namespace Quor
