#include "app/controls/level_up_button.h"

#include "app/dialogs/common_dialog_view.h"
#include "app/fade/fade_manager.h"
#include "engine/scene/lookup.h"

namespace Quor {

REGISTER_COMPONENT(LevelUpButton);

Stream<> LevelUpButton::OnTapAndRepeatLongTapAsObservable(int repeatStartFrame, int repeatSpanFrame) const {
    const auto isDue = [=](int frames) {
        return frames == 0 || (frames >= repeatStartFrame && (frames - repeatStartFrame) % repeatSpanFrame == 0);
    };
    return _onHeld.Filter(isDue).AsUnit();
}

void LevelUpButton::OnPointerDown(PointerEvent& event) {
    QuorButton::OnPointerDown(event);
    if (CanInteract()) {
        _heldFrames = 0;
        _onHeld.Send(0);
    }
}

void LevelUpButton::OnPointerUp(PointerEvent& event) {
    QuorButton::OnPointerUp(event);
    CancelPointerDown();
}

void LevelUpButton::Update() {
    // Or else each repeat would be refused with an error dialog of its own.
    if (_heldFrames && FindComponent<CommonDialogView>()) {
        CancelPointerDown();
    }
    if (!_heldFrames) {
        return;
    }
    // The first update is that of the press's own frame.
    const int frames = (*_heldFrames)++;
    if (frames > 0 && CanInteract() && !FadeManager::Instance()->IsConnecting()) {
        _onHeld.Send(frames);
    }
}

void LevelUpButton::OnDisable() {
    QuorButton::OnDisable();
    CancelPointerDown();
}

} // namespace Quor
