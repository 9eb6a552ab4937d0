#pragma once

#include "engine/ui/ui_element.h"

namespace Quor {

class DrawList;

/// Something that is drawn in its node's rectangle.
class Graphic : public UiElement {
public:
    Color GetColor() const { return _color; }
    void SetColor(Color color) { _color = color; }
    float Alpha() const { return _color.a; }
    void SetAlpha(float alpha) { _color.a = alpha; }

    /// `area` is the rectangle in the node's own space.
    virtual void Paint(DrawList& list, Rect area) = 0;
    /// Whether it stops pointers when `RaycastTarget` is not set, though its node handles none.
    virtual bool IsSolid() const { return false; }

    /// Whether pointers hit it. Left unset, boxes are hit, and pictures and texts only if their node handles pointers.
    std::optional<bool> RaycastTarget;
    /// Widens the area that pointers hit.
    Edges HitPadding;
    bool Grey = false;
    bool Additive = false;

protected:
    void OnEnable() override { InvalidateLayout(); }
    void OnDisable() override { InvalidateLayout(); }

    Color _color = Color::White;

private:
    FIELDS(_color, RaycastTarget, HitPadding, Grey, Additive)
};

} // namespace Quor
