#pragma once

#include "engine/async/cancellation.h"

#include <deque>
#include <functional>

namespace Quor {

/// Runs work in the order it was added, only so much of it at once. Work that fails or is cancelled ends quietly.
class TaskQueue final : public Object {
public:
    using TaskFunc = std::function<Task<>()>;

    explicit TaskQueue(int activeTaskMax) : _activeTaskMax(activeTaskMax) {}

    /// Work whose owner is gone by its turn is skipped. The token only labels it for `ClearWaitTasks`.
    void Add(Owner owner, TaskFunc taskFunc, CancellationToken token = {});

    /// Drops the work with this token that has not started.
    void ClearWaitTasks(const CancellationToken& token);

private:
    struct WaitTaskData {
        Owner Client;
        TaskFunc Start;
        CancellationToken Token;
    };

    Task<> RunWorker();

    std::deque<WaitTaskData> _waitTasks;
    int _activeTaskMax;
    int _activeTaskNum = 0;
};

} // namespace Quor
