/*
 * Lays out the root canvases and flattens their trees into one list of items, back to front. Add
 * walks each tree with a copy of the parent's item, so placement, clip, look and sorting pass down
 * without siblings affecting each other. The constructor then sorts by camera depth and canvas
 * order; Paint reads the list forwards and HitAt backwards. StepLayout installs PaintInterface,
 * which builds a fresh list whenever some canvas draws with the given camera.
 */
#include "engine/ui/display_list.h"

#include "engine/loop/loop.h"
#include "engine/render/frame.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/scene/lookup.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/graphic.h"
#include "engine/ui/pointer.h"

#include <algorithm>

namespace Quor {
namespace {

std::vector<Ref<Canvas>> LayOutRootCanvases() {
    std::vector<Ref<Canvas>> roots = FindComponents<Canvas>();
    // Canvases below another rectangle are left out because Add reaches them through their
    // parents; keeping them would list them twice.
    std::erase_if(roots, [](const Ref<Canvas>& canvas) { return canvas->GetRect()->ParentRect() != nullptr; });
    for (const Ref<Canvas>& root : roots) {
        root->GetRect()->UpdateLayout();
    }
    return roots;
}

void PaintInterface(DrawList& list, const Camera* camera) {
    const auto isDrawnNow = [camera](const Ref<Canvas>& canvas) { return canvas->DrawingCamera() == camera; };
    if (std::ranges::any_of(FindComponents<Canvas>(), isDrawnNow)) {
        DisplayList(DisplayList::Purpose::Drawing).Paint(list, camera);
    }
}

void StepLayout() {
    SetInterfacePainter(PaintInterface);
    LayOutRootCanvases();
}

const Loop::System LayoutSystem(Loop::Phase::Layout, StepLayout);

Placement Nested(const Placement& parent, const Node& node) {
    Vector2 right = Vector2::Right;
    Vector2 up = Vector2::Up;
    if (node.LocalRotation() != Quaternion()) {
        right = (node.LocalRotation() * Vector3::Right).XY();
        up = (node.LocalRotation() * Vector3::Up).XY();
    }
    // The parent without its origin: axes are directions, so they must be turned and scaled but
    // not moved.
    const Placement turn{{}, parent.xAxis, parent.yAxis};
    return {parent.Apply(node.LocalPosition().XY()), turn.Apply(right * node.LocalScale().x),
            turn.Apply(up * node.LocalScale().y)};
}

// Keeps the centre in place. With the centre at 10 and a scale of 2, the origin moves to -10, and
// 10 lands at -10 + 2 * 10 = 10 again.
Placement ScaledAbout(const Placement& placement, Vector2 centre, float scale) {
    return {placement.Apply(centre * (1 - scale)), placement.xAxis * scale, placement.yAxis * scale};
}

std::optional<Vector2> ToLocal(const Placement& placement, Vector2 screenPoint) {
    const auto cross = [](Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; };
    const float determinant = cross(placement.xAxis, placement.yAxis);
    // Axes that are parallel or of zero length flatten the node to a line or a point, so no single
    // local point exists and the division below would fail.
    if (determinant == 0) {
        return std::nullopt;
    }
    const Vector2 offset = screenPoint - placement.origin;
    // Cramer's rule. With axes (2, 0) and (0, 4) and an offset of (6, 8), the determinant is 8 and
    // the result is (24, 16) / 8 = (3, 2).
    return Vector2{cross(offset, placement.yAxis), cross(placement.xAxis, offset)} / determinant;
}

/// How far a node's hit area reaches past its rectangle; nothing when pointers pass through it.
std::optional<Edges> HitPaddingOf(RectTransform& rect) {
    for (UiElement* element : rect.Elements()) {
        if (const auto* graphic = dynamic_cast<const Graphic*>(element)) {
            const bool isTarget = graphic->RaycastTarget ? *graphic->RaycastTarget
                                                         : graphic->IsSolid() || Pointer::HandlesAny(*rect.GetNode());
            // The first graphic decides for the whole node: if it is disabled or no target, the
            // node is not hit, even if it handles pointers.
            return isTarget && graphic->IsEnabled() ? std::optional(graphic->HitPadding) : std::nullopt;
        }
    }
    return Pointer::HandlesAny(*rect.GetNode()) ? std::optional(Edges()) : std::nullopt;
}

bool IsDrawnBefore(const DisplayItem& first, const DisplayItem& second) {
    const auto depth = [](const DisplayItem& item) {
        // Items without a camera are overlays; infinite depth puts them after those of any camera
        // with a finite depth.
        return item.DrawnAfter ? static_cast<float>(item.DrawnAfter->Depth) : std::numeric_limits<float>::infinity();
    };
    return depth(first) != depth(second) ? depth(first) < depth(second) : first.Order < second.Order;
}

void ApplyCanvas(const Canvas& canvas, DisplayItem& item) {
    // A canvas without a camera keeps the one inherited from above.
    if (canvas.DrawingCamera()) {
        item.DrawnAfter = canvas.DrawingCamera();
    }
    if (canvas.HasOwnSortingOrder()) {
        item.Order = canvas.SortingOrder();
        // A canvas with its own order leaves its ancestors' clip along with their place in the
        // order.
        item.ClipArea = std::nullopt;
    }
}

} // namespace

Rect DisplayItem::Bounds(Rect area) const {
    // All four corners are needed, since on a turned node two opposite ones do not span the
    // bounds.
    const Vector2 corners[] = {ToScreen.Apply(area.Min()), ToScreen.Apply(area.Max()),
                               ToScreen.Apply({area.x, area.Max().y}), ToScreen.Apply({area.Max().x, area.y})};
    return Rect::FromMinMax(Min(Min(corners[0], corners[1]), Min(corners[2], corners[3])),
                            Max(Max(corners[0], corners[1]), Max(corners[2], corners[3])));
}

Rect DisplayItem::VisibleBounds() const {
    const Rect screen = Screen::SafeArea();
    return Bounds(Transform->PlacedRect()).Intersection(screen).Intersection(ClipArea.value_or(screen));
}

bool DisplayItem::IsHitAt(Vector2 screenPoint) const {
    if (!Look.BlocksRaycasts || (ClipArea && !ClipArea->Contains(screenPoint))) {
        return false;
    }
    const std::optional<Vector2> point = ToLocal(ToScreen, screenPoint);
    const std::optional<Edges> padding = HitPaddingOf(*Transform);
    // The padding is added in the node's own space, so it turns and scales with the node.
    return point && padding && padding->Outset(Transform->PlacedRect()).Contains(*point);
}

DisplayList::DisplayList(Purpose purpose) : _purpose(purpose) {
    for (const Ref<Canvas>& root : LayOutRootCanvases()) {
        Add(*root->GetRect(), {});
    }
    if (!std::ranges::is_sorted(_items, IsDrawnBefore)) {
        // The sort must be stable: items of equal depth and order stay in tree order, which puts
        // children in front of their parents.
        std::ranges::stable_sort(_items, IsDrawnBefore);
    }
}

void DisplayList::Add(RectTransform& rect, DisplayItem item) {
    const Node& node = *rect.GetNode();
    item.ToScreen =
        item.Transform ? Nested(item.ToScreen, node) : ScaledAbout({node.Position().XY()}, {}, Canvas::ScaleFactor());
    item.Transform = &rect;

    bool clips = false;
    for (const UiElement* element : rect.Elements()) {
        const bool isCanvas = &element->GetType() == &ComponentType::Of<Canvas>();
        if (!element->IsEnabled()) {
            if (isCanvas) {
                // A disabled canvas hides its whole subtree, whereas any other disabled element
                // merely adds nothing.
                return;
            }
            continue;
        }
        if (isCanvas) {
            ApplyCanvas(static_cast<const Canvas&>(*element), item);
        }
        // Hit testing ignores this scale, so the area that pointers hit stays put while the drawn
        // node grows or shrinks.
        if (const float scale = element->DrawnScale(); scale != 1 && _purpose == Purpose::Drawing) {
            item.ToScreen = ScaledAbout(item.ToScreen, rect.PlacedRect().Center(), scale);
        }
        element->Affect(item.Look);
        clips = clips || element->ClipsChildren();
    }
    // Drawing skips a fully transparent node with all its children; hit testing keeps them.
    if (_purpose == Purpose::Drawing && item.Look.Tint.a <= 0) {
        return;
    }
    _items.push_back(item);

    if (clips) {
        // Set after the item is stored, so the clip binds the children and not the node itself.
        // VisibleBounds already includes the inherited clip, so nested clips can only shrink.
        item.ClipArea = item.VisibleBounds();
        if (item.ClipArea->IsEmpty()) {
            return;
        }
    }
    for (const Node* childNode : node.Children()) {
        if (RectTransform* child = childNode->IsActiveSelf() ? RectTransform::Of(*childNode) : nullptr) {
            Add(*child, item);
        }
    }
}

Ref<Node> DisplayList::HitAt(Vector2 screenPoint) const {
    const auto hit = std::find_if(_items.rbegin(), _items.rend(),
                                  [screenPoint](const DisplayItem& item) { return item.IsHitAt(screenPoint); });
    return hit == _items.rend() ? nullptr : hit->Transform->GetNode();
}

void DisplayList::Paint(DrawList& list, const Camera* camera) const {
    // Outlines and shadows reach a little past their rectangle.
    constexpr float Overhang = 48;
    const Rect screen = Screen::SafeArea();
    for (const DisplayItem& item : _items) {
        const Rect area = item.Transform->PlacedRect();
        if (item.DrawnAfter != camera ||
            !item.Bounds(area.Expanded(Overhang)).Overlaps(item.ClipArea.value_or(screen))) {
            continue;
        }
        for (UiElement* element : item.Transform->Elements()) {
            auto* graphic = dynamic_cast<Graphic*>(element);
            if (graphic && graphic->IsEnabled() && graphic->Alpha() > 0) {
                // Set anew for each graphic, because painting may alter it, as Box does with the
                // tint.
                list.state = {item.ToScreen, item.ClipArea, item.Look.Tint, item.Look.Grey || graphic->Grey,
                              graphic->Additive};
                graphic->Paint(list, area);
            }
        }
    }
    list.state = {};
}

} // namespace Quor
