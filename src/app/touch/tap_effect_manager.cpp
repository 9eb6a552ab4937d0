/*
 * Watches for presses in every frame and shows one shared effect node at the pointer, then hides
 * it after a delay. Both timings use unscaled time, so they do not follow the game's time scale.
 */
#include "app/touch/tap_effect_manager.h"

#include "engine/input/input.h"
#include "engine/reactive/streams.h"
#include "engine/ui/layout/rect_transform.h"

namespace Quor {

REGISTER_COMPONENT(TapEffectManager);

void TapEffectManager::Initialize() {
    // Keeps a second call from leaving two subscriptions.
    _presses.Dispose();
    _presses = Streams::EveryFrame()
                   .Filter(Input::WasPressed)
                   .ThrottleFirstUnscaled(_tapEffectCooltime)
                   .Subscribe(this, [this] { OnBeginPress(); });
}

void TapEffectManager::EndEvent() {
    _presses.Dispose();
    _tapEffect->SetActive(false);
}

void TapEffectManager::OnBeginPress() {
    _tapEffect->SetActive(false); // Starts its animation afresh.
    _tapEffect->SetActive(true);
    _tapEffect->GetComponent<RectTransform>()->SetScreenPosition(Input::PointerPosition());

    // Without this, the timer of an earlier press could hide the effect too soon. The default wait
    // of 300 becomes 0.3 seconds.
    _hiding.Dispose();
    _hiding = Streams::TimerUnscaled(_tapEffectWaitEndtime / 1000.0).Subscribe(this, [this] {
        _tapEffect->SetActive(false);
    });
}

} // namespace Quor
