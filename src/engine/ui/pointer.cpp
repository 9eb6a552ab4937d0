/*
 * Follows each finger from press to release and tells the nodes under it what happens. Step runs
 * in the loop's input phase and passes the frame's touches to Follow, which calls Press, Move and
 * Release on the finger's entry in presses. Targets are chosen at the press by FindHandler, and
 * handlers may change them in the event, so later steps read them afresh. Messages go out through
 * Send, which uses Deliver to find the matching interface on each component.
 */
#include "engine/ui/pointer.h"

#include "base/log.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/display_list.h"

#include <algorithm>
#include <map>

namespace Quor::Pointer {
namespace {

/// How far, in interface units, a finger must move before it drags.
constexpr float DragThreshold = 14;

// Keyed by finger. An entry lasts from Press until Follow erases it after Release.
std::map<int, PointerEvent> presses;
bool isSwitchedOn = true;

/// Without an event it only says whether the component is such a handler.
template <class Handler>
bool Call(Component& component, void (Handler::*method)(PointerEvent&), PointerEvent* event) {
    // The handler interfaces are not derived from Component, so this casts sideways within the
    // object.
    auto* handler = dynamic_cast<Handler*>(&component);
    if (handler && event) {
        (handler->*method)(*event);
    }
    return handler != nullptr;
}

bool Deliver(Component& component, PointerMessage message, PointerEvent* event) {
    switch (message) {
    case PointerMessage::Down:
        return Call(component, &IPointerDownHandler::OnPointerDown, event);
    case PointerMessage::Up:
        return Call(component, &IPointerUpHandler::OnPointerUp, event);
    case PointerMessage::Click:
        return Call(component, &IPointerClickHandler::OnPointerClick, event);
    case PointerMessage::Exit:
        return Call(component, &IPointerExitHandler::OnPointerExit, event);
    case PointerMessage::PotentialDrag:
        // The four drag messages share one interface, so a node found for Drag can take the others
        // as well.
        return Call(component, &IDragHandler::OnPotentialDrag, event);
    case PointerMessage::BeginDrag:
        return Call(component, &IDragHandler::OnBeginDrag, event);
    case PointerMessage::Drag:
        return Call(component, &IDragHandler::OnDrag, event);
    case PointerMessage::EndDrag:
        return Call(component, &IDragHandler::OnEndDrag, event);
    }
    return false;
}

/// Those that were under the finger and no longer are get an exit.
void MoveOver(PointerEvent& event, Ref<Node> hit) {
    // Climbs from the old node to the first ancestor that also holds the new one. Going from a
    // label in a button to an icon beside the button, label and button get an exit but their
    // common panel does not. With no new node the climb goes on to the root.
    for (Ref<Node> left = std::exchange(event.Hit, hit); left && !(hit && hit->IsInside(*left));
         left = left->Parent()) {
        Send(left, PointerMessage::Exit, event);
    }
}

void Press(const Touch& touch) {
    PointerEvent& event = presses[touch.FingerId];
    // Replaces the whole event, so nothing is left of an earlier press with the same finger ID.
    event = {.PointerId = touch.FingerId, .Position = touch.Position, .PressPosition = touch.Position};
    event.Hit = Raycast(touch.Position);
    event.ClickTarget = FindHandler(event.Hit, PointerMessage::Click);
    event.DragTarget = FindHandler(event.Hit, PointerMessage::Drag);
    const Ref<Node> pressed = FindHandler(event.Hit, PointerMessage::Down);
    // Without a handler for Down, the click target counts as pressed and will get the Up.
    event.PressTarget = pressed ? pressed : event.ClickTarget;
    Send(pressed, PointerMessage::Down, event);
    // Sent after Down, so a drag target that a Down handler has changed is the one told.
    Send(event.DragTarget, PointerMessage::PotentialDrag, event);
}

void BeginDrag(PointerEvent& event) {
    event.IsDragging = true;
    // Sent before the comparisons below, since the handler may pass the drag to another node.
    Send(event.DragTarget, PointerMessage::BeginDrag, event);
    if (event.PressTarget != event.DragTarget) {
        // Cleared as it is sent, so that Release does not send a second Up.
        Send(std::exchange(event.PressTarget, nullptr), PointerMessage::Up, event);
    }
    // Dragging another node gives up the click. A node that takes both can still be clicked after
    // a drag.
    if (event.ClickTarget != event.DragTarget) {
        event.ClickTarget = nullptr;
    }
}

void Move(PointerEvent& event, const Touch& touch) {
    event.Position = touch.Position;
    MoveOver(event, Raycast(touch.Position));
    // Measured from the press, not from the last frame, so slow movement adds up. At a scale
    // factor of 2 the threshold is 28 pixels.
    const bool isFarEnough = Distance(event.Position, event.PressPosition) >= DragThreshold * Canvas::ScaleFactor();
    if (!event.IsDragging && event.DragTarget && isFarEnough) {
        BeginDrag(event);
    }
    // Not an else: the frame that begins a drag also sends its first Drag.
    if (event.IsDragging) {
        Send(event.DragTarget, PointerMessage::Drag, event);
    }
}

void Release(PointerEvent& event, bool mayClick) {
    // Brings Hit up to date first, because the click below depends on what is under the finger
    // now.
    MoveOver(event, Raycast(event.Position));
    Send(event.PressTarget, PointerMessage::Up, event);
    // Two null targets are equal too, but Send ignores a null node.
    if (mayClick && event.ClickTarget == FindHandler(event.Hit, PointerMessage::Click)) {
        Send(event.ClickTarget, PointerMessage::Click, event);
    }
    if (event.IsDragging) {
        Send(event.DragTarget, PointerMessage::EndDrag, event);
    }
    // The finger is gone, so whatever was still under it gets an exit, after the other messages.
    MoveOver(event, nullptr);
}

void Follow(const Touch& touch) {
    if (touch.Phase == TouchPhase::Began && isSwitchedOn) {
        Press(touch);
        return;
    }
    const auto press = presses.find(touch.FingerId);
    // A finger that came down while events were off has no entry, and stays ignored until it
    // presses again.
    if (press == presses.end()) {
        return;
    }
    PointerEvent& event = press->second;
    event.Delta = touch.DeltaPosition;
    if (isSwitchedOn && event.Delta != Vector2::Zero) {
        Move(event, touch);
    }
    if (touch.IsLifted() || !isSwitchedOn) {
        // Only a touch that Ended may click. One that is lifted in another phase, or cut short by
        // switching off, still gets its Up, EndDrag and exits.
        Release(event, isSwitchedOn && touch.Phase == TouchPhase::Ended);
        // Erased last, as event refers into this entry.
        presses.erase(press);
    }
}

void TurnWheel(Vector2 notches) {
    for (Ref<Node> node = Raycast(Input::PointerPosition()); node; node = node->Parent()) {
        const Ref<IWheelHandler> handler = node->GetComponent<IWheelHandler>();
        // A disabled handler, or one that returns false, leaves the wheel to the parent.
        if (handler && handler.As<Component>()->IsEnabled() && handler->OnWheel(notches)) {
            return;
        }
    }
}

void Step() {
    Input::BeginFrame();
    // The switch is read anew for each touch and for the wheel, so a handler that turns events off
    // affects the rest of this frame.
    for (const Touch& touch : Input::Touches()) {
        Follow(touch);
    }
    if (isSwitchedOn && Input::WheelDelta() != Vector2::Zero) {
        TurnWheel(Input::WheelDelta());
    }
}

void Reset() {
    Input::Reset();
    // Drops the presses without telling their targets.
    presses.clear();
    isSwitchedOn = true;
}

const Loop::System System(Loop::Phase::Input, Step, Reset);

} // namespace

std::vector<Ref<Node>> RaycastAll(Vector2 screenPoint) {
    const DisplayList display(DisplayList::Purpose::HitTesting);
    std::vector<Ref<Node>> hits;
    for (const DisplayItem& item : display.Items()) {
        if (item.IsHitAt(screenPoint)) {
            hits.push_back(item.Transform->GetNode());
        }
    }
    // The display list runs from back to front, the order of drawing.
    std::ranges::reverse(hits);
    return hits;
}

Ref<Node> Raycast(Vector2 screenPoint) {
    return DisplayList(DisplayList::Purpose::HitTesting).HitAt(screenPoint);
}

bool Handles(const Node& node, PointerMessage message) {
    return std::ranges::any_of(node.Components(), [message](Component* component) {
        // A null event makes Deliver only ask, without calling the handler.
        return component->IsActiveAndEnabled() && Deliver(*component, message, nullptr);
    });
}

bool HandlesAny(const Node& node) {
    return Handles(node, PointerMessage::Down) || Handles(node, PointerMessage::Click) ||
           Handles(node, PointerMessage::Drag);
}

Ref<Node> FindHandler(Ref<Node> node, PointerMessage message) {
    while (node && !Handles(*node, message)) {
        node = node->Parent();
    }
    return node;
}

void Send(Ref<Node> node, PointerMessage message, PointerEvent& event) {
    if (!node) {
        return;
    }
    // Chosen first: a click that hides its own button must still reach the button's other components.
    std::vector<Component*> handlers = node->Components();
    std::erase_if(handlers, [](const Component* component) { return !component->IsActiveAndEnabled(); });
    for (Component* handler : handlers) {
        // One handler's exception is logged with the node's path, and the remaining handlers still
        // get the message.
        try {
            Deliver(*handler, message, &event);
        } catch (...) {
            Log::CurrentException(node->Path());
        }
    }
}

void SetEnabled(bool isEnabled) {
    // Presses under way are not ended here but by Follow, when it next sees their touches.
    isSwitchedOn = isEnabled;
}

bool IsEnabled() {
    return isSwitchedOn;
}

} // namespace Quor::Pointer
