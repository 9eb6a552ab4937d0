#pragma once

#include "engine/async/cancellation.h"
#include "engine/async/task.h"

#include <functional>

namespace Quor {

/// Something to `co_await` that the loop polls once a frame. Made by the functions below.
class [[nodiscard]] Wait {
public:
    enum class Kind { Frames, ScaledTime, UnscaledTime, Condition };

    Wait(Kind kind, double amount, CancellationToken token, std::function<bool()> condition = {});

    bool await_ready();
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> frame) {
        return Suspend(frame.promise().State);
    }
    void await_resume() const;

    /// For the scheduler: whether the awaiter should resume now.
    bool Poll();

private:
    bool Suspend(const Detail::TaskStatePtr& awaiter);
    double Clock() const;

    Kind _kind;
    double _amount;
    double _due = 0;
    int _firstFrame = 0;
    CancellationToken _token;
    std::function<bool()> _condition;
    std::exception_ptr _error;
    Detail::TaskState* _awaiter = nullptr;
};

/// A wait that borrows nothing from its caller, and so can also run as a task of its own.
class [[nodiscard]] TimedWait : public Wait {
public:
    using Wait::Wait;
    operator Task<>() const;
};

TimedWait NextFrame(CancellationToken token = {});
TimedWait DelayFrames(int frames, CancellationToken token = {});

/// Lasts at least a frame, and stands still at time scale 0.
TimedWait Delay(double seconds, CancellationToken token = {});
TimedWait DelayUnscaled(double seconds, CancellationToken token = {});

/// Asks at once and then every frame. The condition may capture by reference.
Wait WaitUntil(std::function<bool()> condition, CancellationToken token = {});
Wait WaitWhile(std::function<bool()> condition, CancellationToken token = {});

/// Waits for all of them, then throws the first error, if any.
Task<> WhenAll(std::vector<Task<>> tasks);

/// The index of the first to finish. The others carry on.
Task<int> WhenAny(std::vector<Task<>> tasks);

template <class T>
    requires(!std::is_void_v<T>)
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    co_await WhenAll(std::vector<Task<>>(tasks.begin(), tasks.end()));
    std::vector<T> results;
    for (const Task<T>& task : tasks) {
        results.push_back(task.Result());
    }
    co_return results;
}

} // namespace Quor
