#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/animation/playback.h"

namespace Quor {

/// Runs a controller's state machine on the nodes below it. Disabling it freezes it; deactivating its node sends it
/// back to the first state, with fresh parameters.
class Animator final : public Playback {
public:
    const Shared<AnimatorController>& Controller() const { return _controller; }
    /// Starts afresh with it, and looks for its nodes again.
    void SetController(Shared<AnimatorController> controller);

    /// Takes effect at once. A state that is playing already plays on.
    void Play(std::string_view state);
    void Play(std::string_view state, float normalizedTime);

    bool HasState(std::string_view state) const { return _controller && _controller->FindState(state); }
    bool IsInState(std::string_view state) const { return _state && _state->Name == state; }
    bool IsInStateTagged(std::string_view tag) const { return _state && _state->Tag == tag; }
    /// Empty without a controller.
    const Shared<AnimationClip>& CurrentClip() const { return _clip; }
    /// Clip lengths played in this state. It goes on past 1, looping or not.
    float NormalizedTime() const { return static_cast<float>(_playhead.Passes); }

    /// Setting a parameter that the controller lacks does nothing, and reading one gives 0.
    bool HasParameter(std::string_view name) const { return _controller && _controller->HasParameter(name); }
    void SetFloat(std::string_view name, float value);
    float GetFloat(std::string_view name) const;
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    /// It stays set until a transition uses it.
    void SetTrigger(std::string_view name) { SetBool(name, true); }
    void ResetTrigger(std::string_view name) { SetBool(name, false); }

    /// The names of the clips' events as they pass.
    Stream<std::string> OnEvent() const { return _onEvent; }
    /// The name of a clip that does not loop, when it reaches its end.
    Stream<std::string> OnClipEnd() const { return _onClipEnd; }

    float Speed = 1;
    bool KeepsStateWhenInactive = false;

private:
    void OnCreate() override { Restart(); }
    void OnDisable() override;
    void Advance(float seconds) override;
    void Pose() override;

    void Restart();
    void Enter(const AnimatorState& state, float normalizedTime, std::optional<float> fade);
    bool TryTransitions(const std::vector<AnimatorTransition>& transitions, bool mayReenter);
    bool IsDue(const AnimatorTransition& transition) const;
    float CurrentSpeed() const;

    Shared<AnimatorController> _controller;
    FIELDS(_controller, Speed, KeepsStateWhenInactive)

    std::vector<AnimatorFloat> _parameters;
    const AnimatorState* _state = nullptr;
    Shared<AnimationClip> _clip;
    Playhead _playhead;
    float _fadeSeconds = 0;
    float _secondsInState = 0;
    /// There is a pose to blend from.
    bool _isPosed = false;
    Subject<std::string> _onEvent;
    Subject<std::string> _onClipEnd;
};

} // namespace Quor
