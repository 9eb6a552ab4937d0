/*
 * Keeps what an interface node asks for, such as anchors, margin and lengths, apart from what
 * layout gave it, which is the node's local position and _placedSize. Setters for the former
 * compare first and call InvalidateLayout only on a real change. Getters that need geometry call
 * UpdateLayout and then read the result through PlacedRect. _anchorPoint ties the two together:
 * the local position less _anchorPoint is the anchored position.
 */
#include "engine/ui/layout/rect_transform.h"

#include "engine/ui/ui_element.h"

namespace Quor {

REGISTER_COMPONENT(RectTransform);

namespace {

constexpr float Middle = 0.5F;

Alignment AlignmentAlong(const Anchor& anchor, Axis axis) {
    return axis == Axis::X ? anchor.Horizontal : anchor.Vertical;
}

/// The fraction of the parent at which an alignment pins a node. The start is the top, where y is 1.
float PinnedFraction(Alignment alignment, Axis axis) {
    // Auto, Stretch and Between count as the middle here, just as Center does.
    if (alignment != Alignment::Start && alignment != Alignment::End) {
        return Middle;
    }
    // Start gives 0 along x (left) but 1 along y (top), and End gives 1 along x and 0 along y.
    return (alignment == Alignment::Start) == (axis == Axis::X) ? 0 : 1;
}

/// A plain node that holds interface nodes, such as the root of a spawned template, joins the tree it is put into.
RectTransform* Adopt(Node& node) {
    if (RectTransform* rect = RectTransform::Of(node)) {
        return rect;
    }
    const bool holdsInterface = static_cast<bool>(node.GetComponentInChildren<RectTransform>(Inactive::Include));
    return holdsInterface ? node.AddComponent<RectTransform>().Get() : nullptr;
}

} // namespace

RectTransform* RectTransform::Of(const Node& node) {
    // The class is final, so comparing the exact type finds it without a dynamic_cast.
    static const ComponentType& type = ComponentType::Of<RectTransform>();
    for (Component* component : node.Components()) {
        if (&component->GetType() == &type) {
            return static_cast<RectTransform*>(component);
        }
    }
    return nullptr;
}

// Null also when the parent is a plain node, so a node below one acts as the root of its own
// layout.
RectTransform* RectTransform::ParentRect() const {
    const Ref<Node> parent = GetNode()->Parent();
    return parent ? Of(*parent) : nullptr;
}

std::vector<RectTransform*> RectTransform::ShownChildren() const {
    std::vector<RectTransform*> children;
    for (Node* node : GetNode()->Children()) {
        if (RectTransform* child = node->IsActiveSelf() ? Adopt(*node) : nullptr) {
            children.push_back(child);
        }
    }
    return children;
}

const std::vector<UiElement*>& RectTransform::Elements() {
    const std::vector<Component*>& components = GetNode()->Components();
    // Disabled elements stay in the list, since enabling is no part of this key. Callers check
    // IsEnabled themselves.
    const std::pair present(components.size(), components.empty() ? 0 : components.back()->InstanceId());
    if (std::exchange(_elementsListedFor, present) != present) {
        _elements.clear();
        for (Component* component : components) {
            if (auto* element = dynamic_cast<UiElement*>(component)) {
                _elements.push_back(element);
            }
        }
    }
    return _elements;
}

Vector2 RectTransform::AnchoredPosition() {
    // Only in a flow can a pending pass change the answer. PlaceByAnchors moves the node and
    // _anchorPoint together, which leaves the difference as it was.
    if (IsInFlow()) {
        UpdateLayout();
    }
    return GetNode()->LocalPosition().XY() - _anchorPoint;
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    MoveTo(_anchorPoint + position);
}

void RectTransform::MoveTo(Vector2 localPosition) {
    const Vector3 current = GetNode()->LocalPosition();
    if (current.XY() != localPosition) {
        GetNode()->SetLocalPosition(ToVector3(localPosition, current.z));
    }
}

Vector2 RectTransform::AnchoredSpanSize() {
    RectTransform* parent = ParentRect();
    if (!parent || IsInFlow()) {
        return {};
    }
    // Zero along an axis where both anchors coincide, so there the size delta is the whole size.
    // With anchors at 0 and 1, a parent 400 wide and side margins of 10, it is 380.
    return Scale(_margin.Inset(parent->LocalRect()).Size(), AnchorMax() - AnchorMin());
}

Vector2 RectTransform::SizeDelta() {
    return Size() - AnchoredSpanSize();
}

void RectTransform::SetSizeDelta(Vector2 delta) {
    const Vector2 current = SizeDelta();
    for (const Axis axis : {Axis::X, Axis::Y}) {
        // The current delta comes from a subtraction. An exact comparison could take a rounding
        // error for a change and turn an automatic side into a fixed one.
        if (!Approximately(Along(delta, axis), Along(current, axis))) {
            SetLength(axis, {Along(delta, axis)});
        }
    }
}

bool RectTransform::HasAnchor() const {
    return _anchor != Anchor() || _anchorMin || _anchorMax;
}

RectTransform::Span RectTransform::AnchorSpan(Axis axis) const {
    if (_anchorMin || _anchorMax) {
        // Explicit anchors win over _anchor. If just one is given, the other falls back to the
        // parent's bottom left or top right corner.
        return {Along(_anchorMin.value_or(Vector2::Zero), axis), Along(_anchorMax.value_or(Vector2::One), axis)};
    }
    const Alignment alignment = AlignmentAlong(_anchor, axis);
    // Without an alignment, an automatic length fills the parent, while a fixed or fitting one is
    // pinned at the middle.
    if (alignment == Alignment::Stretch || (alignment == Alignment::Auto && LengthAlong(axis).IsAuto())) {
        return {0, 1};
    }
    const float fraction = PinnedFraction(alignment, axis);
    return {fraction, fraction};
}

Vector2 RectTransform::AnchorMin() const {
    return {AnchorSpan(Axis::X).Min, AnchorSpan(Axis::Y).Min};
}

Vector2 RectTransform::AnchorMax() const {
    return {AnchorSpan(Axis::X).Max, AnchorSpan(Axis::Y).Max};
}

// Leaves _anchor alone, which Pivot still reads when no pivot is set.
void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    if (_anchorMin != min || _anchorMax != max) {
        _anchorMin = min;
        _anchorMax = max;
        InvalidateLayout();
    }
}

void RectTransform::SetAnchor(Anchor anchor) {
    // Explicit anchors would override the new one, so an equal _anchor is no reason to return
    // while they are set.
    if (_anchor == anchor && !_anchorMin && !_anchorMax) {
        return;
    }
    _anchor = anchor;
    _anchorMin = _anchorMax = std::nullopt;
    InvalidateLayout();
}

Vector2 RectTransform::Pivot() const {
    if (_pivot) {
        return *_pivot;
    }
    // The pivot follows the anchor, so that a pinned node touches its parent's edge from inside.
    // Start along x with End along y gives (0, 0), the bottom left corner of both.
    return {PinnedFraction(_anchor.Horizontal, Axis::X), PinnedFraction(_anchor.Vertical, Axis::Y)};
}

void RectTransform::SetMargin(Edges margin) {
    if (std::exchange(_margin, margin) != margin) {
        InvalidateLayout();
    }
}

void RectTransform::SetSize(Vector2 size) {
    SetWidth(size.x);
    SetHeight(size.y);
}

Length RectTransform::LengthAlong(Axis axis) const {
    const Length& length = axis == Axis::X ? _width : _height;
    // _size only fills in for a side that is automatic. With a _size of (200, 50) and a fitting
    // _width, the width fits and the height is 50.
    return length.IsAuto() && _size ? Length{Along(*_size, axis)} : length;
}

void RectTransform::SetLength(Axis axis, Length length) {
    if (LengthAlong(axis) == length) {
        return;
    }
    // Both sides are resolved while _size still exists, and then it is dropped. Setting the width
    // to 300 over a _size of (200, 50) leaves 300 and 50. If _size stayed, a side set back to
    // automatic would pick up the old number again.
    _width = axis == Axis::X ? length : LengthAlong(Axis::X);
    _height = axis == Axis::Y ? length : LengthAlong(Axis::Y);
    _size = std::nullopt;
    InvalidateLayout();
}

Rect RectTransform::PlacedRect() const {
    // The pivot is the origin. A size of (100, 40) with a pivot of (0.5, 1) puts the corner at
    // (-50, -40).
    const Vector2 corner = -Scale(Pivot(), _placedSize);
    return {corner.x, corner.y, _placedSize.x, _placedSize.y};
}

Vector2 RectTransform::Size() {
    return LocalRect().Size();
}

Rect RectTransform::LocalRect() {
    UpdateLayout();
    return PlacedRect();
}

std::array<Vector3, 4> RectTransform::WorldCorners() {
    const Rect area = LocalRect();
    const Ref<Node> node = GetNode();
    return {node->TransformPoint({area.x, area.y}), node->TransformPoint({area.x, area.Max().y}),
            node->TransformPoint(ToVector3(area.Max())), node->TransformPoint({area.Max().x, area.y})};
}

Rect RectTransform::ScreenRect() {
    const auto corners = WorldCorners();
    // Starts as an empty rectangle on a corner, because one at the origin would pull (0, 0) into
    // the bounds.
    Rect bounds{corners[0].x, corners[0].y};
    for (const Vector3& corner : corners) {
        bounds = bounds.Union({corner.x, corner.y});
    }
    return bounds;
}

Vector2 RectTransform::ScreenToLocal(Vector2 screenPoint) {
    // A pending pass may move the node, and with it the space that the point is converted into.
    UpdateLayout();
    return GetNode()->InverseTransformPoint(ToVector3(screenPoint)).XY();
}

bool RectTransform::ContainsScreenPoint(Vector2 screenPoint) {
    // Compared in the node's own space, so a rotated node is tested by its true shape and not by
    // the bounds that ScreenRect gives.
    return LocalRect().Contains(ScreenToLocal(screenPoint));
}

void RectTransform::SetScreenPosition(Vector2 screenPoint) {
    // Pending layout has to run first, or it could move the node off the point afterwards.
    UpdateLayout();
    GetNode()->SetPosition(ToVector3(screenPoint));
}

} // namespace Quor
