/*
 * Turns pointer events into streams of presses, drags and pinches. Drag events keep
 * `_draggingDataDict` up to date with each finger's position, and OnPinch measures from that map,
 * so it has to be called after the drag is recorded. The stored world point and finger distance
 * are what the next change is measured from.
 */
#include "app/touch/touch_event_handler.h"

#include "engine/input/input.h"
#include "engine/render/world/camera.h"
#include "engine/ui/layout/rect_transform.h"

namespace Quor {

REGISTER_COMPONENT(TouchEventHandler);

Vector3 TouchEventHandler::GetTapWorldPoint() const {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) {
        return {};
    }
    const Vector2 finger = Input::TouchCount() > 0 ? Input::Touches().back().Position : Input::PointerPosition();
    const Vector2 point = GetComponent<RectTransform>()->ScreenToLocal(finger);
    // The depth is the camera's distance from z = 0: a camera at z = -10 gives 10. For a camera
    // that looks along the z axis, the result lies on that plane. Without a main camera the result
    // is zero.
    return camera->ScreenToWorld({point.x, point.y, -camera->GetNode()->Position().z});
}

void TouchEventHandler::OnPointerDown(PointerEvent& event) {
    _isPressing = true;
    BeginPress.Send();
    Press.Send(true);
}

void TouchEventHandler::OnPointerUp(PointerEvent& event) {
    _isPressing = false;
    EndPress.Send();
    Press.Send(false);
    // A pinch needs two dragging fingers, so it ends when at most one is still recorded.
    if (_isPinching && _draggingDataDict.size() <= 1) {
        _isPinching = false;
        EndPinch.Send();
    }
}

void TouchEventHandler::OnBeginDrag(PointerEvent& event) {
    // Only the first finger sets the starting point. BeginDrag is sent for each finger, but
    // EndDrag only after the last.
    if (!std::exchange(_isDragging, true)) {
        _beforeTapWorldPoint = GetTapWorldPoint();
    }
    BeginDrag.Send();
    _draggingDataDict[event.PointerId] = event.Position;
}

void TouchEventHandler::OnDrag(PointerEvent& event) {
    // A drag without a beginning is treated as one, so that DragIn3D does not measure from an old
    // point.
    if (!_isDragging) {
        OnBeginDrag(event);
        return;
    }
    _draggingDataDict[event.PointerId] = event.Position;
    Drag.Send(event.Delta);
    const Vector3 point = GetTapWorldPoint();
    DragIn3D.Send(point - std::exchange(_beforeTapWorldPoint, point));
}

void TouchEventHandler::OnEndDrag(PointerEvent& event) {
    _draggingDataDict.erase(event.PointerId);
    if (_draggingDataDict.empty()) {
        _isDragging = false;
        EndDrag.Send();
    }
}

void TouchEventHandler::OnPinch() {
    if (_draggingDataDict.size() < 2) {
        return;
    }
    // The map is sorted by pointer id, so these are the two lowest ids, not necessarily the first
    // two to touch.
    const auto first = _draggingDataDict.begin();
    const float distance = Distance(first->second, std::next(first)->second);
    const float change = distance - std::exchange(_beforeDistanceOfPinch, distance);
    // The first measurement only stores the distance. With 200 and then 230, BeginPinch is sent
    // first, then Pinch with 30.
    if (std::exchange(_isPinching, true)) {
        Pinch.Send(change);
    } else {
        BeginPinch.Send();
    }
}

} // namespace Quor
