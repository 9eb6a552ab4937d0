#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_element.h"

namespace Quor {

/// What happens at the ends of a scroll view's content.
enum class ScrollMovement { Unrestricted, Elastic, Clamped };

/// Shows a part of its first child, the content, and lets the player drag it about. Derived views may replace the
/// drag handling.
class ScrollView : public UiElement, public IDragHandler, public IWheelHandler {
public:
    static constexpr float DefaultDecelerationRate = 0.135F;

    Ref<RectTransform> Content() const;

    /// x is 0 at the left and y is 1 at the top. It goes past 0 and 1 while the content is pulled beyond its ends.
    Vector2 NormalizedPosition();
    float HorizontalPosition() { return NormalizedPosition().x; }
    float VerticalPosition() { return NormalizedPosition().y; }
    void SetHorizontalPosition(float position);
    void SetVerticalPosition(float position);
    /// How far the view is from the content's left and top edges, in units.
    Vector2 Offset();
    void SetOffset(Vector2 offset);
    /// By how much the content is larger than the view.
    Vector2 Overflow();
    /// Scrolls no further than it takes to show a node of the content.
    void Reveal(Ref<RectTransform> item);
    void StopMovement() { _velocity = {}; }
    bool IsDragged() const { return _dragPointer.has_value(); }
    /// The normalised position, whenever the content has moved.
    Stream<Vector2> OnValueChanged() const { return _moved; }

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool OnWheel(Vector2 notches) override;

    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    bool ClipsChildren() const override { return true; }

    bool Horizontal = false;
    bool Vertical = true;
    ScrollMovement Movement = ScrollMovement::Elastic;
    bool Inertia = true;
    /// The share of its speed that coasting content keeps after a second.
    float DecelerationRate = DefaultDecelerationRate;

protected:
    void OnDisable() override;
    void LateUpdate() override;

private:
    bool Scrolls(Axis axis) const { return axis == Axis::X ? Horizontal : Vertical; }
    void MoveAlong(Axis axis, float offset);
    /// How far an offset lies beyond the content's ends.
    float Excess(Axis axis, float offset);
    void Coast(Axis axis, float seconds);
    void ShowScrollBars();

    FIELDS(Horizontal, Vertical, Movement, Inertia, DecelerationRate)

    std::optional<int> _dragPointer;
    Vector2 _dragStartPoint;
    Vector2 _dragStartOffset;
    Vector2 _lastOffset;
    Vector2 _velocity;
    /// Content that the player threw past its end springs back; content that code left there is put back at once.
    bool _isThrown = false;
    Subject<Vector2> _moved;
};

/// A child of a scroll view that shows, and lets the player drag, its position. Its first child is the handle. The
/// view deactivates it while all the content fits.
class ScrollBar final : public UiElement, public IDragHandler {
public:
    void Follow(ScrollView& view);

    Axis Direction = Axis::Y;

private:
    void OnDrag(PointerEvent& event) override;

    FIELDS(Direction)

    Ref<ScrollView> _view;
};

} // namespace Quor
