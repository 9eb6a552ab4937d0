/*
 * Limits how quickly buttons can be clicked, using two times on the unscaled clock. One is shared
 * by all these buttons and makes AcceptsTaps refuse; the other belongs to the clicked button and
 * drives IsResting. Click sets them before it runs the base click, so handlers already find the
 * lock taken.
 */
#include "app/controls/quor_button.h"

#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "sound/selectable_click_sound.h"

namespace Quor {

REGISTER_COMPONENT(QuorButton);

namespace {

/// On the unscaled clock.
double lockedUntil = 0;

const Loop::System LockReset(Loop::Phase::Input, nullptr, [] { lockedUntil = 0; });

} // namespace

QuorButton::QuorButton() = default;

void QuorButton::SetMultiTapActive(bool isActive) {
    Input::SetMultiTouchEnabled(isActive);
}

bool QuorButton::IsClickedCurrentFrame() {
    return Time::UnscaledNow() < lockedUntil;
}

void QuorButton::ExecuteMultiTapInterval() const {
    // A running lock is not extended: with intervals of 0.3, one taken at 10.0 ends at 10.3 even
    // if another click comes at 10.2.
    if (!IsClickedCurrentFrame()) {
        lockedUntil = Time::UnscaledNow() + _tapInterval;
    }
}

bool QuorButton::IsResting() const {
    return Time::UnscaledNow() < _restsUntil;
}

bool QuorButton::AcceptsTaps() const {
    return Button::AcceptsTaps() && !IsClickedCurrentFrame();
}

// Nothing is checked here, so a direct call clicks even while the lock holds; OnPointerClick does
// the checking.
void QuorButton::Click() {
    _restsUntil = Time::UnscaledNow() + _tapInterval;
    ExecuteMultiTapInterval();
    Button::Click();
}

void QuorButton::OnPointerClick(PointerEvent& event) {
    // With multi-touch off, a click is dropped while more than one finger is down.
    const bool isCrowded = !Input::IsMultiTouchEnabled() && Input::FingerCount() > 1;
    if (AcceptsTaps() && !isCrowded) {
        Click();
    }
}

void QuorButton::OnDisable() {
    Button::OnDisable();
    SwitchClickSound();
}

void QuorButton::SwitchClickSound() const {
    if (const Ref<SelectableClickSound> sound = ClickSound()) {
        sound->SetEnabled(IsEnabled());
    }
}

Ref<Text> QuorButton::LabelText() const {
    // Inactive nodes are searched too, so a hidden label is still found.
    return _labelText ? Ref<Text>(_labelText) : GetComponentInChildren<Text>(Inactive::Include);
}

std::string QuorButton::GetText() const {
    return LabelText()->GetText();
}

void QuorButton::SetText(std::string text) {
    LabelText()->SetText(std::move(text));
}

Ref<Image> QuorButton::IconImage() const {
    // Without a node of that name the field binds to the button's own box.
    return _iconImage && _iconImage->GetNode() != GetNode() ? Ref<Image>(_iconImage) : nullptr;
}

Ref<SelectableClickSound> QuorButton::ClickSound() const {
    return GetComponent<SelectableClickSound>();
}

} // namespace Quor
