/*
 * Graying out adds the color component when the target has none, while restoring only looks for
 * one, so it does nothing on a node that was never grayed.
 */
#include "framework/components/change_color_data.h"
#include "framework/extensions/ui_extensions.h"

namespace Quor {

void SceneObjectExtensions::GrayoutWithChildren(Ref<Node> target) {
    target->GetOrAddComponent<ChangeColorData>()->Grayout();
}

void SceneObjectExtensions::DefaultWithChildren(Ref<Node> target) {
    if (const Ref<ChangeColorData> colors = target->GetComponent<ChangeColorData>()) {
        colors->Default();
    }
}

} // namespace Quor
