/*
 * Drives skeletal animations on a single track. The controller returns to its looping default when
 * a one-shot completes; the tap effect shows its node at the pointer and hides it again on
 * completion.
 */
#include "framework/components/skeletal_effects.h"

#include "base/log.h"
#include "engine/animation/skeletal_animation.h"
#include "engine/input/input.h"
#include "engine/render/world/camera.h"

namespace Quor::Kestrel {
namespace {

constexpr int BaseTrack = 0;
constexpr float TapEffectDistance = 10;

} // namespace

REGISTER_COMPONENT(SkeletalAnimationController);
REGISTER_COMPONENT_AS("Kestrel::TapEffect", TapEffect);

void SkeletalAnimationController::Start() {
    if (!_animation) {
        _animation = GetComponent<SkeletalAnimation>();
    }
    if (!_animation) {
        Log::Error(GetNode()->Path() + " has no skeletal animation");
        return;
    }
    RevertDefaultAnimation();
}

void SkeletalAnimationController::PlayOneShot(std::string_view toAnimation) {
    if (!_animation) {
        return;
    }
    // Drops the wait of an interrupted one-shot, so that two reverts are never pending.
    _revert.Dispose();
    _animation->Play(BaseTrack, toAnimation, false);
    // One completion is enough: later ones, such as the default's own, must not start the default
    // again.
    _revert = _animation->OnComplete().First().Subscribe(this, [this] { RevertDefaultAnimation(); });
}

// The callers have checked `_animation`, which is used here without a test.
void SkeletalAnimationController::RevertDefaultAnimation() {
    _animation->Play(BaseTrack, _defaultAnimationName, true);
}

void TapEffect::Start() {
    GetNode()->KeepAcrossScenes();
    const Ref<Node> effect = _tapEffectAnimation->GetNode();
    effect->SetActive(false);
    _tapEffectAnimation->OnComplete().Subscribe(this, [effect] { effect->SetActive(false); });
}

void TapEffect::Update() {
    if (!_tapEffectAnimation || !_camera || !Input::WasPressed()) {
        return;
    }
    const Ref<Node> effect = _tapEffectAnimation->GetNode();
    effect->SetActive(true);
    // A pointer position has no depth, so the fixed distance supplies it.
    effect->SetPosition(_camera->ScreenToWorld(ToVector3(Input::PointerPosition(), TapEffectDistance)));
    _tapEffectAnimation->ClearTracks();
    _tapEffectAnimation->Play(BaseTrack, _animationName, false);
}

} // namespace Quor::Kestrel
