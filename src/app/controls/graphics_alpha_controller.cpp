/*
 * Sets each listed graphic's alpha to 1 or 0, leaving its node and enabled state alone.
 */
#include "app/controls/graphics_alpha_controller.h"

namespace Quor {

REGISTER_COMPONENT(GraphicsAlphaController);

void GraphicsAlphaController::SetActiveControl(bool active) {
    for (const Ref<Graphic>& graphic : _uiList) {
        graphic->SetAlpha(active ? 1 : 0);
    }
}

} // namespace Quor
