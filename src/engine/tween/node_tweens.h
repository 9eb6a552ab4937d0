#pragma once

#include "engine/math/vector.h"
#include "engine/tween/tween.h"

#include <vector>

namespace Quor {

class Node;

enum class Space { World, Local };

/// How a node trembles.
struct Shake {
    float Strength = 1;
    /// Jolts a second.
    int Vibrato = 10;
    /// By how many degrees a jolt may miss the opposite of the one before.
    float Randomness = 90;
    /// Keeps to whole units.
    bool Snapping = false;
    bool FadeOut = true;
};

/// Tweens of a node's pose. Each starts from where the node is when it begins to run.
namespace Tweens {

Tween Move(Owner owner, Ref<Node> node, Vector3 to, float seconds, Space space = Space::World);
/// These three leave the other axes to others.
Tween MoveX(Owner owner, Ref<Node> node, float to, float seconds, Space space = Space::World);
Tween MoveY(Owner owner, Ref<Node> node, float to, float seconds, Space space = Space::World);
Tween MoveZ(Owner owner, Ref<Node> node, float to, float seconds, Space space = Space::World);

Tween Scale(Owner owner, Ref<Node> node, Vector3 to, float seconds);
Tween Scale(Owner owner, Ref<Node> node, float to, float seconds);

/// Takes the short way to the angles. A relative one turns by them in full, even past a whole turn.
Tween Rotate(Owner owner, Ref<Node> node, Vector3 degrees, float seconds, Space space = Space::World);

/// In local x and y, ending where it began.
Tween ShakePosition(Owner owner, Ref<Node> node, float seconds, Shake shake);
/// Moves to `to` in hops of `height`.
Tween Jump(Owner owner, Ref<Node> node, Vector3 to, float height, int hops, float seconds, Space space = Space::World);
/// Follows a smooth curve through the points, at an even speed but for the ease.
Tween Path(Owner owner, Ref<Node> node, std::vector<Vector3> points, float seconds, Space space = Space::World);

} // namespace Tweens
} // namespace Quor
