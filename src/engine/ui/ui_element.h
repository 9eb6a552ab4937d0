#pragma once

#include "engine/math/color.h"
#include "engine/ui/layout/rect_transform.h"

namespace Quor {

/// What a node hands down to everything drawn in and below it.
struct Appearance {
    Color Tint = Color::White;
    bool Grey = false;
    bool BlocksRaycasts = true;
};

/// A component of an interface node that may take part in layout and drawing.
class UiElement : public Component {
public:
    using Requires = RectTransform;

    Ref<RectTransform> GetRect() const { return RectTransform::Of(*GetNode()); }

    virtual Extent MeasureWidth() { return {}; }
    virtual Extent MeasureHeight(float width) { return {}; }
    virtual void Affect(Appearance& appearance) const {}
    /// Scales the node about its middle for drawing only, so that hit testing and tweens are not disturbed.
    virtual float DrawnScale() const { return 1; }
    virtual bool ClipsChildren() const { return false; }

protected:
    void InvalidateLayout() const { GetRect()->InvalidateLayout(); }
};

} // namespace Quor
