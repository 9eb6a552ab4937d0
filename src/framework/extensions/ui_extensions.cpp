/*
 * Helpers for interface nodes: they lay out a subtree at once, switch a canvas's mode and test a
 * list row against its scroll view, and they keep no state of their own.
 */
#include "framework/extensions/ui_extensions.h"

#include "engine/render/world/camera.h"
#include "engine/ui/controls/scroll_view.h"

namespace Quor {

void SceneObjectExtension::RebuildAllLayout(Ref<Node> node) {
    // Nodes without a rect are only passed through; on each branch the walk ends at the first
    // rect.
    if (RectTransform* rect = RectTransform::Of(*node)) {
        rect->RebuildLayout();
        return;
    }
    for (Node* child : node->Children()) {
        RebuildAllLayout(child);
    }
}

void CanvasExtensions::SetCanvasGroupData(Ref<CanvasGroup> group, bool isRayCast, float alpha, bool interactable) {
    group->BlocksRaycasts = isRayCast;
    group->Alpha = alpha;
    group->Interactable = interactable;
}

void Utility::ChangeCanvasRenderMode(Ref<Canvas> canvas, CanvasMode mode, Ref<Camera> camera) {
    canvas->Mode = mode;
    if (mode == CanvasMode::Camera) {
        canvas->WorldCamera = camera;
    }
}

bool Utility::CheckRowListItemVisible(Ref<ScrollView> scrollView, Ref<RectTransform> item) {
    const Rect view = scrollView->GetRect()->ScreenRect();
    const Rect row = item->ScreenRect();
    // Touching edges do not count: a row from 100 to 150 is outside a view from 0 to 100.
    return row.Min().y < view.Max().y && row.Max().y > view.Min().y;
}

} // namespace Quor
