#pragma once

#include "engine/ui/canvas.h"

namespace Quor {

class ScrollView;

namespace SceneObjectExtension {

/// Lays the subtree out now. Seldom needed: layout follows changes by itself, and asking for a size brings it up to
/// date.
void RebuildAllLayout(Ref<Node> node);

} // namespace SceneObjectExtension

namespace SceneObjectExtensions {

template <class T>
std::vector<Ref<T>> GetComponentsInChildrenWithoutSelf(Ref<Node> node) {
    std::vector<Ref<T>> found = node->GetComponentsInChildren<T>();
    std::erase_if(found, [&](const Ref<T>& component) { return component->GetNode() == node; });
    return found;
}

/// Darkens the subtree, with whatever is added to it later, and restores it.
void GrayoutWithChildren(Ref<Node> target);
void DefaultWithChildren(Ref<Node> target);

} // namespace SceneObjectExtensions

namespace CanvasExtensions {

void SetCanvasGroupData(Ref<CanvasGroup> group, bool isRayCast, float alpha, bool interactable);

} // namespace CanvasExtensions

namespace Utility {

/// The camera is taken only by the mode that needs one.
void ChangeCanvasRenderMode(Ref<Canvas> canvas, CanvasMode mode, Ref<Camera> camera);

/// Whether any part of a row of a vertical list is within the view's height.
bool CheckRowListItemVisible(Ref<ScrollView> scrollView, Ref<RectTransform> item);

} // namespace Utility
} // namespace Quor
