#pragma once

#include "engine/async/task.h"

namespace Quor {

/// A started routine. Awaiting one that is stopped cancels the awaiter.
class RoutineHandle : public Task<> {
public:
    using Task::Task;

    bool IsRunning() const { return !IsDone(); }

    /// Ends it where it waits, with the routines it awaits. Its scope guards run. Harmless when it has ended.
    void Stop() const;
};

/// A coroutine that does nothing until a component hosts it (`StartRoutine`) or another coroutine awaits it. It ends
/// with its host, or with the routine that awaits it.
class [[nodiscard]] Routine {
public:
    explicit Routine(Detail::TaskStatePtr state) : _state(std::move(state)) {}
    Routine(Routine&&) = default;
    ~Routine();

    /// The handle of the routine, which then runs to its first wait. For hosts.
    RoutineHandle Handle() const { return RoutineHandle(_state); }
    void Start();

    bool await_ready() const { return false; }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> frame) {
        return RunInside(frame.promise().State);
    }
    void await_resume() const { _state->CheckSuccess(); }

private:
    bool RunInside(const Detail::TaskStatePtr& outer);

    Detail::TaskStatePtr _state;
};

namespace Detail {

class RoutineCoroutine : public TaskReturn<void> {
public:
    using TaskReturn::TaskReturn;

    Routine get_return_object();
    std::suspend_always initial_suspend(std::source_location place = std::source_location::current()) {
        State->Place = place;
        return {};
    }
};

} // namespace Detail
} // namespace Quor

template <class... Parameters>
struct std::coroutine_traits<Quor::Routine, Parameters...>
    : Quor::Detail::CheckedCoroutine<Quor::Detail::RoutineCoroutine, Parameters...> {};
