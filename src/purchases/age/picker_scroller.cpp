/*
 * Moves a position towards a target item and reports the two separately. A drag moves the position
 * directly, while a release, a tap or the wheel only picks a target, which is announced at once
 * and approached frame by frame. A jump sets both but announces only the movement, so its caller
 * has to make the selection.
 */
#include "purchases/age/picker_scroller.h"

#include "engine/loop/time.h"
#include "engine/ui/layout/rect_transform.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

/// A thrown picker goes as far as its speed would carry it in this time.
constexpr float ThrowSeconds = 0.25F;
/// How quickly, per second, the position closes in on its target and the measured speed on the finger's.
constexpr float SettleRate = 12;
constexpr float VelocityRate = 25;
constexpr float RestDistance = 0.005F;
constexpr float MaxOverhang = 0.4F;

// Exponential decay makes the motion independent of the frame rate: at rate 12, about 30% of the
// distance is left after 0.1 seconds, however many frames that took.
float Approach(float value, float target, float rate) {
    return std::lerp(target, value, std::exp(-rate * Time::UnscaledDelta()));
}

} // namespace

REGISTER_COMPONENT(PickerScroller);

void PickerScroller::SetTotalCount(int count) {
    _totalCount = count;
    // Clamps the old target to the new count, and reports a movement even if the position stays
    // the same.
    JumpTo(_target);
}

void PickerScroller::JumpTo(int index) {
    _target = NearestItem(static_cast<float>(index));
    MoveTo(static_cast<float>(_target));
}

void PickerScroller::OnBeginDrag(PointerEvent& event) {
    // Pressing one item above the middle at position 5 gives an offset of 4, so dragging to two
    // items above gives position 6.
    _dragOffset = _position - ItemsAboveMiddle(event.PressPosition);
    _lastPosition = _position;
    _velocity = 0;
}

void PickerScroller::OnDrag(PointerEvent& event) {
    if (_dragOffset) {
        const auto last = static_cast<float>(std::max(_totalCount - 1, 0));
        MoveTo(std::clamp(*_dragOffset + ItemsAboveMiddle(event.Position), -MaxOverhang, last + MaxOverhang));
    }
}

void PickerScroller::OnEndDrag(PointerEvent& event) {
    _dragOffset.reset();
    // From position 5 at 8 items per second, the picker heads for 5 + 8 * 0.25 = 7.
    HeadFor(_position + _velocity * ThrowSeconds);
}

void PickerScroller::OnPointerClick(PointerEvent& event) {
    // A click that comes with a drag would otherwise replace the target chosen by the throw.
    if (!event.IsDragging) {
        HeadFor(_position - ItemsAboveMiddle(event.Position));
    }
}

bool PickerScroller::OnWheel(Vector2 notches) {
    // Counting from the target, not the moving position, lets quick notches add up.
    HeadFor(static_cast<float>(_target) - notches.y);
    return true;
}

void PickerScroller::OnDisable() {
    // A drag cut short would otherwise keep the update measuring speed instead of settling.
    _dragOffset.reset();
}

void PickerScroller::Update() {
    const auto target = static_cast<float>(_target);
    if (_dragOffset && Time::UnscaledDelta() > 0) {
        const float speed = (_position - std::exchange(_lastPosition, _position)) / Time::UnscaledDelta();
        // Smoothing evens out jumps between frames, and lets the speed die away when the finger
        // rests before its release.
        _velocity = Approach(_velocity, speed, VelocityRate);
    } else if (_position != target) {
        // The approach alone would only creep closer, so the last stretch is taken in one step.
        MoveTo(std::abs(target - _position) < RestDistance ? target : Approach(_position, target, SettleRate));
    }
}

float PickerScroller::ItemsAboveMiddle(Vector2 screenPoint) {
    const Ref<RectTransform> rect = GetRect();
    return (rect->ScreenToLocal(screenPoint).y - rect->LocalRect().Center().y) / _itemHeight;
}

int PickerScroller::NearestItem(float position) const {
    return std::clamp(static_cast<int>(std::lround(position)), 0, std::max(_totalCount - 1, 0));
}

void PickerScroller::HeadFor(float position) {
    _target = NearestItem(position);
    _chosen.Send(_target);
}

void PickerScroller::MoveTo(float position) {
    _position = position;
    _moved.Send(position);
}

} // namespace Quor
