#pragma once

#include "engine/scene/component.h"
#include "engine/ui/layout/layout_types.h"

#include <array>
#include <limits>

namespace Quor {

class LayoutGroup;
class UiElement;

/// The rectangle of an interface node. Its pivot lies at the node's position and y is up. World points of the
/// interface are screen pixels.
///
/// A node with an anchor, or one whose parent is no row, column or grid, is placed by its anchors. Any other is in
/// its parent's flow, which sets its position at every layout.
class RectTransform final : public Component {
public:
    static constexpr bool IsPassedToChildren = true;

    /// Null when the node is no part of the interface.
    static RectTransform* Of(const Node& node);
    RectTransform* ParentRect() const;
    /// The active children, in order.
    std::vector<RectTransform*> ShownChildren() const;

    /// The pivot's offset from where anchors and margin put it. It is the template's `position`.
    Vector2 AnchoredPosition();
    void SetAnchoredPosition(Vector2 position);
    /// The size less the distance between the anchors.
    Vector2 SizeDelta();
    /// A side whose length this does not change goes on stretching or fitting.
    void SetSizeDelta(Vector2 delta);
    Vector2 AnchorMin() const;
    Vector2 AnchorMax() const;
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchor(Anchor anchor);
    Vector2 Pivot() const;
    const Edges& Margin() const { return _margin; }
    void SetMargin(Edges margin);
    void SetWidth(float width) { SetLength(Axis::X, {width}); }
    void SetHeight(float height) { SetLength(Axis::Y, {height}); }
    void SetSize(Vector2 size);
    Length LengthAlong(Axis axis) const;
    void SetLength(Axis axis, Length length);
    float Grow() const { return _grow; }
    Alignment AlignSelf() const { return _alignSelf; }

    // These lay out first whatever is pending above and below the node.
    Vector2 Size();
    /// In the node's own space.
    Rect LocalRect();
    /// Bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> WorldCorners();
    /// The bounds of the corners.
    Rect ScreenRect();
    Vector2 ScreenToLocal(Vector2 screenPoint);
    bool ContainsScreenPoint(Vector2 screenPoint);
    /// Moves the pivot onto a screen point.
    void SetScreenPosition(Vector2 screenPoint);

    /// Lays the node's subtree out now, active or not, instead of at the end of the frame.
    void RebuildLayout();
    /// Says that something which the layout depends on has changed.
    void InvalidateLayout();
    /// How many nodes have been laid out so far. Tests use it to see that an unchanged screen costs nothing.
    static std::uint64_t LayoutCount();

    // For layout groups and canvases.
    bool HasAnchor() const;
    Extent MeasureWidth();
    Extent MeasureHeight(float width);
    /// Holds a length within the node's least and greatest.
    float Limit(Axis axis, float length) const;
    /// Gives the node this rectangle of its parent's space, and lays out what is inside.
    void Place(Rect area);
    /// Lays out whatever is pending in the whole tree that the node belongs to.
    void UpdateLayout();
    /// The rectangle in the node's own space as last laid out.
    Rect PlacedRect() const;
    const std::vector<UiElement*>& Elements();

private:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    /// Where the anchors lie along one axis, as fractions of the parent.
    struct Span {
        float Min;
        float Max;
    };

    void OnEnable() override { InvalidateLayout(); }
    void OnDisable() override { InvalidateLayout(); }
    void OnParentChanged() override { InvalidateLayout(); }
    void OnChildrenChanged() override { InvalidateLayout(); }

    Span AnchorSpan(Axis axis) const;
    Vector2 AnchoredSpanSize();
    LayoutGroup* Group();
    bool IsInFlow();
    Extent Measure(Axis axis, float width);
    Extent MeasureContent(Axis axis, float width);
    float AnchoredLength(Axis axis, float room, float width);
    void PlaceByAnchors(Rect parentArea);
    void Resize(Vector2 size);
    void MoveTo(Vector2 localPosition);
    void LayOutWhileHidden();

    Anchor _anchor;
    std::optional<Vector2> _anchorMin;
    std::optional<Vector2> _anchorMax;
    std::optional<Vector2> _pivot;
    std::optional<Vector2> _size;
    Length _width;
    Length _height;
    float _minWidth = 0;
    float _minHeight = 0;
    float _maxWidth = Unlimited;
    float _maxHeight = Unlimited;
    Edges _margin;
    float _grow = 0;
    Alignment _alignSelf = Alignment::Auto;
    /// The local position at an anchored position of zero. Listed because a clone copies the local position.
    Vector2 _anchorPoint;
    FIELDS(_anchor, _anchorMin, _anchorMax, _pivot, _size, _width, _height, _minWidth, _minHeight, _maxWidth,
           _maxHeight, _margin, _grow, _alignSelf, _anchorPoint)

    Vector2 _placedSize;
    bool _needsLayout = true;
    std::optional<Extent> _measuredWidth;
    std::optional<Extent> _measuredHeight;
    float _heightMeasuredAt = 0;
    /// Components are only ever appended or removed, so their number and the newest tell whether the list is stale.
    std::pair<std::size_t, int> _elementsListedFor;
    std::vector<UiElement*> _elements;
};

} // namespace Quor
