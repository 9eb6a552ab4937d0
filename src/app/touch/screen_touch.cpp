/*
 * Reads the first touch from the input on each call and keeps no state of its own.
 */
#include "app/touch/screen_touch.h"

namespace Quor {

REGISTER_COMPONENT(ScreenTouch);

namespace Touches::CommonTouch {

TouchPhase GetPhase() {
    // The cast holds only while TouchPhase numbers its phases as the input does.
    return Input::TouchCount() > 0 ? static_cast<TouchPhase>(Input::Touches().front().Phase) : TouchPhase::None;
}

Vector2 GetPosition() {
    return Input::TouchCount() > 0 ? Input::Touches().front().Position : Vector2();
}

Vector2 GetDeltaPosition() {
    return Input::TouchCount() > 0 ? Input::Touches().front().DeltaPosition : Vector2();
}

} // namespace Touches::CommonTouch

} // namespace Quor
