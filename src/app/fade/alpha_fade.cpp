/*
 * Fades a canvas group with tweens that belong to the component, which is how `KillTweener` finds
 * them.
 */
#include "app/fade/alpha_fade.h"

#include "engine/ui/ui_tweens.h"

namespace Quor {

REGISTER_COMPONENT(AlphaFade);

Tween AlphaFade::FadeIn(std::function<void()> endCallback, float duration) {
    _canvasGroup->BlocksRaycasts = true;
    return Tweens::Fade(this, _canvasGroup, 1, duration).OnComplete(std::move(endCallback));
}

Tween AlphaFade::FadeOut(std::function<void()> endCallback, float duration) {
    return Tweens::Fade(this, _canvasGroup, 0, duration).OnComplete([this, endCallback] {
        // Released at the end, just before the callback, so a fade-out killed midway goes on
        // blocking pointers.
        _canvasGroup->BlocksRaycasts = false;
        if (endCallback) {
            endCallback();
        }
    });
}

} // namespace Quor
