/*
 * Passes a pointer's click on to Click while the button can interact.
 */
#include "engine/ui/controls/button.h"

namespace Quor {

REGISTER_COMPONENT(Button);

void Button::OnPointerClick(PointerEvent& event) {
    if (CanInteract()) {
        Click();
    }
}

} // namespace Quor
