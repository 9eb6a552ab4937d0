/*
 * Turns a click into an effect or music cue, judging the control by its state at release.
 */
#include "sound/selectable_click_sound.h"

#include "engine/ui/controls/selectable.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(SelectableClickSound);

void SelectableClickSound::OnPointerUp(PointerEvent&) {
    // The control hears of the click first, and often locks itself in answer.
    _wasUsableAtRelease = IsControlUsable();
}

// The exchange empties the stored reading, so it serves one click only. A click with no reading
// uses the control's present state.
void SelectableClickSound::OnPointerClick(PointerEvent&) {
    if (!std::exchange(_wasUsableAtRelease, std::nullopt).value_or(IsControlUsable())) {
        return;
    }
    if (_seType != SoundDefine::SEType::None) {
        SoundManager::Instance()->SE()->Play(_seType);
    } else {
        SoundManager::Instance()->BGM()->Play(_bgmType);
    }
}

bool SelectableClickSound::IsControlUsable() const {
    const Ref<Selectable> control = GetComponent<Selectable>();
    return !control || (control->IsEnabled() && control->CanInteract());
}

} // namespace Quor
