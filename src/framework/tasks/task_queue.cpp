/*
 * Starts queued work in the order it was added: each `Add` starts another worker while fewer than
 * the limit run, and a worker takes work from the front until none is left.
 */
#include "framework/tasks/task_queue.h"

#include "framework/tasks/task_util.h"

namespace Quor {
namespace {

/// Turns a throw before the first wait into a failed task.
Task<> RunAsTask(TaskQueue::TaskFunc start) {
    co_await start();
}

} // namespace

void TaskQueue::Add(Owner owner, TaskFunc taskFunc, CancellationToken token) {
    _waitTasks.push_back({owner, std::move(taskFunc), std::move(token)});
    if (_activeTaskNum < _activeTaskMax) {
        RunWorker();
    }
}

void TaskQueue::ClearWaitTasks(const CancellationToken& token) {
    std::erase_if(_waitTasks, [&](const WaitTaskData& work) { return work.Token == token; });
}

Task<> TaskQueue::RunWorker() {
    ++_activeTaskNum;
    while (!_waitTasks.empty() && !IsDestroyed()) {
        // Taken out of the queue before the wait, since work can be added or cleared meanwhile.
        WaitTaskData work = std::move(_waitTasks.front());
        _waitTasks.pop_front();
        if (work.Client) {
            co_await TaskExtension::FireAndForget(RunAsTask(std::move(work.Start)));
        }
    }
    --_activeTaskNum;
}

} // namespace Quor
