/*
 * Implements waits for time, frames and conditions, and the combining of several tasks. A wait
 * lives in the frame of the coroutine that awaits it: suspending records the start and enqueues
 * its address, the scheduler polls it, and resuming either returns or throws. Cancellation and
 * errors from a condition end the wait early and surface only on resuming, inside the awaiting
 * coroutine. The combinators start one small watcher coroutine per task.
 */
#include "engine/async/wait.h"

#include "engine/async/promise.h"
#include "engine/async/scheduler.h"
#include "engine/loop/time.h"

namespace Quor {
namespace {

/// Keeps a delay of a whole number of frames from running one frame over by rounding.
constexpr double TimeTolerance = 1e-5;

// Starts at once, so a delay counts from the conversion to a task. The wait is held by value
// because the scheduler keeps its address.
Task<> RunAsTask(Wait wait) {
    co_await wait;
}

/// Finishes when the task does, however it does.
Task<> Settled(Task<> task) {
    try {
        co_await task;
    } catch (...) {
        // Whoever asked reads the outcome from the task itself.
    }
}

Task<> ReportIndex(Task<> task, int index, Promise<int> first) {
    try {
        co_await task;
        // Does nothing if another task was first.
        first.SetResult(index);
    } catch (const std::exception&) {
        if (first.IsDone()) {
            // An error after the first outcome fails this watcher, which nobody awaits, so it gets
            // logged.
            throw;
        }
        first.SetError(std::current_exception());
    }
}

} // namespace

Wait::Wait(Kind kind, double amount, CancellationToken token, std::function<bool()> condition)
    : _kind(kind), _amount(amount), _token(std::move(token)), _condition(std::move(condition)) {}

bool Wait::await_ready() {
    return _token.IsCancelled();
}

bool Wait::Suspend(const Detail::TaskStatePtr& awaiter) {
    if (_kind == Kind::Condition) {
        if (awaiter->Self && awaiter->Self->IsDestroyed()) {
            throw Cancelled();
        }
        // A condition that already holds costs no frame.
        if (_condition()) {
            return false;
        }
        awaiter->IsWaitingOpenEnded = true;
    }
    _awaiter = awaiter.get();
    _firstFrame = Time::FrameCount();
    // Three frames asked for at frame 100 give 102.99999, so frame 103 ends the wait.
    _due = Clock() + _amount - TimeTolerance;

    Scheduler::Enqueue({awaiter, awaiter->Ticket}, *this);
    return true;
}

void Wait::await_resume() const {
    if (_error) {
        std::rethrow_exception(_error);
    }
    // The exchange uses up the interruption, so that a later wait of the same coroutine is not
    // cancelled by it.
    if (_token.IsCancelled() || (_awaiter && std::exchange(_awaiter->IsInterrupted, false))) {
        throw Cancelled();
    }
}

bool Wait::Poll() {
    if (_token.IsCancelled()) {
        // Over, so that the awaiter resumes and `await_resume` throws.
        return true;
    }
    if (_kind != Kind::Condition) {
        // Even a delay of zero lasts until the next frame.
        return Time::FrameCount() > _firstFrame && Clock() >= _due;
    }
    try {
        return _condition();
    } catch (...) {
        // Kept for the awaiter, since this runs in the scheduler and not in the coroutine.
        _error = std::current_exception();
        return true;
    }
}

double Wait::Clock() const {
    switch (_kind) {
    case Kind::ScaledTime:
        return Time::Now();
    case Kind::UnscaledTime:
        return Time::UnscaledNow();
    default:
        return Time::FrameCount();
    }
}

TimedWait::operator Task<>() const {
    return RunAsTask(*this);
}

TimedWait NextFrame(CancellationToken token) {
    return DelayFrames(1, std::move(token));
}

TimedWait DelayFrames(int frames, CancellationToken token) {
    return {Wait::Kind::Frames, static_cast<double>(frames), std::move(token)};
}

TimedWait Delay(double seconds, CancellationToken token) {
    return {Wait::Kind::ScaledTime, seconds, std::move(token)};
}

TimedWait DelayUnscaled(double seconds, CancellationToken token) {
    return {Wait::Kind::UnscaledTime, seconds, std::move(token)};
}

Wait WaitUntil(std::function<bool()> condition, CancellationToken token) {
    return {Wait::Kind::Condition, 0, std::move(token), std::move(condition)};
}

Wait WaitWhile(std::function<bool()> condition, CancellationToken token) {
    return WaitUntil([condition = std::move(condition)] { return !condition(); }, std::move(token));
}

Task<> WhenAll(std::vector<Task<>> tasks) {
    std::vector<Task<>> watchers;
    for (const Task<>& task : tasks) {
        watchers.push_back(Settled(task));
    }
    for (const Task<>& watcher : watchers) {
        co_await watcher;
    }
    // Reached when all have ended. The first failure by position is thrown, not the earliest in
    // time; the watchers have marked the others as observed, so they are not logged.
    for (const Task<>& task : tasks) {
        task.Result();
    }
}

Task<int> WhenAny(std::vector<Task<>> tasks) {
    // Each watcher holds a copy. If all tasks are cancelled, or the list is empty, the last copy
    // goes without an outcome and the returned task is cancelled.
    const Promise<int> first;
    for (std::size_t i = 0; i < tasks.size(); ++i) {
        // Runs through at once for a finished task, so among several of those the lowest index
        // wins.
        ReportIndex(tasks[i], static_cast<int>(i), first);
    }
    return first.GetTask();
}

} // namespace Quor
