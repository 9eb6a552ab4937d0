/*
 * Subscribes to the toggle's value on creation and shows each change as a sprite and two opposite
 * groups of nodes.
 */
#include "app/controls/switch_toggle.h"

namespace Quor {

REGISTER_COMPONENT(SwitchToggle);

void SwitchToggle::OnCreate() {
    Toggle::OnCreate();
    OnValueChanged().Subscribe(this, [this](bool isOn) { Show(isOn); });
}

void SwitchToggle::Show(bool isOn) {
    const Shared<Sprite>& sprite = isOn ? _toggleOnSprite : _toggleOffSprite;
    // Without an image or a sprite for this state the picture stays; the nodes still switch.
    if (_targetImage && sprite) {
        _targetImage->SetSprite(sprite);
    }
    for (const Ref<Node>& node : _toggleOnObjects) {
        node->SetActive(isOn);
    }
    for (const Ref<Node>& node : _toggleOffObjects) {
        node->SetActive(!isOn);
    }
}

} // namespace Quor
