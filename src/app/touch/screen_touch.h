#pragma once

#include "engine/engine.h"
#include "engine/input/input.h"

namespace Quor {

/// Tells whether a finger came down, anywhere, in this frame.
class ScreenTouch final : public Component {
public:
    bool IsTouch() const { return IsActiveAndEnabled() && Input::WasPressed(); }
};

namespace Touches {

enum class TouchPhase { None = -1, Began, Moved, Stationary, Ended, Canceled };

/// The first finger, or the mouse while it is pressed. Without either, positions are zero.
namespace CommonTouch {
TouchPhase GetPhase();
Vector2 GetPosition();
Vector2 GetDeltaPosition();
} // namespace CommonTouch

} // namespace Touches

} // namespace Quor
