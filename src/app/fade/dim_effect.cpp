/*
 * Fades a plate to a given opacity and carries it along in front of a camera.
 */
#include "app/fade/dim_effect.h"

#include "engine/tween/tween.h"

namespace Quor {
namespace {

constexpr float FadeSeconds = 0.2F;

} // namespace

REGISTER_COMPONENT(DimEffect);

void DimEffect::ChangeDuration(float value) {
    _duration = value;
    if (!_dimEffectRenderer) {
        return;
    }
    Tweens::KillAll(_dimEffectRenderer);
    _dimEffectRenderer->Color = _fogColor;
    _dimEffectRenderer->GetNode()->SetActive(true);
    Tweens::Member(this, _dimEffectRenderer, &Renderer::Opacity, value, FadeSeconds).OnComplete([this] {
        // Reads the field and not the argument, so the latest value asked for decides whether the
        // plate stays on.
        _dimEffectRenderer->GetNode()->SetActive(_duration > 0);
    });
}

void DimEffect::LateUpdate() {
    const bool hasGuest = _guestCamera && _guestCamera->IsActiveAndEnabled();
    const Ref<Node> camera = hasGuest ? _guestCamera->GetNode() : GetNode()->Parent();
    // `_place` is the plate's offset from its parent at creation. Put through the guest's
    // transform, it gives the same spot before that camera.
    GetNode()->SetPosition(camera->TransformPoint(_place));
    GetNode()->SetRotation(camera->Rotation());
}

} // namespace Quor
