/*
 * Measures pinches by polling the touches in each Update, independently of the node's pointer
 * events. The wheel feeds the same OnPinch stream, but without OnBeginPinch and without changing
 * the pinching state.
 */
#include "app/touch/operation_event_trigger.h"

#include "engine/input/input.h"

namespace Quor {

namespace {

/// How far two fingers would have spread for one notch of the wheel.
constexpr float PinchPixelsPerNotch = 240;

} // namespace

REGISTER_COMPONENT(OperationEventTrigger);

bool OperationEventTrigger::IsMultiTapping() {
    return Input::TouchCount() > 1;
}

float OperationEventTrigger::GetPinchDistance() {
    return IsMultiTapping() ? Distance(Input::Touches()[0].Position, Input::Touches()[1].Position) : 0;
}

void OperationEventTrigger::SetEnableMultTap(bool isEnable) {
    Input::SetMultiTouchEnabled(isEnable);
}

bool OperationEventTrigger::OnWheel(Vector2 notches) {
    // Half a notch counts as a spread of 120 pixels.
    OnPinch.Send(notches.y * PinchPixelsPerNotch);
    return OnPinch.HasSubscribers();
}

void OperationEventTrigger::Update() {
    if (!IsMultiTapping()) {
        _isPinching = false;
        return;
    }
    const float distance = GetPinchDistance();
    const float change = distance - std::exchange(_pinchDistance, distance);
    // The first frame with two fingers only stores their distance, as there is nothing to compare
    // it with. Distances of 300 and then 320 send OnBeginPinch, then OnPinch with 20.
    if (std::exchange(_isPinching, true)) {
        OnPinch.Send(change);
    } else {
        OnBeginPinch.Send();
    }
}

} // namespace Quor
