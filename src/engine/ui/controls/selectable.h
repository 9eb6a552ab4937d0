#pragma once

#include "engine/ui/pointer.h"
#include "engine/ui/ui_element.h"

namespace Quor {

/// A control that dips while it is pressed and turns grey while it is not interactable.
///
/// It has three switches. Disabled, it leaves pointers to the nodes above. Not interactable, it swallows them. With
/// its graphic's `RaycastTarget` off, they pass through to what is behind.
class Selectable : public UiElement, public IPointerDownHandler, public IPointerUpHandler, public IPointerExitHandler {
public:
    /// `Interactable`, not resting, and no canvas group above forbids it.
    bool CanInteract() const;
    /// Whether a tap would be taken right now. The driver waits for it.
    virtual bool AcceptsTaps() const { return CanInteract(); }

    void Affect(Appearance& appearance) const override;
    float DrawnScale() const override;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

    bool Interactable = true;
    /// Greys it though it still takes taps.
    bool LooksDisabled = false;
    bool GreysWhenDisabled = true;
    float PressScale = DefaultPressScale;

protected:
    /// Not interactable for a moment, with its switch left alone.
    virtual bool IsResting() const { return false; }
    void OnDisable() override;

private:
    static constexpr float DefaultPressScale = 0.95F;

    /// From 0 at rest to 1 when fully pressed.
    float Depth() const;
    void SetPressed(bool isPressed);

    FIELDS(Interactable, LooksDisabled, GreysWhenDisabled, PressScale)

    bool _isPressed = false;
    std::optional<double> _pressChangedAt;
};

} // namespace Quor
