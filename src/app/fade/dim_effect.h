#pragma once

#include "engine/render/world/renderer.h"

namespace Quor {

/// Dims the battlefield, with a plate before the camera, while a special move plays.
class DimEffect final : public Component {
public:
    /// How strongly the plate covers, from 0, which hides it, to 1.
    void ChangeDuration(float value);
    float GetDuration() const { return _duration; }

private:
    Color _fogColor = Color::Black;
    float _duration = 0;
    OptionalRef<Renderer> _dimEffectRenderer;
    FIELDS(_fogColor, _duration, _dimEffectRenderer)
};

} // namespace Quor
