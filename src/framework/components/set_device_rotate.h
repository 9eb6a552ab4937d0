#pragma once

#include "engine/scene/component.h"
#include "platform/services/screen_rotation.h"

#include <optional>

namespace Quor::Kestrel {

/// Lets a screen turn the device's picture, and puts it back as it was when that screen goes.
class SetDeviceRotate final : public Component {
public:
    /// From portrait to landscape, or back.
    void ToggleRotate();

private:
    void Start() override { _default = ScreenRotation::Current; }
    void OnDestroy() override { ScreenRotation::Current = _default.value_or(ScreenRotation::Current); }

    std::optional<ScreenRotation::State> _default;
};

} // namespace Quor::Kestrel
