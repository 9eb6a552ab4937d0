#pragma once

#include "engine/ui/controls/button.h"

#include <string>

namespace Quor {

class Image;
class SelectableClickSound;
class Text;

/// The game's button. After a click, all of them ignore taps for a moment, and the clicked one looks disabled.
class QuorButton : public Button {
public:
    QuorButton();

    static void SetMultiTapActive(bool isActive);
    /// The lock that all buttons share.
    static bool IsClickedCurrentFrame();
    /// Takes that lock for this button's interval, unless it is taken.
    void ExecuteMultiTapInterval() const;
    void SetInterval(float interval) { _tapInterval = interval; }

    /// The first text below it; empty without one.
    Ref<Text> LabelText() const;
    std::string GetText() const;
    void SetText(std::string text);
    Ref<Image> IconImage() const;
    Ref<SelectableClickSound> ClickSound() const;

    bool AcceptsTaps() const override;
    void Click() override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    bool IsResting() const override;
    void OnCreate() override { SwitchClickSound(); }
    void OnEnable() override { SwitchClickSound(); }
    void OnDisable() override;

private:
    /// A sound that stayed enabled would keep a disabled button's taps from the nodes above.
    void SwitchClickSound() const;

    static constexpr float DefaultTapInterval = 0.3F;

    float _tapInterval = DefaultTapInterval;
    OptionalRef<Text> _labelText;
    OptionalRef<Image> _iconImage;
    FIELDS(_tapInterval, _labelText, _iconImage)

    /// On the unscaled clock.
    double _restsUntil = 0;
};

/// A button without the lock.
using CommonButton = Button;

} // namespace Quor
