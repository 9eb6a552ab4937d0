/*
 * Picks the one set of light values that a camera draws with.
 */
#include "engine/render/world/sun.h"

#include "engine/render/world/camera.h"
#include "engine/scene/lookup.h"

namespace Quor {

REGISTER_COMPONENT(Sun);

Lighting Sun::LightingFor(const Camera& camera) {
    Lighting lighting;
    const Vector3 right = camera.GetNode()->Right().WithY(0).Normalized();
    // Turns the default direction about the vertical axis only, so that tilting the camera does
    // not raise or lower the daylight.
    lighting.towardsSun = Basis{right, Vector3::Up, Cross(right, Vector3::Up)}.Direction(lighting.towardsSun);
    for (const Ref<Sun>& sun : FindComponents<Sun>()) {
        if (sun->IsActiveAndEnabled() && camera.Shows(sun->GetNode()->Layer())) {
            // Replaces what an earlier match set; lights are not added up.
            lighting = {-sun->GetNode()->Forward(), sun->Color * sun->Intensity, sun->Sky, sun->Horizon, sun->Ground};
        }
    }
    return lighting;
}

} // namespace Quor
