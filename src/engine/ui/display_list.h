#pragma once

#include "engine/render/draw_list.h"
#include "engine/ui/ui_element.h"

namespace Quor {

class Camera;

/// An active interface node, with everything it inherits worked out.
struct DisplayItem {
    RectTransform* Transform = nullptr;
    Placement ToScreen;
    std::optional<Rect> ClipArea;
    Appearance Look;
    const Camera* DrawnAfter = nullptr;
    int Order = 0;

    /// The bounds of a rectangle of the node's space on the screen.
    Rect Bounds(Rect area) const;
    /// The node's bounds, less what is clipped or off the screen.
    Rect VisibleBounds() const;
    bool IsHitAt(Vector2 screenPoint) const;
};

/// The whole interface, back to front. Drawing, hit testing and inspection all go by it, so they cannot disagree.
/// It is good until the end of the frame.
class DisplayList {
public:
    enum class Purpose { Drawing, HitTesting };

    explicit DisplayList(Purpose purpose);

    const std::vector<DisplayItem>& Items() const { return _items; }
    /// The frontmost node that a pointer hits.
    Ref<Node> HitAt(Vector2 screenPoint) const;
    /// Draws the canvases of a camera, or the overlays when it is null.
    void Paint(DrawList& list, const Camera* camera) const;

private:
    void Add(RectTransform& rect, DisplayItem item);

    Purpose _purpose;
    std::vector<DisplayItem> _items;
};

} // namespace Quor
