/*
 * Moves a content node under a view by dragging, wheel, code or inertia, and keeps scroll bars in
 * step. Everything is reckoned as an offset that grows rightwards and downwards, read from the
 * content's actual position and written through MoveAlong. Drag events place the content directly.
 * LateUpdate coasts it when no pointer holds it, learns the drag's speed, updates the bars and
 * reports movement. Bars in turn set the view's normalised position when they are dragged.
 */
#include "engine/ui/controls/scroll_view.h"

#include "engine/loop/time.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(ScrollView);
REGISTER_COMPONENT(ScrollBar);

namespace {

constexpr float UnitsPerWheelNotch = 110;
/// How much of a pull past the end the content follows at first.
constexpr float RubberGive = 0.55F;
/// Per second: how fast overshoot is pulled back, how fast it loses its speed, and how fast a drag's speed is learnt.
constexpr float SpringRate = 14;
constexpr float OvershootBraking = 30;
constexpr float VelocitySmoothing = 20;
constexpr float RestingSpeed = 4;
/// Distances below this many units are not worth scrolling.
constexpr float Negligible = 0.5F;
constexpr float ShortestHandle = 48;

// The stretch grows ever more slowly and stays below the view's length: in a view of 1000, a pull
// of 100 gives about 52. The view length must not be zero.
float Rubber(float excess, float viewLength) {
    return Sign(excess) * viewLength * (1 - 1 / (std::abs(excess) * RubberGive / viewLength + 1));
}

/// Turns a movement of the content into the change of offset that it makes, and back.
Vector2 Mirror(Vector2 movement) {
    return {-movement.x, movement.y};
}

} // namespace

// The node must have a first child.
Ref<RectTransform> ScrollView::Content() const {
    return RectTransform::Of(*GetNode()->Child(0));
}

Vector2 ScrollView::Overflow() {
    return Max(Content()->Size() - GetRect()->Size(), {});
}

Vector2 ScrollView::Offset() {
    const Rect view = GetRect()->LocalRect();
    const Ref<RectTransform> content = Content();
    const Rect area = content->LocalRect();
    // The content's top left corner in the view's own space, where y points up. Content shifted up
    // by 100 from the view's top gives an offset of 100.
    const Vector2 topLeft = content->GetNode()->LocalPosition().XY() + Vector2{area.x, area.Max().y};
    return Mirror(topLeft - Vector2{view.x, view.Max().y});
}

void ScrollView::MoveAlong(Axis axis, float offset) {
    Vector2 change;
    // Only the difference is applied, so the result does not depend on where the content's anchors
    // lie.
    Along(change, axis) = offset - Along(Offset(), axis);
    if (change != Vector2::Zero) {
        Content()->SetAnchoredPosition(Content()->AnchoredPosition() + Mirror(change));
    }
}

void ScrollView::SetOffset(Vector2 offset) {
    MoveAlong(Axis::X, offset.x);
    MoveAlong(Axis::Y, offset.y);
    StopMovement();
}

Vector2 ScrollView::NormalizedPosition() {
    const Vector2 offset = Offset();
    const Vector2 overflow = Overflow();
    // Without overflow there is nothing to divide by, and the view counts as being at the left and
    // top.
    return {overflow.x > 0 ? offset.x / overflow.x : 0, overflow.y > 0 ? 1 - offset.y / overflow.y : 1};
}

void ScrollView::SetHorizontalPosition(float position) {
    MoveAlong(Axis::X, position * Overflow().x);
    _velocity.x = 0;
}

void ScrollView::SetVerticalPosition(float position) {
    // Position 1 is the top, so with an overflow of 400 a position of 0.75 means an offset of 100.
    MoveAlong(Axis::Y, (1 - position) * Overflow().y);
    _velocity.y = 0;
}

void ScrollView::Reveal(Ref<RectTransform> item) {
    const Ref<RectTransform> rect = GetRect();
    const Rect view = rect->LocalRect();
    const Rect onScreen = item->ScreenRect();
    // How far the item sticks out past the view's left and bottom edges, and below that past its
    // right and top. An item 60 units under the bottom edge raises the offset by 60. The result is
    // then held within the content's ends.
    const Vector2 under = Max(view.Min() - rect->ScreenToLocal(onScreen.Min()), {});
    const Vector2 over = Max(rect->ScreenToLocal(onScreen.Max()) - view.Max(), {});
    SetOffset(Min(Max(Offset() + Mirror(under - over), {}), Overflow()));
}

float ScrollView::Excess(Axis axis, float offset) {
    // With an overflow of 300, an offset of 340 gives 40 and one of -20 gives -20.
    return Movement == ScrollMovement::Unrestricted ? 0 : offset - Clamp(offset, 0.0F, Along(Overflow(), axis));
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    StopMovement();
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    _dragPointer = event.PointerId;
    // Taking off the delta starts the drag where the pointer was before this movement, so the
    // movement counts too.
    _dragStartPoint = GetRect()->ScreenToLocal(event.Position - event.Delta);
    _dragStartOffset = Offset();
    _isThrown = true;
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (_dragPointer != event.PointerId) {
        return;
    }
    // Reckoned from the start of the drag and not from the last event, so the rubber stretch is
    // not applied on top of itself.
    const Vector2 wanted = _dragStartOffset + Mirror(GetRect()->ScreenToLocal(event.Position) - _dragStartPoint);
    for (const Axis axis : {Axis::X, Axis::Y}) {
        if (Scrolls(axis)) {
            const float excess = Excess(axis, Along(wanted, axis));
            const float viewLength = std::max(Along(GetRect()->Size(), axis), 1.0F);
            const float stretch = Movement == ScrollMovement::Elastic ? Rubber(excess, viewLength) : 0;
            // Taking off the excess leaves the nearest end, and the stretch goes past it: at an
            // overflow of 300 in a view of 1000, a wanted 400 becomes about 352.
            MoveAlong(axis, Along(wanted, axis) - excess + stretch);
        }
    }
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (_dragPointer == event.PointerId) {
        _dragPointer.reset();
    }
}

bool ScrollView::OnWheel(Vector2 notches) {
    if (!Vertical || Overflow().y < Negligible) {
        return false;
    }
    const float wanted = Offset().y - notches.y * UnitsPerWheelNotch;
    // The wheel stops dead at the ends, with no stretch. The notch still counts as used there.
    MoveAlong(Axis::Y, wanted - Excess(Axis::Y, wanted));
    StopMovement();
    return true;
}

Extent ScrollView::MeasureWidth() {
    const Extent extent = Content()->MeasureWidth();
    return {Horizontal ? 0 : extent.Least, extent.Preferred};
}

Extent ScrollView::MeasureHeight(float width) {
    const Ref<RectTransform> content = Content();
    // Content that scrolls sideways keeps its own preferred width, so its height is measured at
    // that and not at the view's.
    return {0, content->MeasureHeight(Horizontal ? content->MeasureWidth().Preferred : width).Preferred};
}

void ScrollView::OnDisable() {
    _dragPointer.reset();
    _isThrown = false;
    StopMovement();
}

void ScrollView::LateUpdate() {
    const float seconds = Time::UnscaledDelta();
    // During a drag OnDrag places the content, and coasting would pull against it.
    if (!IsDragged()) {
        for (const Axis axis : {Axis::X, Axis::Y}) {
            if (Scrolls(axis)) {
                Coast(axis, seconds);
            }
        }
    }
    const Vector2 offset = Offset();
    // Measured against the last frame, so moves made by code are reported as well.
    const Vector2 movement = offset - std::exchange(_lastOffset, offset);
    if (IsDragged() && Inertia && seconds > 0) {
        _velocity = Lerp(_velocity, movement / seconds, seconds * VelocitySmoothing);
    }
    // A throw lasts until the content first stands still for a frame after release.
    _isThrown = _isThrown && (IsDragged() || movement != Vector2::Zero);
    ShowScrollBars();
    if (movement != Vector2::Zero) {
        _moved.Send(NormalizedPosition());
    }
}

void ScrollView::Coast(Axis axis, float seconds) {
    float& speed = Along(_velocity, axis);
    // The power makes the slowing independent of the frame rate: at 0.135, two half seconds slow
    // it as much as one whole.
    speed *= std::pow(DecelerationRate, seconds);
    if (std::abs(speed) < RestingSpeed) {
        speed = 0;
    }
    float offset = Along(Offset(), axis) + speed * seconds;
    if (const float excess = Excess(axis, offset); excess != 0) {
        // Only thrown elastic content springs: after 0.05 seconds an overshoot of 100 is down by
        // about half. Otherwise, or within the last half unit, it is put on the end at once and
        // its speed dropped.
        const bool springs = Movement == ScrollMovement::Elastic && _isThrown && std::abs(excess) > Negligible;
        speed *= springs ? std::exp(-OvershootBraking * seconds) : 0;
        offset -= springs ? excess * (1 - std::exp(-SpringRate * seconds)) : excess;
    }
    MoveAlong(axis, offset);
}

void ScrollView::ShowScrollBars() {
    const Ref<Node> node = GetNode();
    // Child 0 is the content, so the search for bars starts after it.
    for (int i = 1; i < node->ChildCount(); ++i) {
        if (const Ref<ScrollBar> bar = node->Child(i)->GetComponent<ScrollBar>()) {
            bar->Follow(*this);
        }
    }
}

void ScrollBar::Follow(ScrollView& view) {
    _view = &view;
    const float overflow = Along(view.Overflow(), Direction);
    GetNode()->SetActive(overflow > Negligible);
    if (overflow <= Negligible) {
        return;
    }
    const float track = Along(GetRect()->Size(), Direction);
    const float viewLength = Along(view.GetRect()->Size(), Direction);
    // The handle takes the visible share of the track: a track of 400, a view of 500 and an
    // overflow of 1500 give 100. The minimum keeps it easy to see, but it never outgrows the
    // track.
    const float length = std::min(track, std::max(ShortestHandle, track * viewLength / (viewLength + overflow)));
    Vector2 travel;
    // Clamping keeps the handle on its track while the content is pulled past an end.
    Along(travel, Direction) = Clamp01(Along(view.Offset(), Direction) / overflow) * (track - length);

    const Ref<RectTransform> handle = RectTransform::Of(*GetNode()->Child(0));
    handle->SetLength(Direction, {length});
    handle->SetAnchoredPosition({travel.x, -travel.y});
}

void ScrollBar::OnDrag(PointerEvent& event) {
    if (!_view) {
        return;
    }
    const Rect track = GetRect()->LocalRect();
    const Vector2 point = GetRect()->ScreenToLocal(event.Position);
    if (Direction == Axis::X) {
        _view->SetHorizontalPosition(InverseLerp(track.x, track.Max().x, point.x));
    } else {
        // No flip is needed, since both the track's y and the vertical position rise towards the
        // top.
        _view->SetVerticalPosition(InverseLerp(track.y, track.Max().y, point.y));
    }
}

} // namespace Quor
