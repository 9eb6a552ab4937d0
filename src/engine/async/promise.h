#pragma once

#include "engine/async/task.h"

namespace Quor {
namespace Detail {

/// The copies of one promise share this. When the last goes without an outcome, the task is cancelled.
struct Pledge {
    TaskStatePtr State = NewTaskState();
    ~Pledge() { Abandon(State); }
};

} // namespace Detail

/// A task that is finished by hand, from a callback. Awaiters resume inside the call that finishes it; only the first
/// outcome counts. A member coroutine stops waiting for one when its own object is destroyed.
template <class T = void>
class Promise {
public:
    Promise() { _pledge->State->IsOpenEnded = true; }

    Task<T> GetTask() const { return Task<T>(_pledge->State); }
    bool IsDone() const { return GetTask().IsDone(); }

    void SetResult() const
        requires std::is_void_v<T>
    {
        Finish(TaskStatus::Succeeded);
    }

    template <class U = T>
        requires(!std::is_void_v<T>)
    void SetResult(U&& value) const {
        if (!IsDone()) {
            _pledge->State->template Store<T>(std::forward<U>(value));
            Finish(TaskStatus::Succeeded);
        }
    }

    void SetError(std::exception_ptr error) const {
        if (!IsDone()) {
            _pledge->State->Error = std::move(error);
            Finish(TaskStatus::Failed);
        }
    }

    void Cancel() const { Finish(TaskStatus::Cancelled); }

private:
    // By a copy, since an awaiter may drop this promise.
    void Finish(TaskStatus status) const { Detail::Finish(Detail::TaskStatePtr(_pledge->State), status); }

    std::shared_ptr<Detail::Pledge> _pledge = std::make_shared<Detail::Pledge>();
};

} // namespace Quor
