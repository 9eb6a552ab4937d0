/*
 * Turns calls on a handle into changes of the `TweenState` that its copies share. Settings are
 * written straight into the state while it is active and otherwise ignored; the handle returned
 * refers to the same state, which allows chaining. `Custom` makes the state and registers it with
 * the loop, but the first step waits for the loop, so settings chained to the creating call are in
 * time.
 */
#include "engine/tween/tween.h"

#include "engine/tween/tween_state.h"

#include <algorithm>

namespace Quor {
namespace {

using Detail::TweenState;

/// A tween that hands its progress to a function.
class StepState final : public TweenState {
public:
    StepState(Owner owner, std::function<Tweens::Step(bool)> begin) : TweenState(owner), _begin(std::move(begin)) {}

private:
    // `IsRelative` is read here once, so `SetRelative` has no effect after the start. `_step` is
    // empty until then, which is why `Begin` must come before `Show`.
    void Begin() override { _step = _begin(IsRelative); }
    void Show(float progress) override { _step(progress); }

    std::function<Tweens::Step(bool)> _begin;
    Tweens::Step _step;
};

// `T` and `Value` are deduced apart so that an `Owner` can be assigned to the optional `Target`.
template <class T, class Value>
Tween Configure(const std::shared_ptr<TweenState>& state, T TweenState::* setting, Value value) {
    if (state && state->IsActive()) {
        (*state).*setting = std::move(value);
    }
    return Tween(state);
}

/// Through a copy of the pointer, since a callback may drop the handle that the call came by.
void Control(std::shared_ptr<TweenState> state, void (TweenState::*action)()) {
    if (state) {
        ((*state).*action)();
    }
}

} // namespace

Tween Tween::SetEase(Ease ease) const {
    return Configure(_state, &TweenState::Easing, ease);
}
Tween Tween::SetRelative() const {
    return Configure(_state, &TweenState::IsRelative, true);
}
Tween Tween::SetUnscaled(bool isUnscaled) const {
    return Configure(_state, &TweenState::IsUnscaled, isUnscaled);
}
Tween Tween::SetTarget(Owner target) const {
    return Configure(_state, &TweenState::Target, target);
}

// A negative count repeats without end. Zero plays once, as the total length counts at least one
// pass.
Tween Tween::SetLoops(int count, LoopType type) const {
    Configure(_state, &TweenState::Looping, type);
    return Configure(_state, &TweenState::Loops, count);
}

Tween Tween::OnUpdate(std::function<void()> action) const {
    return Configure(_state, &TweenState::OnUpdate, std::move(action));
}
Tween Tween::OnComplete(std::function<void()> action) const {
    return Configure(_state, &TweenState::OnComplete, std::move(action));
}
Tween Tween::OnKill(std::function<void()> action) const {
    return Configure(_state, &TweenState::OnKill, std::move(action));
}

bool Tween::IsActive() const {
    return _state && _state->IsActive();
}
bool Tween::IsPlaying() const {
    return IsActive() && !_state->IsPaused;
}

void Tween::Pause() const {
    Configure(_state, &TweenState::IsPaused, true);
}
void Tween::Play() const {
    Configure(_state, &TweenState::IsPaused, false);
}
void Tween::Kill() const {
    Control(_state, &TweenState::Kill);
}
void Tween::Complete() const {
    Control(_state, &TweenState::Complete);
}

Task<> Tween::Done() const {
    return _state ? _state->Done() : Task<>();
}

Tween Tweens::Custom(Owner owner, float seconds, std::function<Step(bool isRelative)> begin) {
    const auto state = std::make_shared<StepState>(owner, std::move(begin));
    // Negative seconds and NaN become 0. Such a tween shows its end on its first step, even while
    // time stands still.
    state->PassSeconds = seconds > 0 ? seconds : 0;
    Detail::RunTween(state);
    return Tween(state);
}

// The action takes the `OnComplete` slot, so setting `OnComplete` on the returned tween replaces
// it. Being a completion callback, it does not run when the tween is killed.
Tween Tweens::After(Owner owner, float seconds, std::function<void()> action) {
    return Custom(owner, seconds, [](bool) { return [](float) {}; }).OnComplete(std::move(action));
}

} // namespace Quor
