/*
 * Turns touches into the direction that Position hands out. Start subscribes to the touch surface:
 * a press picks a finger and moves the pad under it, drags move the knob, and lifting that finger
 * puts everything back. _lastFingerId ties later events to the finger that pressed, and _canMoving
 * drops drags that arrive after a release. Knob and direction are both set in SetStickPosition,
 * which keeps them in step.
 */
#include "battle/hud/virtual_pad.h"

#include "app/touch/touch_event_handler.h"
#include "app/tutorial_manager.h"
#include "battle/flow/battle_manager.h"
#include "engine/input/input.h"
#include "engine/ui/layout/rect_transform.h"

namespace Quor {

REGISTER_COMPONENT(VirtualPad);

namespace {

const Touch* FindTouch(int fingerId) {
    for (const Touch& touch : Input::Touches()) {
        if (touch.FingerId == fingerId) {
            return &touch;
        }
    }
    return nullptr;
}

} // namespace

VirtualPad::VirtualPad() = default;

void VirtualPad::OnCreate() {
    _defaultPosition = _padRect->AnchoredPosition();
}

void VirtualPad::Start() {
    const Ref<TouchEventHandler> surface = TouchEventHandler::Instance();
    surface->BeginPress.Subscribe(this, [this] { OnBeginPress(); });
    surface->EndPress.Subscribe(this, [this] { OnEndPress(); });
    surface->BeginDrag.Subscribe(this, [this] { OnDrag(); });
    surface->Drag.Subscribe(this, [this] { OnDrag(); });
    surface->EndDrag.Subscribe(this, [this] { OnEndDrag(); });
}

void VirtualPad::OnBeginPress() {
    // If several touches began in the same frame, the last one in the list takes the stick.
    for (const Touch& touch : Input::Touches()) {
        if (touch.Phase == TouchPhase::Began) {
            _lastFingerId = touch.FingerId;
        }
    }
    BattleManager::Instance()->IsReady = false;
    _padRect->SetScreenPosition(FingerPosition());
    SetStickPosition({});
    _canMoving = true;

    if (TutorialManager::Instance()->IsPlayTutorial()) {
        TutorialManager::Instance()->SetCurrentTutrialTextArrow(false);
    }
}

void VirtualPad::OnEndPress() {
    const Touch* touch = FindTouch(_lastFingerId);
    // Another finger may have ended the press, so the stick is let go only when its own finger is
    // lifted.
    if (touch && touch->IsLifted()) {
        OnEndDrag();
    }
}

void VirtualPad::OnDrag() {
    if (!_canMoving) {
        return;
    }
    const Vector2 offset = _padRect->ScreenToLocal(FingerPosition());
    const float distance = offset.Length();
    // Beyond the radius the offset is shortened but keeps its direction. With a radius of 100, an
    // offset of (120, 160) is 200 long and becomes (60, 80), which gives a direction of (0.6,
    // 0.8).
    SetStickPosition(distance > _radius ? offset * (_radius / distance) : offset);
}

void VirtualPad::OnEndDrag() {
    SetStickPosition({});
    _padRect->SetAnchoredPosition(_defaultPosition);
    _canMoving = false;
}

Vector2 VirtualPad::FingerPosition() const {
    const Touch* touch = FindTouch(_lastFingerId);
    return touch ? touch->Position : Vector2();
}

void VirtualPad::SetStickPosition(Vector2 position) {
    _stick->SetAnchoredPosition(position);
    _position = position / _radius;
}

} // namespace Quor
