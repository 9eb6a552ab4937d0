#pragma once

#include "engine/scene/component.h"

namespace Quor {

class MaterialSwitcher;

/// Fades a character's model, through every `MaterialSwitcher` at and below its node.
class CharacterMaterialController final : public Component {
public:
    void Initialize();
    void SetAlpha(float alpha);

private:
    std::vector<Ref<MaterialSwitcher>> _characterMaterialSwitcher;
};

} // namespace Quor
