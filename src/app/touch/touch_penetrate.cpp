/*
 * Finds the nodes under the finger by raycast and sends them the events that this layer receives.
 * A press fixes the targets for its later up, click and drag messages, while the beginning and end
 * of a drag go to whatever lies under the finger then.
 */
#include "app/touch/touch_penetrate.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(TouchPenetrate);

namespace {

// Works on its own copy, so the caches passed in stay unchanged.
std::vector<Ref<Node>> Without(std::vector<Ref<Node>> nodes, const std::vector<Ref<Node>>& unwanted) {
    std::erase_if(nodes, [&](const Ref<Node>& node) { return std::ranges::count(unwanted, node) > 0; });
    return nodes;
}

} // namespace

void TouchPenetrate::OnPointerDown(PointerEvent& event) {
    _cacheBeginResults = Pointer::RaycastAll(event.Position);
    _cacheExitResult.clear();
    CallEvent(_cacheBeginResults, PointerMessage::Down, event);
}

void TouchPenetrate::OnPointerUp(PointerEvent& event) {
    CallEvent(_cacheBeginResults, PointerMessage::Up, event);
}

void TouchPenetrate::OnPointerClick(PointerEvent& event) {
    // Nodes that the finger had left at the last drag get no click.
    CallEvent(Without(_cacheBeginResults, _cacheExitResult), PointerMessage::Click, event);
}

void TouchPenetrate::OnBeginDrag(PointerEvent& event) {
    CallEvent(Pointer::RaycastAll(event.Position), PointerMessage::BeginDrag, event);
}

void TouchPenetrate::OnDrag(PointerEvent& event) {
    const Nodes left = Without(_cacheBeginResults, Pointer::RaycastAll(event.Position));
    // Only nodes that were not outside before get Exit, so it is sent once for each leaving. A
    // node that the finger returns to drops out of `left`, and can be clicked or left again.
    CallEvent(Without(left, _cacheExitResult), PointerMessage::Exit, event);
    _cacheExitResult = left;
    CallEvent(_cacheBeginResults, PointerMessage::Drag, event);
}

void TouchPenetrate::OnEndDrag(PointerEvent& event) {
    CallEvent(Pointer::RaycastAll(event.Position), PointerMessage::EndDrag, event);
}

// The targets are a copy, so a handler that changes the caches does not disturb the loop. This
// layer's own node is skipped, as the message would otherwise come straight back here.
void TouchPenetrate::CallEvent(Nodes targets, PointerMessage message, PointerEvent& event) {
    for (const Ref<Node>& target : targets) {
        if (target != GetNode()) {
            Pointer::Send(target, message, event);
        }
    }
}

} // namespace Quor
