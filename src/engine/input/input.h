#pragma once

#include "engine/math/vector.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

/// One finger during one frame. The mouse is finger 0. Positions are pixels from the bottom left corner.
struct Touch {
    int FingerId = 0;
    Vector2 Position;
    Vector2 DeltaPosition;
    TouchPhase Phase = TouchPhase::Began;

    bool IsLifted() const { return Phase == TouchPhase::Ended || Phase == TouchPhase::Canceled; }
};

enum class Key { Back, Enter, Backspace, Delete, Left, Right, Home, End };

/// A key that was pressed or, when `Text` is not empty, characters that were typed.
struct Keystroke {
    Key Pressed = Key::Enter;
    std::string Text;
};

} // namespace Quor

/// What the player does during the current frame.
namespace Quor::Input {

/// The fingers on the screen, oldest first. A lifted finger is listed for one more frame.
std::span<const Touch> Touches();
int TouchCount();
/// Counts the ignored ones too.
int FingerCount();
/// Whether a finger came down in this frame.
bool WasPressed();
/// The place of the mouse or of the finger that last moved.
Vector2 PointerPosition();
bool WasKeyPressed(Key key);
std::span<const Keystroke> Keystrokes();
/// For whoever has the keyboard: nobody else hears of this frame's keystrokes.
std::vector<Keystroke> TakeKeystrokes();
/// Notches that the wheel was turned; y is positive away from the player.
Vector2 WheelDelta();

/// While multi-touch is off, further fingers are ignored until the first is lifted.
void SetMultiTouchEnabled(bool enabled);
bool IsMultiTouchEnabled();

// The window and the driver report events here, in pixels from the screen's top left corner, as in a screenshot.
// They take effect in the next frame; a finger that goes down and up between two frames is spread over several, so that
// no tap is lost.
void InjectPointerDown(Vector2 windowPoint, int fingerId = 0);
void InjectPointerMove(Vector2 windowPoint, int fingerId = 0);
void InjectPointerUp(Vector2 windowPoint, int fingerId = 0);
/// Ends every touch without a click, as when the window loses the focus.
void InjectPointerCancel();
void InjectWheel(Vector2 notches);
void InjectKey(Key key);
void InjectText(std::string_view utf8);
bool HasPendingEvents();

/// Turns the reported events into the state of a new frame.
void BeginFrame();
/// Forgets all fingers, keys and pending events.
void Reset();

} // namespace Quor::Input
