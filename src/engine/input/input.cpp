/*
 * Turns reports from the window into input that stays the same for a whole frame. The Inject
 * functions only append to pending lists; BeginFrame ages the touches and then applies pointer
 * reports in order until one must wait for a later frame. Keystrokes and wheel turns are taken
 * over at once. The queries read the current frame's part of the one shared state, so BeginFrame
 * has to run before them in each frame.
 */
#include "engine/input/input.h"

#include "engine/render/screen.h"

#include <algorithm>
#include <deque>
#include <utility>
#include <vector>

namespace Quor::Input {
namespace {

/// A report about a finger that no frame has taken yet.
struct PointerReport {
    TouchPhase Phase = TouchPhase::Began;
    int FingerId = 0;
    Vector2 Position;
};

/// The current frame's input, and what has been reported since it began.
struct State {
    std::vector<Touch> Touches;
    /// Those that came down beside another while multi-touch was off.
    std::vector<int> IgnoredFingers;
    std::vector<Keystroke> Keystrokes;
    Vector2 Wheel;
    Vector2 Pointer;
    bool MultiTouch = true;

    std::deque<PointerReport> PendingPointers;
    std::vector<Keystroke> PendingKeystrokes;
    Vector2 PendingWheel;
};

State state;

Touch* FindTouch(int fingerId) {
    const auto found = std::ranges::find(state.Touches, fingerId, &Touch::FingerId);
    return found == state.Touches.end() ? nullptr : &*found;
}

void AgeTouches() {
    // Lifted touches have had their one frame by now. Erasing keeps the order, so the oldest
    // finger stays first.
    std::erase_if(state.Touches, [](const Touch& touch) { return touch.IsLifted(); });
    for (Touch& touch : state.Touches) {
        touch.Phase = TouchPhase::Stationary;
        touch.DeltaPosition = {};
    }
}

/// A finger shows one phase a frame, though any number of moves may add up.
bool MustWait(const PointerReport& report) {
    if (report.Phase == TouchPhase::Canceled) {
        // A touch that began in this frame must be seen as begun before it is cancelled.
        return std::ranges::any_of(state.Touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
    }
    const Touch* touch = FindTouch(report.FingerId);
    if (touch == nullptr) {
        // Without multi-touch, the next touch begins once the last one is gone.
        return report.Phase == TouchPhase::Began && !state.MultiTouch &&
               std::ranges::any_of(state.Touches, &Touch::IsLifted);
    }
    if (touch->Phase == TouchPhase::Stationary) {
        return false;
    }
    // Only moves add up. Down, move and up reported together show as Began, Moved and Ended in
    // three frames, and the touch is gone in the fourth.
    return touch->Phase != TouchPhase::Moved || report.Phase != TouchPhase::Moved;
}

void CancelTouches() {
    state.IgnoredFingers.clear();
    for (Touch& touch : state.Touches) {
        // A finger that was lifted in this frame keeps its Ended, so its click still counts.
        if (!touch.IsLifted()) {
            touch.Phase = TouchPhase::Canceled;
        }
    }
}

void Apply(const PointerReport& report) {
    if (report.Phase == TouchPhase::Canceled) {
        CancelTouches();
        return;
    }
    // Set before the finger is looked up, so a mouse without a pressed button and ignored fingers
    // move the pointer too.
    state.Pointer = report.Position;
    Touch* touch = FindTouch(report.FingerId);
    if (touch == nullptr) {
        if (report.Phase == TouchPhase::Began && (state.MultiTouch || state.Touches.empty())) {
            state.Touches.push_back({report.FingerId, report.Position, {}, TouchPhase::Began});
        } else if (report.Phase == TouchPhase::Began) {
            // Remembered only for FingerCount. The finger stays ignored after the first one is
            // lifted, until it comes down anew.
            state.IgnoredFingers.push_back(report.FingerId);
        } else if (report.Phase == TouchPhase::Ended) {
            std::erase(state.IgnoredFingers, report.FingerId);
        }
        return;
    }
    // Adds up over the frame and needs the old position, so it comes first: moves from 10 to 14
    // and on to 20 give 10.
    touch->DeltaPosition += report.Position - touch->Position;
    touch->Position = report.Position;
    touch->Phase = report.Phase == TouchPhase::Ended ? TouchPhase::Ended : TouchPhase::Moved;
}

void Report(TouchPhase phase, int fingerId, Vector2 windowPoint) {
    // Flips y, since windows count from the top: at a height of 720, 100 becomes 620.
    const Vector2 screenPoint{windowPoint.x, static_cast<float>(Screen::Size().y) - windowPoint.y};
    state.PendingPointers.push_back({phase, fingerId, screenPoint});
}

} // namespace

std::span<const Touch> Touches() {
    // The span views the live list, so it must not be kept beyond the next BeginFrame or Reset.
    return state.Touches;
}

int TouchCount() {
    return static_cast<int>(state.Touches.size());
}

int FingerCount() {
    return TouchCount() + static_cast<int>(state.IgnoredFingers.size());
}

bool WasPressed() {
    return std::ranges::any_of(state.Touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
}

Vector2 PointerPosition() {
    return state.Pointer;
}

bool WasKeyPressed(Key key) {
    // Typed text leaves Pressed at its default, Enter, so without the check for text each typed
    // letter would count as Enter.
    return std::ranges::any_of(state.Keystrokes,
                               [key](const Keystroke& stroke) { return stroke.Text.empty() && stroke.Pressed == key; });
}

std::span<const Keystroke> Keystrokes() {
    return state.Keystrokes;
}

std::vector<Keystroke> TakeKeystrokes() {
    return std::exchange(state.Keystrokes, {});
}

Vector2 WheelDelta() {
    return state.Wheel;
}

void SetMultiTouchEnabled(bool enabled) {
    state.MultiTouch = enabled;
}

bool IsMultiTouchEnabled() {
    return state.MultiTouch;
}

void InjectPointerDown(Vector2 windowPoint, int fingerId) {
    Report(TouchPhase::Began, fingerId, windowPoint);
}

void InjectPointerMove(Vector2 windowPoint, int fingerId) {
    Report(TouchPhase::Moved, fingerId, windowPoint);
}

void InjectPointerUp(Vector2 windowPoint, int fingerId) {
    Report(TouchPhase::Ended, fingerId, windowPoint);
}

void InjectPointerCancel() {
    // Queued behind earlier reports, so that a tap reported before the cancel still ends as a tap.
    state.PendingPointers.push_back({TouchPhase::Canceled, 0, {}});
}

void InjectWheel(Vector2 notches) {
    state.PendingWheel += notches;
}

void InjectKey(Key key) {
    state.PendingKeystrokes.push_back({key, {}});
}

void InjectText(std::string_view utf8) {
    // An empty text would look like a press of Enter.
    if (!utf8.empty()) {
        state.PendingKeystrokes.push_back({.Text = std::string(utf8)});
    }
}

bool HasPendingEvents() {
    // Can stay true after BeginFrame, while pointer reports wait their turn. Wheel turns are not
    // counted.
    return !state.PendingPointers.empty() || !state.PendingKeystrokes.empty();
}

void BeginFrame() {
    // Must come first: MustWait takes Stationary to mean that the finger has shown nothing yet in
    // this frame.
    AgeTouches();
    // Stops at the first report that must wait, even if later ones concern other fingers, so the
    // order of reports is kept.
    while (!state.PendingPointers.empty() && !MustWait(state.PendingPointers.front())) {
        Apply(state.PendingPointers.front());
        state.PendingPointers.pop_front();
    }
    // Replaces the last frame's keystrokes, so those that nobody read are lost.
    state.Keystrokes = std::exchange(state.PendingKeystrokes, {});
    state.Wheel = std::exchange(state.PendingWheel, {});
}

void Reset() {
    // This also turns multi-touch back on.
    state = {};
}

} // namespace Quor::Input
