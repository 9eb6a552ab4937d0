#pragma once

#include "engine/scene/object.h"

#include <coroutine>
#include <exception>
#include <source_location>
#include <string_view>
#include <utility>

namespace Quor {

/// Unwinds a cancelled task. Deliberately not a `std::exception`, so that code which catches errors lets it pass.
struct Cancelled {};

enum class TaskStatus { Pending, Succeeded, Failed, Cancelled };

template <class T = void>
class Task;

namespace Detail {

struct TaskState;
using TaskStatePtr = std::shared_ptr<TaskState>;

/// One suspension of one coroutine. It goes stale when the coroutine is resumed or stopped by another route.
struct Suspension {
    TaskStatePtr Task;
    unsigned Ticket = 0;

    bool IsCurrent() const;
    void Resume() const;
};

/// What a task's handles, its coroutine and its awaiters share.
struct TaskState {
    TaskStatus Status = TaskStatus::Pending;
    std::unique_ptr<void, void (*)(void*)> Result{nullptr, nullptr};
    std::exception_ptr Error;
    std::vector<Suspension> Awaiters;
    std::source_location Place;

    std::coroutine_handle<> Frame;
    Object* Self = nullptr; ///< The pinned object of a member coroutine.
    TaskStatePtr NestedRoutine;
    std::size_t LiveIndex = 0;
    unsigned Ticket = 0;
    bool IsRoutine = false;
    bool IsRunning = false;
    bool IsStopping = false;
    bool IsObserved = false;
    bool IsOpenEnded = false;        ///< Nothing promises that this will ever finish.
    bool IsWaitingOpenEnded = false; ///< Such a wait is cancelled when `Self` is destroyed.
    bool IsInterrupted = false;

    template <class T>
    void Store(T value) {
        Result = {new T(std::move(value)), [](void* stored) { delete static_cast<T*>(stored); }};
    }

    /// Throws unless the task succeeded.
    void CheckSuccess();
};

TaskStatePtr NewTaskState();

/// Sets the outcome and resumes the awaiters, unless there is an outcome already.
void Finish(const TaskStatePtr& task, TaskStatus status);

/// Cancels at once but unwinds the awaiters in the next frame, which makes it safe in destructors.
void Abandon(const TaskStatePtr& task);

/// False when the awaiter must not suspend.
bool Await(const TaskStatePtr& awaiter, const TaskStatePtr& awaited);

template <class T>
constexpr bool IsBorrowed = std::is_reference_v<T> || std::is_same_v<T, std::string_view>;

// In a function's body, which is compiled late, because a closure's type is incomplete inside its own lambda.
template <class Self>
void CheckSelf() {
    static_assert(std::is_base_of_v<Object, Self> || std::is_empty_v<Self>,
                  "A coroutine takes its parameters by value, is a member only of a class derived from Object, and is "
                  "never a lambda that captures.");
}

template <class Promise, class... Parameters>
struct CheckedCoroutine {
    static_assert((!IsBorrowed<Parameters> && ...), "A coroutine takes its parameters by value.");
    using promise_type = Promise;
};

/// A leading reference is the object of a member coroutine, or the closure of a lambda.
template <class Promise, class Self, class... Parameters>
struct CheckedCoroutine<Promise, Self&, Parameters...> : CheckedCoroutine<Promise, void, Parameters...> {
    using Check = std::integral_constant<void (*)(), &CheckSelf<Self>>;
};

/// What the coroutines of tasks and routines have in common.
class CoroutineBase {
public:
    struct FinalAwaiter : std::suspend_always {
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> frame) noexcept {
            End(frame.promise().State);
        }
    };

    CoroutineBase() = default;

    template <class First, class... Rest>
    explicit CoroutineBase(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Object, First>) {
            State->Self = const_cast<Object*>(static_cast<const Object*>(&first));
        }
    }

    FinalAwaiter final_suspend() noexcept { return {}; }
    void unhandled_exception();

    TaskStatePtr State = NewTaskState();

protected:
    void Begin(std::coroutine_handle<> frame);

private:
    static void End(TaskStatePtr task) noexcept;
};

template <class T>
class TaskReturn : public CoroutineBase {
public:
    using CoroutineBase::CoroutineBase;
    void return_value(T value) { State->Store(std::move(value)); }
};

template <>
class TaskReturn<void> : public CoroutineBase {
public:
    using CoroutineBase::CoroutineBase;
    void return_void() {}
};

template <class T>
class TaskCoroutine : public TaskReturn<T> {
public:
    using TaskReturn<T>::TaskReturn;

    Task<T> get_return_object() {
        this->Begin(std::coroutine_handle<TaskCoroutine>::from_promise(*this));
        return Task<T>(this->State);
    }
    std::suspend_never initial_suspend(std::source_location place = std::source_location::current()) {
        this->State->Place = place;
        return {};
    }
};

} // namespace Detail

/// Work that starts at once and finishes later. Dropping it does not cancel it, any number may await it, and an error
/// that nobody awaits is logged. A default-made task has already finished.
template <class T>
class Task {
public:
    Task() = default;
    explicit Task(Detail::TaskStatePtr state) : _state(std::move(state)) {}

    /// Forgets the result.
    template <class U>
        requires(std::is_void_v<T> && !std::is_void_v<U>)
    Task(const Task<U>& other) : _state(other.State()) {}

    TaskStatus Status() const { return _state ? _state->Status : TaskStatus::Succeeded; }
    bool IsDone() const { return Status() != TaskStatus::Pending; }

    /// The result of a finished task. Throws its error, or `Cancelled`.
    T Result() const {
        if (_state) {
            _state->CheckSuccess();
        }
        if constexpr (!std::is_void_v<T>) {
            if (!_state) {
                ThrowNullError(typeid(Task).name());
            }
            T& stored = *static_cast<T*>(_state->Result.get());
            if constexpr (std::is_copy_constructible_v<T>) {
                return stored;
            } else {
                return std::move(stored);
            }
        }
    }

    const Detail::TaskStatePtr& State() const { return _state; }

    struct Awaiter;
    Awaiter operator co_await() const { return {*this}; }

private:
    Detail::TaskStatePtr _state;
};

template <class T>
struct Task<T>::Awaiter {
    Task Awaited;

    bool await_ready() const { return Awaited.IsDone(); }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> frame) const {
        return Detail::Await(frame.promise().State, Awaited.State());
    }
    T await_resume() const { return Awaited.Result(); }
};

} // namespace Quor

template <class T, class... Parameters>
struct std::coroutine_traits<Quor::Task<T>, Parameters...>
    : Quor::Detail::CheckedCoroutine<Quor::Detail::TaskCoroutine<T>, Parameters...> {};
