#pragma once

#include "engine/render/world/mesh_batch.h"
#include "engine/scene/component.h"

namespace Quor {

class Camera;

/// Lights what the cameras that show its layer see. It shines along its node's z axis.
class Sun final : public Component {
public:
    /// By the newest sun that the camera shows; without one, daylight from over the camera's left shoulder.
    static Lighting LightingFor(const Camera& camera);

    Quor::Color Color = Lighting().sun;
    /// The ambient light from above, from the sides and from below.
    Quor::Color Sky = Lighting().sky;
    Quor::Color Horizon = Lighting().horizon;
    Quor::Color Ground = Lighting().ground;
    float Intensity = 1;
    FIELDS(Color, Sky, Horizon, Ground, Intensity)
};

} // namespace Quor
