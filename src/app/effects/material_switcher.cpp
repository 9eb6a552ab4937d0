/*
 * Fades through a tint of its own, added once however often it is initialized, with the opacity
 * held between 0 and 1.
 */
#include "app/effects/material_switcher.h"

namespace Quor {

REGISTER_COMPONENT(MaterialSwitcher);

void MaterialSwitcher::Initialize() {
    if (!_fadeTint) {
        _fadeTint = GetNode()->AddComponent<Tint>();
    }
}

void MaterialSwitcher::SetAlpha(float alpha) {
    if (_fadeTint) {
        _fadeTint->Opacity = Clamp01(alpha);
    }
}

} // namespace Quor
