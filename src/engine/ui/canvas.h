#pragma once

#include "engine/ui/ui_element.h"

namespace Quor {

class Camera;

enum class CanvasMode { Overlay, Camera };

/// The root of an interface tree, scaled so that the reference size just fits the screen. Inside another canvas it
/// only gives its subtree a sorting order and a camera.
class Canvas final : public UiElement {
public:
    static constexpr Vector2 ReferenceSize{750, 1334};

    /// Screen pixels per interface unit.
    static float ScaleFactor();

    /// Higher orders are drawn later and hit first. A nested canvas without one of its own has its parent's.
    int SortingOrder() const;
    void SetSortingOrder(int order) { _order = order; }
    bool HasOwnSortingOrder() const { return _order.has_value(); }
    void InheritSortingOrder() { _order.reset(); }
    /// The camera after which it is drawn. Null for an overlay, which is drawn over all cameras.
    Camera* DrawingCamera() const;

    /// Centres and scales the node of a root canvas, and returns its size in units.
    Vector2 FitToScreen();

    CanvasMode Mode = CanvasMode::Overlay;
    OptionalRef<Camera> WorldCamera;

private:
    std::optional<int> _order;
    FIELDS(Mode, WorldCamera, _order)
};

/// Fades, greys or switches off a whole subtree.
class CanvasGroup final : public UiElement {
public:
    /// Whether every group on and above the node is interactable.
    static bool AllowsInteraction(const Node& node);

    void Affect(Appearance& appearance) const override;

    float Alpha = 1;
    Color Tint = Color::White;
    bool Grey = false;
    bool Interactable = true;
    /// When false, pointers pass through the subtree.
    bool BlocksRaycasts = true;
    FIELDS(Alpha, Tint, Grey, Interactable, BlocksRaycasts)
};

/// Hides, from the eye and from pointers, whatever of its children lies outside the node's rectangle.
class Clip final : public UiElement {
public:
    bool ClipsChildren() const override { return true; }
};

} // namespace Quor
