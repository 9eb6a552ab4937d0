#pragma once

#include "engine/math/vector.h"
#include "engine/scene/object.h"

#include <vector>

namespace Quor {

class Component;
class Node;

/// One finger's state, from its press to its release. Positions are screen pixels, y up.
struct PointerEvent {
    int PointerId = 0;
    Vector2 Position;
    /// The movement in this frame.
    Vector2 Delta;
    Vector2 PressPosition;
    /// The frontmost node under the finger.
    Ref<Node> Hit;
    /// Who is told of the release, of the click and of the drag. A handler hands over by changing them.
    Ref<Node> PressTarget;
    Ref<Node> ClickTarget;
    Ref<Node> DragTarget;
    bool IsDragging = false;
};

// An enabled component that implements one of these gets that event. An event goes to the nearest node, from the one
// that was hit upwards, that handles it.

/// A finger came down.
struct IPointerDownHandler {
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
};

/// The finger that pressed the node was lifted, or began to drag another node.
struct IPointerUpHandler {
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};

/// The finger that pressed the node was lifted over it.
struct IPointerClickHandler {
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

/// A finger left the node and its children, or was lifted from them.
struct IPointerExitHandler {
    virtual ~IPointerExitHandler() = default;
    virtual void OnPointerExit(PointerEvent& event) = 0;
};

/// Takes the drags that start on the node or its children.
struct IDragHandler {
    virtual ~IDragHandler() = default;
    /// A finger came down, and may go on to drag.
    virtual void OnPotentialDrag(PointerEvent& event) {}
    virtual void OnBeginDrag(PointerEvent& event) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnEndDrag(PointerEvent& event) {}
};

/// The mouse wheel was turned over the node.
struct IWheelHandler {
    virtual ~IWheelHandler() = default;
    /// Returns false to leave it to the nodes above.
    virtual bool OnWheel(Vector2 notches) = 0;
};

/// Marks a layer that hands its pointer events to whatever lies under it, and so does not cover that.
struct IPassesPointersOn {
    virtual ~IPassesPointersOn() = default;
};

enum class PointerMessage { Down, Up, Click, Exit, PotentialDrag, BeginDrag, Drag, EndDrag };

/// Turns touches into pointer events, at the start of each frame.
namespace Pointer {

/// Every node that a screen point hits, frontmost first.
std::vector<Ref<Node>> RaycastAll(Vector2 screenPoint);
Ref<Node> Raycast(Vector2 screenPoint);

bool Handles(const Node& node, PointerMessage message);
bool HandlesAny(const Node& node);
/// The node itself or the nearest above it that handles the message.
Ref<Node> FindHandler(Ref<Node> node, PointerMessage message);
/// Tells the node's own handlers, and nobody above. Harmless when the node is gone.
void Send(Ref<Node> node, PointerMessage message, PointerEvent& event);

/// While it is off no events are sent, and presses under way end without a click.
void SetEnabled(bool isEnabled);
bool IsEnabled();

} // namespace Pointer
} // namespace Quor
