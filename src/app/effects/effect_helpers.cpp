/*
 * Supports effects with small components that share no state: two set their values anew each
 * frame, and two subscribe once and pass events on.
 */
#include "app/effects/effect_helpers.h"

#include "engine/animation/animator.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/particles.h"

namespace Quor {

REGISTER_COMPONENT(UvScroll);
REGISTER_COMPONENT(AnimationEventListener);
REGISTER_COMPONENT(InvokeOnParticleSystemStopped);
REGISTER_COMPONENT(BackGroundLook);

void UvScroll::Update() {
    // Taken from the clock and not added up, so the speed does not depend on the frame rate. At
    // 0.5 pictures a second, the offset is -1 after two seconds.
    GetComponent<Renderer>()->TextureOffset = Vector2{_scrollSpeedU, _scrollSpeedV} * -static_cast<float>(Time::Now());
}

void AnimationEventListener::Start() {
    // Without an animator, events arrive only through direct calls of `OnEvent`.
    if (const Ref<Animator> animator = GetComponentInChildren<Animator>(Inactive::Include)) {
        animator->OnEvent().Subscribe(this, [this](const std::string& name) { OnEvent(name); });
    }
}

void AnimationEventListener::AddListener(Owner owner, const std::string& eventName,
                                         std::function<void(const std::string&)> callback) {
    // The earlier subscription is disposed first, so a name does not call two callbacks.
    RemoveListener(eventName);
    const auto isNamed = [eventName](const std::string& name) { return name == eventName; };
    _callbacks[eventName] = _events.Filter(isNamed).Subscribe(owner, std::move(callback));
}

void AnimationEventListener::RemoveListener(const std::string& eventName) {
    if (const auto entry = _callbacks.extract(eventName)) {
        entry.mapped().Dispose();
    }
}

InvokeOnParticleSystemStopped::InvokeOnParticleSystemStopped() = default;

void InvokeOnParticleSystemStopped::OnCreate() {
    _particleSystem->OnStopped().Subscribe(this, [this] {
        // Listeners hear of the end before the node is switched off.
        Event.Send();
        if (_deactivates) {
            _deactivates->SetActive(false);
        }
    });
}

BackGroundLook::BackGroundLook() = default;

void BackGroundLook::Update() {
    // The camera is looked up every frame, so a change of the main camera is followed. Without
    // one, the node keeps its last rotation.
    if (const Ref<Camera> camera = _camera ? Ref<Camera>(_camera) : Camera::Main()) {
        GetNode()->LookAt(camera->GetNode()->Position());
    }
}

} // namespace Quor
