#pragma once

#include "engine/math/rect.h"
#include "engine/scene/object.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {
class Node;
}

/// The interface as a player sees it, for the driver and tests. Coordinates are pixels from the screen's top left
/// corner, as in a screenshot and as the `Input::Inject...` functions take them.
namespace Quor::Inspection {

/// A node that is active, not faded out, and at least partly on the screen and inside its clip.
struct VisibleObject {
    Ref<Node> Target;
    std::string Path;
    Rect Area;
    /// What its own text shows, without tags.
    std::string Text;
    /// Where a tap would reach it. Nothing when it takes no taps, is disabled or is covered.
    std::optional<Vector2> TapPoint;
};

/// Back to front. Only nodes that themselves handle pointers have a tap point.
std::vector<VisibleObject> VisibleObjects();

/// By name or by the end of a path: the frontmost match that can be tapped, or else the frontmost. A label has its
/// button's tap point, and a node that wraps a button has that button's.
std::optional<VisibleObject> Find(std::string_view name);

} // namespace Quor::Inspection
