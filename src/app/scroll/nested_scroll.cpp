/*
 * Shares drags between a scroll view and the handlers around it. `NestedScrollRect` decides at the
 * start of a drag whether it belongs to the parents, and keeps to that until the drag ends.
 * `NestedScroll` does not scroll and simply hands its drags upwards. Both use `PassUp`, which
 * climbs from the sender's own node to the root.
 */
#include "app/scroll/nested_scroll.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(NestedScrollRect);
REGISTER_COMPONENT(NestedScroll);

namespace {

/// Tells the handlers on and above the node, except those of the sender's own class, which would pass it on again.
template <class Sender>
void PassUp(const Sender& sender, void (IDragHandler::*handle)(PointerEvent&), PointerEvent& event) {
    // Starts at the sender's own node, so other handlers beside it are told too. The climb does
    // not stop at the first handler found.
    for (Ref<Node> node = sender.GetNode(); node; node = node->Parent()) {
        for (const Ref<IDragHandler>& handler : node->GetComponents<IDragHandler>()) {
            if (!handler.As<Sender>() && handler.As<Component>()->IsEnabled()) {
                (*handler.*handle)(event);
            }
        }
    }
}

} // namespace

// Goes to both sides without a condition, since the direction of the drag is not known yet.
void NestedScrollRect::OnPotentialDrag(PointerEvent& event) {
    PassUp(*this, &IDragHandler::OnPotentialDrag, event);
    ScrollView::OnPotentialDrag(event);
}

void NestedScrollRect::OnBeginDrag(PointerEvent& event) {
    const Vector2 way = event.Position - event.PressPosition;
    // Compares the way since the press. Limited to horizontal, a way of (3, -8) goes to the
    // parents, as 3 < 8. An exact diagonal such as (5, 5) stays here, because both comparisons are
    // strict.
    _isPrioritizeParent = (_isOnlyHorizontal && std::abs(way.x) < std::abs(way.y)) ||
                          (_isOnlyVertical && std::abs(way.x) > std::abs(way.y));
    PassOn(&IDragHandler::OnBeginDrag, event);
    if (!_isPrioritizeParent) {
        ScrollView::OnBeginDrag(event);
    }
}

void NestedScrollRect::OnDrag(PointerEvent& event) {
    PassOn(&IDragHandler::OnDrag, event);
    if (!_isPrioritizeParent) {
        ScrollView::OnDrag(event);
    }
}

void NestedScrollRect::OnEndDrag(PointerEvent& event) {
    // Uses the choice made in `OnBeginDrag`, so whoever saw the drag begin also sees it end.
    PassOn(&IDragHandler::OnEndDrag, event);
    if (!_isPrioritizeParent) {
        ScrollView::OnEndDrag(event);
    }
}

void NestedScrollRect::PassOn(void (IDragHandler::*handle)(PointerEvent&), PointerEvent& event) {
    // With a limit, a drag goes either to the parents or to this view. Without one the flag stays
    // false, and both get it.
    if (_isPrioritizeParent || !HasLimitScroll()) {
        PassUp(*this, handle, event);
    }
}

void NestedScroll::OnBeginDrag(PointerEvent& event) {
    PassUp(*this, &IDragHandler::OnBeginDrag, event);
}

void NestedScroll::OnDrag(PointerEvent& event) {
    PassUp(*this, &IDragHandler::OnDrag, event);
}

void NestedScroll::OnEndDrag(PointerEvent& event) {
    PassUp(*this, &IDragHandler::OnEndDrag, event);
}

} // namespace Quor
