/*
 * Collects the material switchers below a node, inactive ones included, and passes alpha values on
 * to them. SetAlpha reaches nothing before Initialize has run, and misses switchers added after
 * it.
 */
#include "widgets/characters/character_material_controller.h"

#include "app/effects/material_switcher.h"

namespace Quor {

REGISTER_COMPONENT(CharacterMaterialController);

void CharacterMaterialController::Initialize() {
    _characterMaterialSwitcher = GetComponentsInChildren<MaterialSwitcher>(Inactive::Include);
    for (const Ref<MaterialSwitcher>& switcher : _characterMaterialSwitcher) {
        switcher->Initialize();
    }
}

void CharacterMaterialController::SetAlpha(float alpha) {
    for (const Ref<MaterialSwitcher>& switcher : _characterMaterialSwitcher) {
        switcher->SetAlpha(alpha);
    }
}

} // namespace Quor
