#pragma once

#include "engine/engine.h"

#include <functional>

namespace Quor {

class Particles;
class TimelinePlayer;

/// Passes on the signal "Appear" of its node's timeline: the moment at which an enemy steps out of its appear effect.
class EffEnAppear final : public Component {
public:
    void SignalReceive();

    std::function<void()> Callback;

private:
    void OnCreate() override;
};

/// The root of a pooled effect.
class EffectObject final : public Component {
public:
    /// Finds the effect's parts.
    void Initialize();

    void Show(Vector3 position, Vector3 scale = Vector3::One);
    void Hide();
    /// Shows it, and finishes at its appear signal, at its end, or when it is hidden. An effect without an end
    /// finishes at once.
    Task<> Play(Vector3 position, Vector3 scale = Vector3::One);
    /// Switches a spawn effect between its marker and its smoke.
    void SmokePlay(bool isSmoke);

    /// Empty when the effect has none, and before `Initialize`.
    Ref<Particles> ParticleSystem;
    Ref<TimelinePlayer> TimelineDirector;
    Ref<EffEnAppear> AppearReceiver;

private:
    OptionalRef<Node> _sponar;
    OptionalRef<Node> _smoke;
    FIELDS(_sponar, _smoke)

    bool _isInitialized = false;
    bool _isEffEnAppearFinished = false;
};

/// Tells when the particles of its node have died out.
class EffectParticleObject final : public Component {
public:
    OptionalRef<Quor::EffectObject> EffectObject;
    std::function<void(Ref<Quor::EffectObject>)> OnStopped;

private:
    void Start() override;

    FIELDS(EffectObject)
};

} // namespace Quor
