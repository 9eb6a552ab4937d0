/*
 * Drives coroutines: it tracks those with a frame, polls their waits once per run, and passes
 * outcomes on to awaiters. A suspension remembers the ticket its coroutine had, and resuming or
 * releasing the coroutine raises the ticket, so outdated entries in any list are recognised and
 * skipped. Finishing a task resumes its awaiters at once, whereas abandoning it queues them for
 * the next run. A coroutine is never destroyed while it is being resumed or its condition polled;
 * it is marked as stopping and released afterwards. All of this shares one unguarded state, so it
 * belongs to a single thread.
 */
#include "engine/async/scheduler.h"

#include "base/log.h"
#include "engine/async/routine.h"
#include "engine/async/wait.h"
#include "engine/scene/component.h"

#include <algorithm>
#include <fmt/core.h>

namespace Quor {

using Detail::Suspension;
using Detail::TaskState;
using Detail::TaskStatePtr;

namespace {

struct PolledWait {
    Suspension Awaiter;
    Wait* Condition; ///< Lives in the awaiter's frame.
};

struct State {
    // Tasks whose frame exists, in no particular order. Each knows its position by `LiveIndex`.
    std::vector<TaskStatePtr> Live;
    std::vector<PolledWait> Waits;
    std::vector<Suspension> Abandoned;
    std::vector<TaskStatePtr> Failures;
    TaskStatePtr Resumed; ///< The latest, while it runs.
};

State& TheState() {
    static State& state = *new State; // Never destroyed: static promises let go after main.
    return state;
}

/// Destroys the coroutine's locals and lets go of its object.
void ReleaseFrame(TaskState& task) {
    auto& live = TheState().Live;
    // Removal without shifting: of four entries, releasing index 1 moves the last one there and
    // tells it its new index.
    live.back()->LiveIndex = task.LiveIndex;
    std::swap(live[task.LiveIndex], live.back());
    live.pop_back();

    ++task.Ticket;
    task.NestedRoutine = nullptr;
    // The handle is cleared first, so a destructor in the frame that stops this task again finds
    // nothing to do. The object is let go only afterwards, since those destructors may still use
    // it.
    std::exchange(task.Frame, nullptr).destroy();
    if (Object* self = std::exchange(task.Self, nullptr)) {
        if (task.IsRoutine) {
            Lifetimes::RemoveOwner(*self);
        }
        Lifetimes::Unpin(*self);
    }
}

// Takes the pointer by value, because releasing the frame drops the references in `Live`, in the
// frame and in the outer routine's `NestedRoutine`.
void Stop(TaskStatePtr task) {
    if (!task || !task->Frame) {
        return;
    }
    task->IsStopping = true;
    Detail::Abandon(task);
    Stop(task->NestedRoutine);
    // A routine that stops itself runs on to its next wait.
    if (!task->IsRunning && task->Frame) {
        ReleaseFrame(*task);
    }
}

void Resume(TaskStatePtr task) {
    ++task->Ticket;
    task->IsWaitingOpenEnded = false;
    task->NestedRoutine = nullptr;
    task->IsRunning = true;
    // Resumes nest when one task finishes another, so the outer one is put back afterwards.
    const TaskStatePtr outer = std::exchange(TheState().Resumed, task);
    task->Frame.resume();
    TheState().Resumed = outer;
    task->IsRunning = false;
    // Carries out a stop that was asked for while the coroutine ran. If it has ended meanwhile,
    // `Stop` finds no frame.
    if (task->IsStopping) {
        Stop(task);
    }
}

/// A task without an object works for those who await it.
bool IsOrphan(const TaskState& task) {
    if (task.Self) {
        const auto* component = dynamic_cast<const Component*>(task.Self);
        return task.Self->IsDestroyed() || (component && component->GetNode()->Scene()->IsBeingLeft);
    }
    // Without the check for emptiness, a task that nobody awaits would count as an orphan, since
    // `all_of` holds for an empty list.
    return !task.Awaiters.empty() &&
           std::ranges::all_of(task.Awaiters, [](const Suspension& awaiter) { return IsOrphan(*awaiter.Task); });
}

/// Resumes the awaiter if its wait is over. While the condition runs, the awaiter's frame, which holds it, has to stay,
/// even if the condition ends the awaiter.
void Poll(const Suspension awaiter, Wait& wait) {
    awaiter.Task->IsRunning = true;
    const bool isOver = wait.Poll();
    awaiter.Task->IsRunning = false;
    if (awaiter.Task->IsStopping) {
        Stop(awaiter.Task);
    } else if (isOver) {
        awaiter.Resume();
    }
}

} // namespace

namespace Detail {

bool Suspension::IsCurrent() const {
    // A suspension made at ticket 5 is stale once a resume has made it 6.
    return Task->Ticket == Ticket && Task->Frame;
}

void Suspension::Resume() const {
    if (IsCurrent()) {
        Quor::Resume(Task);
    }
}

void TaskState::CheckSuccess() {
    if (Status == TaskStatus::Failed) {
        IsObserved = true;
        std::rethrow_exception(Error);
    }
    // A pending task counts as cancelled here. That is how an awaiter which is resumed early, or
    // may not suspend, gets unwound.
    if (Status != TaskStatus::Succeeded) {
        throw Cancelled();
    }
}

TaskStatePtr NewTaskState() {
    return std::make_shared<TaskState>();
}

void Finish(const TaskStatePtr& task, TaskStatus status) {
    if (task->Status != TaskStatus::Pending) {
        return;
    }
    // Set before the awaiters resume, since they read it at once.
    task->Status = status;
    if (status == TaskStatus::Failed) {
        TheState().Failures.push_back(task);
    }
    for (const Suspension& awaiter : std::exchange(task->Awaiters, {})) {
        awaiter.Resume();
    }
}

void Abandon(const TaskStatePtr& task) {
    if (task->Status != TaskStatus::Pending) {
        return;
    }
    task->Status = TaskStatus::Cancelled;
    for (Suspension& awaiter : std::exchange(task->Awaiters, {})) {
        TheState().Abandoned.push_back(std::move(awaiter));
    }
}

bool Await(const TaskStatePtr& awaiter, const TaskStatePtr& awaited) {
    if (awaited->IsOpenEnded && awaiter->Self && awaiter->Self->IsDestroyed()) {
        // The awaiter then goes straight on to read the pending outcome, which throws `Cancelled`.
        return false;
    }
    awaiter->IsWaitingOpenEnded = awaited->IsOpenEnded;
    awaited->Awaiters.push_back({awaiter, awaiter->Ticket});
    return true;
}

void CoroutineBase::Begin(std::coroutine_handle<> frame) {
    State->Frame = frame;
    State->LiveIndex = TheState().Live.size();
    TheState().Live.push_back(State);
    if (State->Self) {
        Lifetimes::Pin(*State->Self);
    }
}

void CoroutineBase::unhandled_exception() {
    const bool isOrphan = State->Self && State->Self->IsDestroyed();
    try {
        throw;
    } catch (const Cancelled&) {
        State->IsStopping = true;
    } catch (const NullError&) {
        // A null error in a coroutine whose object is destroyed counts as cancellation, as `End`
        // looks at `IsStopping` before the error.
        State->IsStopping |= isOrphan;
        State->Error = std::current_exception();
    } catch (...) {
        State->Error = std::current_exception();
    }
}

void CoroutineBase::End(TaskStatePtr task) noexcept {
    // Locals are destroyed and the object is unpinned before any awaiter goes on. The task comes
    // by value, since the promise holding the other pointer dies with the frame.
    ReleaseFrame(*task);
    if (task->IsStopping) {
        Finish(task, TaskStatus::Cancelled);
    } else {
        Finish(task, task->Error ? TaskStatus::Failed : TaskStatus::Succeeded);
    }
}

Routine RoutineCoroutine::get_return_object() {
    Begin(std::coroutine_handle<RoutineCoroutine>::from_promise(*this));
    State->IsRoutine = true;
    if (State->Self) {
        Lifetimes::AddOwner(*State->Self);
    }
    return Routine(State);
}

} // namespace Detail

void RoutineHandle::Stop() const {
    Quor::Stop(State());
}

Routine::~Routine() {
    // Ends a routine that was never started, or one whose awaiter is being destroyed. After
    // `Start` the pointer is empty and nothing happens.
    Stop(_state);
}

void Routine::Start() {
    Resume(std::move(_state));
}

bool Routine::RunInside(const TaskStatePtr& outer) {
    if (outer->IsStopping) {
        // True leaves the outer routine suspended, so that the `Resume` it runs in can release it.
        return true;
    }
    // Set before the inner routine runs, so that stopping the outer one meanwhile reaches it.
    outer->NestedRoutine = _state;
    Resume(_state);
    if (outer->IsStopping) {
        return true;
    }
    // If the first run already ended the inner routine, the outer one continues without
    // suspending.
    return _state->Status == TaskStatus::Pending && Detail::Await(outer, _state);
}

namespace Scheduler {

void Enqueue(Suspension suspension, Wait& wait) {
    TheState().Waits.push_back({std::move(suspension), &wait});
}

void Run() {
    State& state = TheState();
    for (const Suspension& awaiter : std::exchange(state.Abandoned, {})) {
        awaiter.Resume();
    }

    // Resumed tasks append their next waits, so entries are reached by index.
    std::vector<PolledWait>& waits = state.Waits;
    // The count is fixed beforehand: if the first of three waits appends a fourth, that one is
    // first polled in the next run. Nothing is erased until the loop is over, which keeps the
    // indices valid.
    for (std::size_t i = 0, count = waits.size(); i < count; ++i) {
        if (waits[i].Awaiter.IsCurrent()) {
            Poll(waits[i].Awaiter, *waits[i].Condition);
        }
    }
    std::erase_if(waits, [](const PolledWait& wait) { return !wait.Awaiter.IsCurrent(); });
}

void LogUnobservedFailures() {
    for (const TaskStatePtr& task : std::exchange(TheState().Failures, {})) {
        if (task->IsObserved) {
            continue;
        }
        try {
            std::rethrow_exception(task->Error);
        } catch (...) {
            Log::CurrentException(fmt::format("{}:{}", task->Place.file_name(), task->Place.line()));
        }
    }
}

void CancelOrphanedWaits() {
    // Collected first, because resuming changes `Live`. One orphan may also resume or end another,
    // hence the check for being current below.
    std::vector<Suspension> orphans;
    for (const TaskStatePtr& task : TheState().Live) {
        if (task->IsWaitingOpenEnded && task->Self && task->Self->IsDestroyed()) {
            orphans.push_back({task, task->Ticket});
        }
    }
    for (const Suspension& orphan : orphans) {
        orphan.Task->IsInterrupted = orphan.IsCurrent();
        orphan.Resume();
        // Cleared in case the coroutine was not in a `Wait`, which would have consumed it.
        orphan.Task->IsInterrupted = false;
    }
}

bool IsOrphaned() {
    const TaskStatePtr& task = TheState().Resumed;
    return task && IsOrphan(*task);
}

// With no resumed task set, `IsOrphaned` answers false until the destructor puts the task back.
OwnWork::OwnWork() : _cause(std::exchange(TheState().Resumed, nullptr)) {}

OwnWork::~OwnWork() {
    TheState().Resumed = std::move(_cause);
}

// To be called while no coroutine runs, since `Stop` leaves a running one in `Live` and the loop
// goes on until that is empty.
void Reset() {
    State& state = TheState();
    LogUnobservedFailures();
    while (!state.Live.empty()) {
        Stop(state.Live.back());
    }
    state = {};
}

int LiveTaskCount() {
    return static_cast<int>(TheState().Live.size());
}

} // namespace Scheduler
} // namespace Quor
