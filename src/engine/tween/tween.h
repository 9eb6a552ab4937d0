#pragma once

#include "engine/async/task.h"
#include "engine/scene/object.h"
#include "engine/tween/ease.h"

#include <functional>
#include <memory>

namespace Quor {

namespace Detail {
class TweenState;
}

enum class LoopType { Restart, Yoyo };

/// A handle to a change over time. Dropping it does not stop the change, and every call on an empty or finished one is
/// harmless. The tween ends, without any callback, when its owner is destroyed.
class Tween {
public:
    static constexpr int Endless = -1;

    Tween() = default;
    explicit Tween(std::shared_ptr<Detail::TweenState> state) : _state(std::move(state)) {}

    Tween SetEase(Ease ease) const;
    /// How often it plays in all.
    Tween SetLoops(int count, LoopType type = LoopType::Restart) const;
    /// The end value is added to the start value.
    Tween SetRelative() const;
    /// Runs on at time scale 0.
    Tween SetUnscaled(bool isUnscaled = true) const;
    /// What it changes: it is killed when that is destroyed, and `Tweens::KillAll` finds it by that.
    Tween SetTarget(Owner target) const;

    Tween OnUpdate(std::function<void()> action) const;
    Tween OnComplete(std::function<void()> action) const;
    /// After completing too.
    Tween OnKill(std::function<void()> action) const;

    /// Neither completed nor killed.
    bool IsActive() const;
    /// Active and not paused.
    bool IsPlaying() const;
    explicit operator bool() const { return IsActive(); }

    /// From inside the last step, this puts off completion: the step is taken again after `Play`.
    void Pause() const;
    void Play() const;
    /// Stops where it is.
    void Kill() const;
    /// Jumps to the end and runs the completion callback.
    void Complete() const;

    /// Finishes when the tween completes or is killed; is cancelled when its owner goes.
    Task<> Done() const;
    operator Task<>() const { return Done(); }
    auto operator co_await() const { return Done().operator co_await(); }

protected:
    friend class Sequence;

    std::shared_ptr<Detail::TweenState> _state;
};

/// Tweens one after another and side by side. It takes over those it is given, so set them up first.
class Sequence : public Tween {
public:
    Sequence() = default;
    explicit Sequence(Owner owner);

    /// After everything so far.
    Sequence Append(const Tween& tween) const;
    /// Together with what was appended last.
    Sequence Join(const Tween& tween) const;
    Sequence AppendInterval(float seconds) const;
    Sequence AppendCallback(std::function<void()> action) const;
};

namespace Tweens {

/// Shows an eased share of the way: 0 at the start and exactly 1 at the end.
using Step = std::function<void(float progress)>;

/// `begin` is called when the tween starts to run, which in a sequence may be much later.
Tween Custom(Owner owner, float seconds, std::function<Step(bool isRelative)> begin);

template <class T>
T Between(const T& from, const T& to, float progress) {
    if (progress == 1) {
        return to;
    }
    if constexpr (std::is_integral_v<T>) {
        return from + static_cast<T>(__builtin_rint(static_cast<double>(to - from) * progress));
    } else {
        return from + (to - from) * progress;
    }
}

/// Takes a number, vector or colour from what `get` returns at the start to `to`.
template <class Get, class Set, class T = std::remove_cvref_t<std::invoke_result_t<Get>>>
Tween Change(Owner owner, Get get, Set set, std::type_identity_t<T> to, float seconds) {
    return Custom(owner, seconds, [get, set, to](bool isRelative) -> Step {
        const T from = get();
        const T end = isRelative ? from + to : to;
        return [set = set, from, end](float progress) mutable { set(Between(from, end, progress)); };
    });
}

/// Hands `set` the values between two. They are of the type of `from`, so write `0.0f` for fractions.
template <class T, class Set>
Tween To(Owner owner, T from, std::type_identity_t<T> to, float seconds, Set set) {
    return Change(owner, [from] { return from; }, std::move(set), to, seconds);
}

/// Changes a public member of an object: `Tweens::Member(this, group, &CanvasGroup::Alpha, 0, 0.3f)`.
template <class Handle, class Class, class T>
Tween Member(Owner owner, Handle object, T Class::* member, std::type_identity_t<T> to, float seconds) {
    const Ref<Class> target(object);
    const auto get = [target, member] { return (*target).*member; };
    const auto set = [target, member](const T& value) { (*target).*member = value; };
    return Change(owner, get, set, to, seconds).SetTarget(target);
}

/// A delayed call that can be paused, killed or completed.
Tween After(Owner owner, float seconds, std::function<void()> action);

/// Every tween that the object owns or is the target of.
void KillAll(Owner object);

} // namespace Tweens
} // namespace Quor
