/*
 * Tracks whether a control is held down and derives its shade and size from the time since that
 * last changed. Pointer events only store the state and a time stamp through SetPressed. Depth
 * turns them into a value that Affect and DrawnScale read, so nothing has to be updated per frame.
 */
#include "engine/ui/controls/selectable.h"

#include "engine/loop/time.h"
#include "engine/ui/canvas.h"

namespace Quor {
namespace {

constexpr double DipSeconds = 0.05;
constexpr double RiseSeconds = 0.12;
constexpr Color PressedShade{0.9F, 0.9F, 0.92F};
constexpr Color DisabledShade{0.92F, 0.92F, 0.96F};

} // namespace

bool Selectable::CanInteract() const {
    return Interactable && !IsResting() && CanvasGroup::AllowsInteraction(*GetNode());
}

float Selectable::Depth() const {
    if (!_pressChangedAt) {
        return 0;
    }
    const double elapsed = Time::UnscaledNow() - *_pressChangedAt;
    // Halfway through the dip, at 0.025 seconds, the depth is 0.5, and so it is 0.06 seconds after
    // release.
    return Clamp01(static_cast<float>(_isPressed ? elapsed / DipSeconds : 1 - elapsed / RiseSeconds));
}

void Selectable::Affect(Appearance& appearance) const {
    if (LooksDisabled || (GreysWhenDisabled && (!Interactable || IsResting()))) {
        appearance.Grey = true;
        appearance.Tint = appearance.Tint * DisabledShade;
    }
    // A press scale of 1 turns off the shade along with the dip.
    if (_pressChangedAt && PressScale != 1) {
        appearance.Tint = appearance.Tint * Lerp(Color::White, PressedShade, Depth());
    }
}

float Selectable::DrawnScale() const {
    return Lerp(1.0F, PressScale, Depth());
}

void Selectable::SetPressed(bool isPressed) {
    // Only a real change restarts the clock, so a pointer leaving after release does not replay
    // the rise.
    if (std::exchange(_isPressed, isPressed) != isPressed) {
        _pressChangedAt = Time::UnscaledNow();
    }
}

void Selectable::OnPointerDown(PointerEvent& event) {
    SetPressed(CanInteract());
}

void Selectable::OnPointerUp(PointerEvent& event) {
    SetPressed(false);
}

void Selectable::OnPointerExit(PointerEvent& event) {
    SetPressed(false);
}

void Selectable::OnDisable() {
    _isPressed = false;
    _pressChangedAt.reset();
}

} // namespace Quor
