/*
 * Fits a root canvas to the screen, works out draw order and camera, and lets a group change how
 * its subtree looks and whether it reacts. ScaleFactor decides the units that FitToScreen sets on
 * the node. Order and interactability are both found by walking up through the parents.
 */
#include "engine/ui/canvas.h"

#include "engine/render/screen.h"
#include "engine/render/world/camera.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(Canvas);
REGISTER_COMPONENT(CanvasGroup);
REGISTER_COMPONENT(Clip);

float Canvas::ScaleFactor() {
    // Each side counts as at least one pixel, so the factor stays above zero and FitToScreen can
    // divide by it.
    const Vector2 screen = Max(ToVector2(Screen::Size()), Vector2::One);
    return std::min(screen.x / ReferenceSize.x, screen.y / ReferenceSize.y);
}

int Canvas::SortingOrder() const {
    if (_order) {
        return *_order;
    }
    const Ref<Node> parent = GetNode()->Parent();
    // Starting at the parent keeps this canvas out of its own search.
    const Ref<Canvas> outer = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
    return outer ? outer->SortingOrder() : 0;
}

Camera* Canvas::DrawingCamera() const {
    const bool hasCamera = Mode == CanvasMode::Camera && WorldCamera && WorldCamera->IsActiveAndEnabled();
    return hasCamera ? WorldCamera.Get() : nullptr;
}

Vector2 Canvas::FitToScreen() {
    const Vector2 screen = ToVector2(Screen::Size());
    const float scale = ScaleFactor();
    const Vector3 position = ToVector3(Scale(screen, GetRect()->Pivot()));
    const Ref<Node> node = GetNode();
    // Comparing x is enough for the scale, since all three axes are set alike.
    if (node->Position() != position || node->LocalScale().x != scale) {
        node->SetPosition(position);
        node->SetLocalScale(Vector3::One * scale);
    }
    return screen / scale;
}

bool CanvasGroup::AllowsInteraction(const Node& node) {
    for (const Node* above = &node; above; above = above->Parent().Get()) {
        const Ref<CanvasGroup> group = above->GetComponent<CanvasGroup>();
        // A disabled group forbids nothing.
        if (group && group->IsEnabled() && !group->Interactable) {
            return false;
        }
    }
    return true;
}

void CanvasGroup::Affect(Appearance& appearance) const {
    appearance.Tint = appearance.Tint * Tint;
    // Nested fades multiply: two groups at 0.5 leave 0.25.
    appearance.Tint.a *= Clamp01(Alpha);
    appearance.Grey = appearance.Grey || Grey;
    appearance.BlocksRaycasts = appearance.BlocksRaycasts && BlocksRaycasts;
}

} // namespace Quor
