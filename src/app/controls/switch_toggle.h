#pragma once

#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/image.h"

namespace Quor {

/// A toggle that swaps a picture and two groups of nodes when its value changes.
class SwitchToggle final : public Toggle {
private:
    void OnCreate() override;
    void Show(bool isOn);

    OptionalRef<Image> _targetImage;
    Shared<Sprite> _toggleOnSprite;
    Shared<Sprite> _toggleOffSprite;
    std::vector<Ref<Node>> _toggleOnObjects;
    std::vector<Ref<Node>> _toggleOffObjects;
    FIELDS(_targetImage, _toggleOnSprite, _toggleOffSprite, _toggleOnObjects, _toggleOffObjects)
};

} // namespace Quor
