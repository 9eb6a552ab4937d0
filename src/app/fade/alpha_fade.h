#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "framework/core/component_base.h"

namespace Quor {

/// Fades a canvas group, which takes pointers from the start of a fade-in to the end of a fade-out.
class AlphaFade final : public Kestrel::ComponentBase {
public:
    /// The callback may be empty.
    Tween FadeIn(std::function<void()> endCallback, float duration);
    Tween FadeOut(std::function<void()> endCallback, float duration);
    /// Stops the fades where they are, without their callbacks.
    void KillTweener() { Tweens::KillAll(this); }

    float Alpha() const { return _canvasGroup->Alpha; }
    void SetAlpha(float alpha) { _canvasGroup->Alpha = alpha; }

private:
    Ref<CanvasGroup> _canvasGroup;
    FIELDS(_canvasGroup)
};

} // namespace Quor
