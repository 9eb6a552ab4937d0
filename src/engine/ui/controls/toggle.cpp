/*
 * Switches between two states on a tap and keeps the toggles of an enabled group exclusive. Public
 * setters meet in Change, which stores and shows the state, switches the group's other toggles
 * off, and only then announces its own change.
 */
#include "engine/ui/controls/toggle.h"

#include "engine/ui/controls/current_value.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(Toggle);
REGISTER_COMPONENT(ToggleGroup);

Stream<bool> Toggle::Value() const {
    return WithCurrentValue(OnValueChanged(), this, &Toggle::IsOn);
}

Ref<ToggleGroup> Toggle::Group() const {
    const Ref<ToggleGroup> group = GetComponentInParent<ToggleGroup>();
    return group && group->IsEnabled() ? group : nullptr;
}

void Toggle::OnPointerClick(PointerEvent& event) {
    const Ref<ToggleGroup> group = Group();
    // In a group that forbids switching off, a tap on the toggle that is on does nothing; code can
    // still switch it off through SetOn.
    const bool mustStayOn = _on && group && !group->AllowSwitchOff;
    if (CanInteract() && !mustStayOn) {
        SetOn(!_on);
    }
}

void Toggle::Change(bool isOn, bool notifies) {
    // Returning when nothing changes spares toggles that are already off from sending anything.
    if (std::exchange(_on, isOn) == isOn) {
        return;
    }
    ShowState();
    if (const Ref<ToggleGroup> group = Group(); group && isOn) {
        for (const Ref<Toggle>& other : group->Toggles()) {
            if (other != this) {
                other->Change(false, notifies);
            }
        }
    }
    if (notifies) {
        _changed.Send(isOn);
    }
}

void Toggle::ShowState() {
    if (_whenOn) {
        _whenOn->SetActive(_on);
    }
    if (_whenOff) {
        _whenOff->SetActive(!_on);
    }
}

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
    std::vector<Ref<Toggle>> toggles = GetComponentsInChildren<Toggle>(Inactive::Include);
    // Drops toggles that answer to another group, such as a nested one. A disabled group gets an
    // empty list, since Group then never returns it.
    std::erase_if(toggles, [this](const Ref<Toggle>& toggle) { return toggle->Group() != this; });
    return toggles;
}

} // namespace Quor
