#pragma once

#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"

/// One of a group of toggles from which the player picks.
namespace Quor::ChoiceButton {

/// It has one label for each of its two states.
inline void SetButtonText(const Ref<Toggle>& button, const std::string& text) {
    for (const Ref<Text>& label : button->GetComponentsInChildren<Text>(Inactive::Include)) {
        label->SetText(text);
    }
}

inline Stream<> OnChosen(const Ref<Toggle>& button) {
    return button->OnValueChanged().Filter([](bool isOn) { return isOn; }).AsUnit();
}

} // namespace Quor::ChoiceButton
