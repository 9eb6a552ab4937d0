#pragma once

#include "engine/render/world/renderer.h"

namespace Quor {

/// Fades everything drawn at and below its node, whatever else tints it.
class MaterialSwitcher final : public Component {
public:
    void Initialize();
    /// Does nothing before `Initialize`.
    void SetAlpha(float alpha);

private:
    Ref<Tint> _fadeTint;
};

} // namespace Quor
