/*
 * Keeps the running tweens and carries them from start to end. Once a frame the loop has `Advance`
 * add the time passed; `RunTo` then seeks to the new moment, and `Seek` begins the tween if
 * needed, shows the moment and tells whether it was the last. `End` closes the tween once, with
 * its callbacks and its promise. A tween taken into a sequence leaves the list here and is sought
 * by the sequence instead.
 */
#include "engine/tween/tween_state.h"

#include "base/log.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"

#include <algorithm>
#include <utility>

namespace Quor::Detail {
namespace {

/// Sixty frames of a sixtieth must add up to a second.
constexpr double Rounding = 1e-5;

// Shares ownership, so a tween lives on after its handles are dropped.
std::vector<std::shared_ptr<TweenState>> running;

/// Those that `visit` itself starts are left out.
template <class Visit>
void ForEachRunning(Visit visit) {
    const std::size_t count = running.size();
    // By index, and with a reference to the tween rather than its slot, as `visit` may start a
    // tween and so move the list.
    for (std::size_t i = 0; i < count; ++i) {
        if (TweenState& tween = *running[i]; !tween.IsInSequence) {
            visit(tween);
        }
    }
}

void AdvanceAll() {
    ForEachRunning([](TweenState& tween) { tween.Advance(); });
    // Ended tweens are merely flagged during the visit and removed here, so the indices above stay
    // valid.
    std::erase_if(running, [](const auto& tween) { return tween->IsInSequence || !tween->IsActive(); });
}

void ForEachOf(Owner object, void (TweenState::*action)()) {
    ForEachRunning([&](TweenState& tween) {
        if (tween.OwnedBy.Handle() == object.Handle() || (tween.Target && tween.Target->Handle() == object.Handle())) {
            (tween.*action)();
        }
    });
}

// Cancellation fails quietly, other exceptions are logged. A failed step kills its tween, while a
// failed callback does not.
template <class Action>
bool Succeeds(Action action) {
    try {
        action();
        return true;
    } catch (const Cancelled&) {
        return false;
    } catch (...) {
        Log::CurrentException("a tween");
        return false;
    }
}

const Loop::System System(Loop::Phase::Tweens, AdvanceAll, [] { running.clear(); });

} // namespace

void RunTween(std::shared_ptr<TweenState> state) {
    running.push_back(std::move(state));
}

double TweenState::TotalSeconds() const {
    return PassSeconds * std::max(Loops, 1);
}

void TweenState::Advance() {
    // With the owner gone `Kill` calls nothing back. With just the target gone, `OnKill` still
    // runs.
    if (!OwnedBy || HasLostTarget()) {
        Kill();
        return;
    }
    const float delta = IsUnscaled ? Time::UnscaledDelta() : Time::Delta();
    // A frame without time is skipped, but a tween without length has no time to wait for.
    if (IsActive() && !IsPaused && (delta > 0 || TotalSeconds() == 0)) {
        RunTo(_elapsed + delta);
    }
}

void TweenState::Complete() {
    if (!IsActive() || HasLostTarget()) {
        Kill();
        return;
    }
    IsPaused = false;
    // An endless tween ends with the pass it is in: during the third, `_pass` is 2 and `Loops`
    // becomes 3.
    if (Loops < 0) {
        Loops = _pass + 1;
    }
    _elapsed = TotalSeconds();
    // From inside one of its own steps, the step under way sees the new time and finishes the job.
    if (!_isStepping) {
        RunTo(_elapsed);
    }
}

void TweenState::Kill() {
    End(false);
}

Task<> TweenState::Done() {
    // Made on the first request. `End` calls this again to settle the promise.
    if (!_done) {
        _done.emplace();
    }
    if (!OwnedBy) {
        _done->Cancel();
    } else if (_isOver) {
        _done->SetResult();
    }
    return _done->GetTask();
}

void TweenState::RunTo(double seconds) {
    _elapsed = seconds;
    bool isAtEnd = false;
    _isStepping = true;
    const bool isSound = Succeeds([&] { isAtEnd = Seek(seconds); });
    _isStepping = false;
    if (!isSound) {
        Kill();
    } else if (!IsPaused && isAtEnd) {
        End(true);
    } else if (IsActive() && _elapsed > seconds) {
        RunTo(_elapsed);
    }
}

bool TweenState::Seek(double seconds) {
    if (seconds + Rounding < 0) { // A sequence has not come to it yet.
        return false;
    }
    // Starting this late lets a tween in a sequence read the values that earlier ones have left.
    if (!std::exchange(_isStarted, true)) {
        Begin();
    }
    if (IsActive()) {
        ShowMoment(seconds);
    }
    if (IsActive()) {
        Call(OnUpdate);
    }
    return Loops >= 0 && seconds + Rounding >= TotalSeconds();
}

void TweenState::Rewind(double seconds) {
    if (_isStarted) {
        ShowMoment(seconds);
    }
}

void TweenState::ShowMoment(double seconds) {
    // The end belongs to the last pass. With 3 passes of 2 s, 5 s is pass 2 at share 0.5, and 6 s
    // is pass 2 at share 1 rather than pass 3 at 0. A length of 0 counts as the end, which avoids
    // dividing by it.
    const bool isAtEnd = PassSeconds <= 0 || (Loops >= 0 && seconds + Rounding >= TotalSeconds());
    const double passes = isAtEnd ? 0 : std::max(seconds, 0.0) / PassSeconds;
    const int pass = isAtEnd ? std::max(Loops, 1) - 1 : static_cast<int>(passes);
    // A long frame may cross several passes: from 1 s to 5 s `Turn` is called twice, so none is
    // left out.
    for (; _pass < pass; ++_pass) {
        Turn(ProgressOf(_pass, 1), ProgressOf(_pass + 1, 0));
    }
    _pass = pass;
    Show(ProgressOf(pass, isAtEnd ? 1 : passes - pass));
}

float TweenState::ProgressOf(int pass, double share) const {
    // Mirrors the time before easing, so the way back retraces the same curve: share 0.25 shows
    // what 0.75 showed going out.
    const bool isReturning = Looping == LoopType::Yoyo && pass % 2 == 1;
    return Eased(Easing, static_cast<float>(isReturning ? 1 - share : share));
}

void TweenState::Call(const std::function<void()>& action) const {
    if (action && OwnedBy) {
        // A copy, since the action may replace itself.
        Succeeds(std::function(action));
    }
}

void TweenState::End(bool isComplete) {
    // Set before anything is called, so a `Kill` from one of the callbacks below returns here.
    if (std::exchange(_isOver, true)) {
        return;
    }
    OnEnded();
    // The callbacks are let go, as they may hold a handle to this very tween.
    const auto onComplete = std::exchange(OnComplete, {});
    const auto onKill = std::exchange(OnKill, {});
    OnUpdate = nullptr;
    if (isComplete) {
        Call(onComplete);
    }
    Call(onKill);
    // Settled last, after the callbacks have run.
    if (_done) {
        Done();
    }
}

} // namespace Quor::Detail

namespace Quor::Tweens {

void KillAll(Owner object) {
    Detail::ForEachOf(object, &Detail::TweenState::Kill);
}

} // namespace Quor::Tweens
