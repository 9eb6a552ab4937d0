#pragma once

#include "engine/scene/component.h"

namespace Quor {

class SpriteRenderer;

/// The shadow that a bullet casts on the floor.
class DropShadow final : public Component {
public:
    void Fadeout();
    void Fadein();
    /// Keeps it out of the layer that its bullet is put on.
    void SetFixedLayerToDefaultFlag(bool isActive) { _isFixedLayerToDefault = isActive; }

private:
    void OnCreate() override;
    void OnDisable() override;
    void LateUpdate() override;
    void Fade(float fromAlpha, float toAlpha);

    Ref<SpriteRenderer> _shadowRenderer;
    bool _isFixedLayerToDefault = true;
    FIELDS(_shadowRenderer, _isFixedLayerToDefault)
};

} // namespace Quor
