/*
 * Shows the parts of a pooled effect and finds out when it is over. Play shows the node, then
 * waits for whichever end comes first: the appear signal relayed by EffEnAppear, the timeline's
 * duration, the death of the particles, or the node being switched off. EffectParticleObject
 * reports stopped particles separately, through its own callback.
 */
#include "battle/flow/effects/effect_object.h"

#include "engine/animation/timeline_player.h"
#include "engine/render/world/particles.h"

namespace Quor {

REGISTER_COMPONENT(EffEnAppear);
REGISTER_COMPONENT(EffectObject);
REGISTER_COMPONENT(EffectParticleObject);

void EffEnAppear::OnCreate() {
    if (const auto timeline = GetComponentInChildren<TimelinePlayer>(Inactive::Include)) {
        timeline->OnSignal("Appear").Subscribe(this, [this] { SignalReceive(); });
    }
}

void EffEnAppear::SignalReceive() {
    // By a copy, since the callback may hand the effect to its next renter.
    if (const std::function<void()> callback = Callback) {
        callback();
    }
}

void EffectObject::Initialize() {
    // Show calls this each time, but the search through the children runs only once per object.
    if (std::exchange(_isInitialized, true)) {
        return;
    }
    ParticleSystem = GetComponentInChildren<Particles>(Inactive::Include);
    TimelineDirector = GetComponentInChildren<TimelinePlayer>(Inactive::Include);
    AppearReceiver = GetComponentInChildren<EffEnAppear>(Inactive::Include);
}

void EffectObject::Show(Vector3 position, Vector3 scale) {
    Initialize();
    GetNode()->SetLocalScale(scale);
    // Scale and position are set before the node becomes active, so a reused effect does not flash
    // up at its former place.
    GetNode()->SetPosition(position);
    GetNode()->SetActive(true);
}

void EffectObject::Hide() {
    GetNode()->SetActive(false);
}

Task<> EffectObject::Play(Vector3 position, Vector3 scale) {
    Show(position, scale);
    // A spawn effect starts with its marker and does not wait. Switching to the smoke is left to
    // the caller.
    if (_sponar || _smoke) {
        SmokePlay(false);
        co_return;
    }
    // Particles decide the end only without a timeline and when they do not loop, since looping
    // ones would not die out by themselves.
    const bool endsWithParticles = !TimelineDirector && ParticleSystem && !ParticleSystem->Loop;
    if (!AppearReceiver && !TimelineDirector && !endsWithParticles) {
        co_return;
    }
    // The flag may still be set from an earlier use of the same object and would end the wait at
    // once.
    _isEffEnAppearFinished = false;
    if (AppearReceiver) {
        AppearReceiver->Callback = [this] { _isEffEnAppearFinished = true; };
    }
    const double startTime = Time::Now();
    // Capturing by reference works because the locals live in the coroutine's frame, which lasts
    // as long as the wait.
    co_await WaitUntil([&] {
        const bool isTimelineOver = TimelineDirector && Time::Now() - startTime >= TimelineDirector->Duration();
        const bool areParticlesOver = endsWithParticles && !ParticleSystem->IsAlive();
        return _isEffEnAppearFinished || isTimelineOver || areParticlesOver || !GetNode()->IsActiveSelf();
    });
}

void EffectObject::SmokePlay(bool isSmoke) {
    if (_smoke) {
        _smoke->SetActive(isSmoke);
    }
    if (_sponar) {
        _sponar->SetActive(!isSmoke);
    }
}

void EffectParticleObject::Start() {
    if (const Ref<Particles> particles = GetComponent<Particles>()) {
        particles->OnStopped().Subscribe(this, [this] {
            if (OnStopped) {
                OnStopped(EffectObject);
            }
        });
    }
}

} // namespace Quor
