/*
 * Answers what is on the screen and where a tap would reach it, by building a fresh display list
 * for hit testing on each query. Items are filtered by visibility, described, and then probed at a
 * few points to see which node would receive the tap. The engine's coordinates run upwards from
 * the bottom, so positions are flipped by FromTop only as they are handed out; everything before
 * that stays in engine coordinates.
 */
#include "engine/ui/inspection.h"

#include "engine/render/screen.h"
#include "engine/ui/controls/selectable.h"
#include "engine/ui/display_list.h"
#include "engine/ui/graphics/text.h"

#include <algorithm>

namespace Quor::Inspection {
namespace {

constexpr float FaintestVisible = 0.01F;
/// Where a tap is tried, in fractions of the rectangle: the middle first, then the rim, for a backdrop.
constexpr Vector2 TriedPoints[] = {{0.5F, 0.5F}, {0.5F, 0.97F}, {0.5F, 0.03F}, {0.02F, 0.5F}, {0.98F, 0.5F}};

float FromTop(float y) {
    // On a screen 1080 high, a y of 100 from the bottom becomes 980.
    return static_cast<float>(Screen::Size().y) - y;
}

bool IsVisible(const DisplayItem& item) {
    const Rect bounds = item.Bounds(item.Transform->PlacedRect());
    // A node without a size only holds its children together; it counts as visible where it stands.
    const Rect screen = Screen::SafeArea();
    return item.Look.Tint.a >= FaintestVisible &&
           (bounds.IsEmpty() ? bounds.Expanded(1).Overlaps(item.ClipArea.value_or(screen))
                             : !item.VisibleBounds().IsEmpty());
}

Ref<Node> ReceiverOfTap(Ref<Node> hit) {
    // A click handler wins over a press handler, even when the press handler is found nearer to
    // the hit node.
    const Ref<Node> clicked = Pointer::FindHandler(hit, PointerMessage::Click);
    return clicked ? clicked : Pointer::FindHandler(hit, PointerMessage::Down);
}

Ref<Node> HitAt(const DisplayList& display, Vector2 point) {
    // Items run from back to front, so the reverse walk meets the frontmost first.
    for (auto item = display.Items().rbegin(); item != display.Items().rend(); ++item) {
        const Ref<Node> node = item->Transform->GetNode();
        if (item->IsHitAt(point) && !node->GetComponent<IPassesPointersOn>()) {
            return node;
        }
    }
    return nullptr;
}

bool TapReaches(const DisplayList& display, const Node& node, Vector2 point) {
    const Ref<Node> receiver = ReceiverOfTap(HitAt(display, point));
    if (!receiver) {
        return false;
    }
    const Ref<Selectable> control = receiver->GetComponent<Selectable>();
    if (control && !control->AcceptsTaps()) {
        return false;
    }
    // A node with a handler of its own must be the receiver itself. One without, such as a label
    // or a wrapper, also counts when the receiver is its ancestor or descendant.
    if (Pointer::Handles(node, PointerMessage::Click) || Pointer::Handles(node, PointerMessage::Down)) {
        return receiver == &node;
    }
    return receiver->IsInside(node) || node.IsInside(*receiver);
}

std::optional<Vector2> FindTapPoint(const DisplayList& display, const DisplayItem& item) {
    const Rect area = item.VisibleBounds();
    if (!Pointer::IsEnabled() || area.IsEmpty()) {
        return std::nullopt;
    }
    for (const Vector2 fraction : TriedPoints) {
        // The fractions apply to the visible part, so a half-clipped node is tried in the middle
        // of what shows.
        const Vector2 point = area.Min() + Scale(area.Size(), fraction);
        if (TapReaches(display, *item.Transform->GetNode(), point)) {
            return Vector2{point.x, FromTop(point.y)};
        }
    }
    return std::nullopt;
}

VisibleObject Describe(const DisplayItem& item) {
    const Ref<Node> node = item.Transform->GetNode();
    const Ref<Quor::Text> text = node->GetComponent<Quor::Text>();
    const Rect area = item.VisibleBounds();
    // The top edge, Max().y, becomes the flipped rectangle's y, because y now grows downwards.
    return {.Target = node,
            .Path = node->Path(),
            .Area = {area.x, FromTop(area.Max().y), area.width, area.height},
            .Text = text && text->IsEnabled() ? text->PlainText() : ""};
}

bool IsNamed(const Node& node, std::string_view name) {
    // The comparison of names spares most nodes the building of a path. The added slashes keep
    // matches to whole names: "Menu/Play" finds "Root/Menu/Play" but not "Root/OldMenu/Play".
    return name.ends_with(node.Name) && ("/" + node.Path()).ends_with("/" + std::string(name));
}

} // namespace

std::vector<VisibleObject> VisibleObjects() {
    const DisplayList display(DisplayList::Purpose::HitTesting);
    std::vector<VisibleObject> objects;
    for (const DisplayItem& item : display.Items()) {
        if (IsVisible(item)) {
            VisibleObject& object = objects.emplace_back(Describe(item));
            // A node whose taps go to another node, such as a label in a button, is listed without
            // a tap point.
            if (ReceiverOfTap(object.Target) == object.Target) {
                object.TapPoint = FindTapPoint(display, item);
            }
        }
    }
    return objects;
}

std::optional<VisibleObject> Find(std::string_view name) {
    const DisplayList display(DisplayList::Purpose::HitTesting);
    std::optional<VisibleObject> frontmost;
    for (auto item = display.Items().rbegin(); item != display.Items().rend(); ++item) {
        if (!IsNamed(*item->Transform->GetNode(), name) || !IsVisible(*item)) {
            continue;
        }
        VisibleObject object = Describe(*item);
        object.TapPoint = FindTapPoint(display, *item);
        if (object.TapPoint) {
            return object;
        }
        // Remembers the first visible match, which is the frontmost, in case none further back can
        // be tapped either.
        if (!frontmost) {
            frontmost = std::move(object);
        }
    }
    return frontmost;
}

} // namespace Quor::Inspection
