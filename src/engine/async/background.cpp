/*
 * Runs submitted work on a pool of threads and hands the outcomes to awaiters on the thread that
 * drives the loop. The pool owns a job from submission until it has run and is due, while a queue
 * of plain pointers gives the order of running. One mutex guards these lists and the count of
 * unfinished jobs, but is released while work runs. Under the virtual clock no threads are
 * started, so waiting for idleness runs the queue on the calling thread.
 */
#include "engine/async/background.h"

#include "engine/loop/time.h"

#include <condition_variable>
#include <deque>
#include <limits>
#include <mutex>
#include <thread>

namespace Quor::Background {
namespace {

/// Workers mostly wait for the network, so there may be more of them than cores.
constexpr std::size_t MostWorkers = 12;

struct Job {
    std::function<void(Detail::TaskState&)> Work;
    Detail::TaskStatePtr Task = Detail::NewTaskState();
    /// By the loop's clock.
    double DueAt = 0;
    bool HasRun = false;
};

thread_local Job* runningJob = nullptr;

/// Threads are started as they are needed, and never under the virtual clock. Jobs are made and destroyed on the main
/// thread.
class WorkerPool {
public:
    // Workers leave only once the queue is empty, so joining them waits for work that is still
    // queued.
    ~WorkerPool() {
        {
            const std::lock_guard lock(_mutex);
            _isClosing = true;
        }
        _changed.notify_all();
        for (std::thread& worker : _workers) {
            worker.join();
        }
    }

    void Add(std::unique_ptr<Job> job) {
        const std::lock_guard lock(_mutex);
        _waiting.push_back(job.get());
        _jobs.push_back(std::move(job));
        // With two workers and two unfinished jobs, one more makes 3 > 2 and starts a third
        // worker. With an idle worker to spare, none is started.
        if (++_unfinished > _workers.size() && _workers.size() < MostWorkers && !Time::IsVirtual()) {
            _workers.emplace_back([this] { Serve(); });
        }
        _changed.notify_all();
    }

    void WaitUntilIdle() {
        std::unique_lock lock(_mutex);
        while (_workers.empty() && !_waiting.empty()) {
            RunNext(lock);
        }
        _changed.wait(lock, [this] { return _unfinished == 0; });
    }

    std::vector<std::unique_ptr<Job>> TakeFinished(double now) {
        const std::lock_guard lock(_mutex);
        std::vector<std::unique_ptr<Job>> finished;
        for (auto& job : _jobs) {
            // A job due at 10.5 is kept back at 10, even though it has run.
            if (job->HasRun && job->DueAt <= now) {
                finished.push_back(std::move(job));
            }
        }
        std::erase(_jobs, nullptr);
        return finished;
    }

private:
    void Serve() {
        std::unique_lock lock(_mutex);
        while (true) {
            _changed.wait(lock, [this] { return _isClosing || !_waiting.empty(); });
            if (_waiting.empty()) {
                return;
            }
            RunNext(lock);
        }
    }

    void RunNext(std::unique_lock<std::mutex>& lock) {
        Job& job = *_waiting.front();
        _waiting.pop_front();
        // Released so that other workers can go on and the work itself can submit more.
        lock.unlock();
        Run(job);
        lock.lock();
        // Set under the lock, so whoever sees it in `TakeFinished` also sees the result, the error
        // and `DueAt`.
        job.HasRun = true;
        --_unfinished;
        _changed.notify_all();
    }

    static void Run(Job& job) {
        runningJob = &job;
        try {
            job.Work(*job.Task);
        } catch (...) {
            // An exception that left a thread's function would end the program.
            job.Task->Error = std::current_exception();
        }
        runningJob = nullptr;
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::vector<std::unique_ptr<Job>> _jobs;
    std::deque<Job*> _waiting;
    std::size_t _unfinished = 0;
    bool _isClosing = false;
    std::vector<std::thread> _workers;
};

WorkerPool& ThePool() {
    static WorkerPool pool;
    return pool;
}

} // namespace

Detail::TaskStatePtr Submit(std::function<void(Detail::TaskState&)> work) {
    auto job = std::make_unique<Job>(std::move(work));
    Detail::TaskStatePtr task = job->Task;
    ThePool().Add(std::move(job));
    return task;
}

void WaitUntilIdle() {
    ThePool().WaitUntilIdle();
}

void DelayResult(double seconds) {
    if (runningJob) {
        runningJob->DueAt = Time::Realtime() + seconds;
    }
}

void DeliverResults() {
    if (Time::IsVirtual()) {
        WaitUntilIdle();
    }
    // The mutex is free again by now, so awaiters resumed here may submit new work.
    for (const auto& job : ThePool().TakeFinished(Time::Realtime())) {
        Detail::Finish(job->Task, job->Task->Error ? TaskStatus::Failed : TaskStatus::Succeeded);
    }
}

void Reset() {
    WaitUntilIdle();
    // Infinity takes delayed jobs too. Their tasks are dropped without an outcome, so no awaiter
    // resumes.
    ThePool().TakeFinished(std::numeric_limits<double>::infinity());
}

} // namespace Quor::Background
