#pragma once

#include "engine/async/promise.h"
#include "engine/tween/tween.h"

#include <optional>
#include <vector>

namespace Quor::Detail {

/// What the handles of one tween share: its clock, loops and callbacks. A subclass says what one pass looks like.
class TweenState {
public:
    explicit TweenState(Owner owner) : OwnedBy(owner) {}
    virtual ~TweenState() = default;

    bool IsActive() const { return !_isOver && OwnedBy; }
    bool HasLostTarget() const { return Target && !*Target; }
    /// With its delay and loops. An endless one counts as one pass.
    double TotalSeconds() const;

    /// One frame of a tween that is in no sequence.
    void Advance();
    void Complete();
    void Kill();
    Task<> Done();

    /// Shows the moment `seconds` after the start. True when that is the end.
    bool Seek(double seconds);
    /// Like `Seek`, for a sequence that runs backwards: nothing starts, and nothing is called back.
    void Rewind(double seconds);
    void Call(const std::function<void()>& action) const;

    Owner OwnedBy;
    std::optional<Owner> Target;
    double PassSeconds = 0;
    int Loops = 1;
    LoopType Looping = LoopType::Restart;
    Ease Easing = DefaultEase;
    bool IsRelative = false;
    bool IsUnscaled = false;
    bool IsPaused = false;
    bool IsInSequence = false;
    std::function<void()> OnUpdate;
    std::function<void()> OnComplete;
    std::function<void()> OnKill;

protected:
    virtual void Begin() {}
    virtual void Show(float progress) = 0;
    /// Between two passes: `from` ended the last one and `to` starts the next.
    virtual void Turn(float from, float to) {}
    virtual void OnEnded() {}

private:
    void ShowMoment(double seconds);
    void RunTo(double seconds);
    float ProgressOf(int pass, double share) const;
    void End(bool isComplete);

    double _elapsed = 0;
    int _pass = 0;
    bool _isStarted = false;
    bool _isStepping = false;
    bool _isOver = false;
    std::optional<Promise<>> _done;
};

/// Has the loop advance it from now on.
void RunTween(std::shared_ptr<TweenState> state);

} // namespace Quor::Detail
