/*
 * Turns the screen by replacing the shared rotation state as a whole, after reading from it which
 * way the picture stands.
 */
#include "framework/components/set_device_rotate.h"

namespace Quor::Kestrel {

REGISTER_COMPONENT(SetDeviceRotate);

void SetDeviceRotate::ToggleRotate() {
    using enum ScreenRotation::Orientation;
    const auto current = ScreenRotation::Current.Orientation;
    // An upside-down portrait goes to landscape too, but the way back ends upright.
    const bool toLandscape = current == Portrait || current == PortraitUpsideDown;
    ScreenRotation::Current = {.Orientation = toLandscape ? LandscapeLeft : Portrait,
                               .AllowsPortrait = !toLandscape,
                               .AllowsPortraitUpsideDown = !toLandscape,
                               .AllowsLandscapeLeft = toLandscape,
                               .AllowsLandscapeRight = toLandscape};
}

} // namespace Quor::Kestrel
