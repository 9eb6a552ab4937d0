/*
 * Works out sizes and positions in passes that run from the top of a tree down. InvalidateLayout
 * marks a node and its ancestors, and UpdateLayout climbs to the topmost rectangle, which sizes
 * itself. Resize then goes down, where a layout group arranges the children in its flow and
 * PlaceByAnchors places the others. Width is settled before height throughout, because the height
 * of content may depend on it. Measurements are kept until the next invalidation.
 */
#include "engine/ui/layout/rect_transform.h"

#include "base/scope_guard.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout/layout_groups.h"

namespace Quor {
namespace {

std::uint64_t layoutCount = 0;
/// Elements read rectangles while they are laid out; that must not start another pass.
bool isLayingOut = false;

} // namespace

std::uint64_t RectTransform::LayoutCount() {
    return layoutCount;
}

void RectTransform::InvalidateLayout() {
    // Ancestors have to be marked too, since Resize turns back at an unmarked node whose size is
    // unchanged and would not reach this one.
    for (RectTransform* rect = this; rect; rect = rect->ParentRect()) {
        rect->_needsLayout = true;
        rect->_measuredWidth = rect->_measuredHeight = std::nullopt;
    }
}

void RectTransform::RebuildLayout() {
    // Marks the descendants so that Resize does not skip them. Their stored measurements are kept.
    for (const Ref<RectTransform>& rect : GetComponentsInChildren<RectTransform>(Inactive::Include)) {
        rect->_needsLayout = true;
    }
    InvalidateLayout();
    UpdateLayout();
}

void RectTransform::UpdateLayout() {
    if (isLayingOut) {
        return;
    }
    RectTransform* parent = ParentRect();
    // The parent's pass also lays out its active children, so an active node is done after it. A
    // hidden one goes on with its own pass, now that the parent's rectangle is up to date.
    if (parent) {
        parent->UpdateLayout();
        if (GetNode()->IsActiveSelf()) {
            return;
        }
    }
    isLayingOut = true;
    // Clears the flag even if an element throws. Left set, it would make each later UpdateLayout
    // return at once.
    const ScopeGuard done([] { isLayingOut = false; });
    if (parent) {
        LayOutWhileHidden();
    } else if (const Ref<Canvas> canvas = GetComponent<Canvas>()) {
        Resize(canvas->FitToScreen());
    } else {
        const float width = MeasureWidth().Preferred;
        Resize({width, MeasureHeight(width).Preferred});
    }
}

/// A parent skips its hidden children, but code may still ask for their rectangles.
void RectTransform::LayOutWhileHidden() {
    if (!IsInFlow()) {
        PlaceByAnchors(ParentRect()->PlacedRect());
        return;
    }
    // No group hands a hidden node its width, so it keeps the one it last had. A text laid out 240
    // wide is measured at 240 again, not at its preferred width.
    const bool keepsWidth = _placedSize.x > 0 && LengthAlong(Axis::X).IsAuto();
    const float width = keepsWidth ? _placedSize.x : MeasureWidth().Preferred;
    Resize({width, MeasureHeight(width).Preferred});
}

// A disabled group counts as none, and the children are then placed by their anchors.
LayoutGroup* RectTransform::Group() {
    for (UiElement* element : Elements()) {
        if (auto* group = element->IsEnabled() ? dynamic_cast<LayoutGroup*>(element) : nullptr) {
            return group;
        }
    }
    return nullptr;
}

bool RectTransform::IsInFlow() {
    RectTransform* parent = HasAnchor() ? nullptr : ParentRect();
    return parent && parent->Group();
}

float RectTransform::Limit(Axis axis, float length) const {
    // Under the default limits only a negative length changes, to 0.
    return axis == Axis::X ? Clamp(length, _minWidth, _maxWidth) : Clamp(length, _minHeight, _maxHeight);
}

Extent RectTransform::MeasureWidth() {
    if (!_measuredWidth) {
        _measuredWidth = Measure(Axis::X, 0);
    }
    return *_measuredWidth;
}

Extent RectTransform::MeasureHeight(float width) {
    // Holds the height for one width at a time. Asking at 200, 300 and 200 again measures three
    // times.
    if (!_measuredHeight || _heightMeasuredAt != width) {
        _measuredHeight = Measure(Axis::Y, width);
        _heightMeasuredAt = width;
    }
    return *_measuredHeight;
}

Extent RectTransform::Measure(Axis axis, float width) {
    const Length length = LengthAlong(axis);
    const Extent extent = length.Units ? Extent{*length.Units, *length.Units} : MeasureContent(axis, width);
    // A fitting node does not shrink below its content. Content of least 40 and preferred 120
    // gives 40 and 120 when automatic, but 120 and 120 when fitting.
    return {Limit(axis, length.Fits ? extent.Preferred : extent.Least), Limit(axis, extent.Preferred)};
}

Extent RectTransform::MeasureContent(Axis axis, float width) {
    Extent extent;
    for (UiElement* element : Elements()) {
        if (element->IsEnabled()) {
            extent = extent.AtLeast(axis == Axis::X ? element->MeasureWidth() : element->MeasureHeight(width));
        }
    }
    // The group is one of the elements, so the loop above has already taken its measure of the
    // children.
    if (Group()) {
        return extent;
    }
    for (RectTransform* child : ShownChildren()) {
        // An anchored child is placed in whatever size results, and has no say in it.
        if (child->HasAnchor()) {
            continue;
        }
        // The child's height is taken at the width it will get when placed. In 300 with side
        // margins of 10, an automatic child is measured at 280.
        const Extent inner =
            axis == Axis::X
                ? child->MeasureWidth()
                : child->MeasureHeight(child->AnchoredLength(Axis::X, width - child->_margin.Sum(Axis::X), 0));
        extent = extent.AtLeast(inner.Plus(child->_margin.Sum(axis)));
    }
    return extent;
}

float RectTransform::AnchoredLength(Axis axis, float room, float width) {
    const Span span = AnchorSpan(axis);
    const Length length = LengthAlong(axis);
    if (length.Units || (span.Min != span.Max && !length.Fits)) {
        // Units are the whole length between coinciding anchors, and are added to the distance
        // between separate ones. In a room of 400, anchors at 0 and 1 with -30 units give 370.
        return Limit(axis, room * (span.Max - span.Min) + length.Units.value_or(0));
    }
    if (axis == Axis::Y) {
        return MeasureHeight(width).Preferred;
    }
    const Extent extent = MeasureWidth();
    // Shrinks to the room, but not below the least. For 40 and 120, a room of 80 gives 80, one of
    // 30 gives 40 and one of 200 gives 120.
    return Clamp(room, extent.Least, extent.Preferred);
}

void RectTransform::PlaceByAnchors(Rect parentArea) {
    const Rect area = _margin.Inset(parentArea);
    const Vector2 fraction = AnchorMin() + Scale(AnchorMax() - AnchorMin(), Pivot());
    const Vector2 anchorPoint = area.Min() + Scale(area.Size(), fraction);
    if (anchorPoint != _anchorPoint) {
        // Read before _anchorPoint changes, so that the node keeps its offset when the parent is
        // resized.
        const Vector2 anchoredPosition = GetNode()->LocalPosition().XY() - _anchorPoint;
        _anchorPoint = anchorPoint;
        SetAnchoredPosition(anchoredPosition);
    }
    const float width = AnchoredLength(Axis::X, area.width, 0);
    Resize({width, AnchoredLength(Axis::Y, area.height, width)});
}

// Needs a parent rectangle whose size is already set, which Resize sees to before it calls
// Arrange.
void RectTransform::Place(Rect area) {
    // In a flow the anchored position counts from the parent's top left corner.
    const Rect parentArea = ParentRect()->PlacedRect();
    _anchorPoint = {parentArea.x, parentArea.Max().y};
    MoveTo(area.Min() + Scale(area.Size(), Pivot()));
    Resize(area.Size());
}

void RectTransform::Resize(Vector2 size) {
    if (!_needsLayout && size == _placedSize) {
        return;
    }
    ++layoutCount;
    _placedSize = size;
    // Cleared before the children are laid out, so that an invalidation made meanwhile stays for
    // the next pass.
    _needsLayout = false;

    const Rect area = PlacedRect();
    LayoutGroup* group = Group();
    if (group) {
        group->Arrange(area);
    }
    for (RectTransform* child : ShownChildren()) {
        // A group places only the children in its flow. Anchored ones are placed here even so.
        if (!group || child->HasAnchor()) {
            child->PlaceByAnchors(area);
        }
    }
}

} // namespace Quor
