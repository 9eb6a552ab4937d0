#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/controls/selectable.h"

namespace Quor {

class ToggleGroup;

/// On or off. It shows its node `whenOn` or its node `whenOff`, and belongs to the nearest group above it.
class Toggle : public Selectable, public IPointerClickHandler {
public:
    bool IsOn() const { return _on; }
    void SetOn(bool isOn) { Change(isOn, true); }
    void SetOnSilently(bool isOn) { Change(isOn, false); }
    /// The present value at subscription, and then every change.
    Stream<bool> Value() const;
    /// Changes only.
    Stream<bool> OnValueChanged() const { return _changed; }
    void RemoveAllListeners() { _changed.ClearSubscribers(); }
    Ref<ToggleGroup> Group() const;

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreate() override { ShowState(); }

private:
    void Change(bool isOn, bool notifies);
    void ShowState();

    bool _on = false;
    OptionalRef<Node> _whenOn;
    OptionalRef<Node> _whenOff;
    FIELDS(_on, _whenOn, _whenOff)

    Subject<bool> _changed;
};

/// Lets only one of the toggles below it be on.
class ToggleGroup final : public UiElement {
public:
    std::vector<Ref<Toggle>> Toggles() const;

    /// Whether a tap may switch off the one that is on.
    bool AllowSwitchOff = false;
    FIELDS(AllowSwitchOff)
};

} // namespace Quor
