/*
 * Plays the states of a controller. Each step first takes at most one due transition, then moves
 * the playhead and sends what it passed; posing later samples the current clip and commits it,
 * weighted by how far the fade has run. States begin through `Enter`, which sets the state, clip,
 * playhead and fade together. `_state` points into the controller's own list, so it must be reset
 * whenever the controller changes.
 */
#include "engine/animation/animator.h"

#include "base/log.h"
#include "engine/animation/poser.h"

#include <fmt/format.h>

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(Animator);

void Animator::SetController(Shared<AnimatorController> controller) {
    _controller = std::move(controller);
    GetPoser().ForgetBindings();
    Restart();
}

void Animator::Play(std::string_view state) {
    if (!IsInState(state)) {
        Play(state, 0);
    }
}

void Animator::Play(std::string_view state, float normalizedTime) {
    if (HasState(state)) {
        Enter(*_controller->FindState(state), normalizedTime, _controller->Fade);
    } else {
        Log::Warning(fmt::format("The animator of {} has no state \"{}\"", GetNode()->Path(), state));
    }
}

void Animator::SetFloat(std::string_view name, float value) {
    if (const auto found = std::ranges::find(_parameters, name, &AnimatorFloat::Name); found != _parameters.end()) {
        found->Value = value;
    }
}

float Animator::GetFloat(std::string_view name) const {
    const auto found = std::ranges::find(_parameters, name, &AnimatorFloat::Name);
    return found == _parameters.end() ? 0 : found->Value;
}

void Animator::OnDisable() {
    // If the component is still enabled here, its node was switched off instead.
    const bool isDeactivated = IsEnabled();
    if (isDeactivated && !KeepsStateWhenInactive) {
        Restart();
    }
}

void Animator::Restart() {
    _parameters.clear();
    _state = nullptr;
    _clip = nullptr;
    // Cleared before `Enter`, so the first state shows at once without a fade.
    _isPosed = false;
    if (!_controller) {
        return;
    }
    // A copy, since the controller is shared and each animator sets its own values. Flags join the
    // floats as 0 or 1.
    _parameters = _controller->Floats;
    for (const auto* flags : {&_controller->Bools, &_controller->Triggers}) {
        for (const std::string& name : *flags) {
            _parameters.push_back({name, 0});
        }
    }
    if (!_controller->States.empty()) {
        Enter(_controller->States.front(), 0, std::nullopt);
    }
}

void Animator::Enter(const AnimatorState& state, float normalizedTime, std::optional<float> fade) {
    _state = &state;
    _clip = _controller->FindClip(state.Clip);
    _playhead.Passes = std::max(normalizedTime, 0.0F);
    _secondsInState = 0;
    // Without an earlier pose there is nothing to fade from.
    _fadeSeconds = _isPosed ? fade.value_or(0) : 0;
    if (_fadeSeconds > 0) {
        GetPoser().BeginBlend();
    }
}

void Animator::Advance(float seconds) {
    if (!_state) {
        return;
    }
    // Leaving before moving on lets the game see a state's time reach 1 for a frame.
    if (!TryTransitions(_controller->Transitions, false)) {
        TryTransitions(_state->Transitions, true);
    }
    _secondsInState += seconds;
    // Held here because a listener may change the state or controller and so replace `_clip`.
    const Shared<AnimationClip> clip = _clip;
    const bool wasOver = _playhead.Passes >= 1;
    const auto events = _playhead.Advance(*clip, seconds * CurrentSpeed());
    // Settled before the events go out, as a listener may reset the playhead.
    const bool ends = !clip->Loop && !wasOver && _playhead.Passes >= 1;
    for (const std::string& event : events) {
        _onEvent.Send(event);
    }
    if (ends) {
        _onClipEnd.Send(clip->Name);
    }
}

void Animator::Pose() {
    if (_state) {
        GetPoser().Sample(*GetNode(), _clip, _clip->TimeAfter(_playhead.Passes));
    }
    _isPosed = true;
    // A fade of 0.2 seconds has weight 0.25 after 0.05 seconds. It ignores `Speed`.
    GetPoser().Commit(_fadeSeconds > 0 ? _secondsInState / _fadeSeconds : 1);
}

bool Animator::TryTransitions(const std::vector<AnimatorTransition>& transitions, bool mayReenter) {
    const auto transition = std::ranges::find_if(transitions, [&](const AnimatorTransition& candidate) {
        return (mayReenter || !IsInState(candidate.To)) && IsDue(candidate);
    });
    if (transition == transitions.end()) {
        return false;
    }
    for (const std::string& condition : transition->When) {
        // "!jump" is no trigger's name here, so a negated condition resets nothing.
        if (_controller->IsTrigger(condition)) {
            ResetTrigger(condition);
        }
    }
    Enter(*_controller->FindState(transition->To), 0, transition->Fade ? transition->Fade : _controller->Fade);
    return true;
}

bool Animator::IsDue(const AnimatorTransition& transition) const {
    const auto holds = [this](const std::string& text) {
        const AnimatorCondition condition(text);
        return GetBool(condition.Parameter) == condition.Expected;
    };
    // With neither `At` nor conditions it waits for one full pass; with conditions alone it may go
    // at once.
    return _playhead.Passes >= transition.At.value_or(transition.When.empty() ? 1 : 0) &&
           std::ranges::all_of(transition.When, holds);
}

float Animator::CurrentSpeed() const {
    // Speeds of 2 and 0.5 with a parameter of 3 give 3. A negative product holds the playhead
    // still.
    return Speed * _state->Speed * (_state->SpeedParameter.empty() ? 1 : GetFloat(_state->SpeedParameter));
}

} // namespace Quor
