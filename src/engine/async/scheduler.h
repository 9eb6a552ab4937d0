#pragma once

#include "engine/async/task.h"

namespace Quor {

class Wait;

/// The loop's side of tasks and routines.
namespace Scheduler {

void Enqueue(Detail::Suspension suspension, Wait& wait);
void Run();

/// Of tasks that nobody has awaited by the end of the frame.
void LogUnobservedFailures();

/// Unwinds the tasks of destroyed objects that wait for something which may never come.
void CancelOrphanedWaits();

/// Whether what runs now carries on for an object that is destroyed or in a scene that is being left, so that nobody is
/// left to see its outcome.
bool IsOrphaned();

/// While this lives, what runs does not carry on for the task that set it off, as when a screen hears of something.
class OwnWork {
public:
    OwnWork();
    ~OwnWork();
    OwnWork(const OwnWork&) = delete;
    OwnWork& operator=(const OwnWork&) = delete;

private:
    Detail::TaskStatePtr _cause;
};

/// Ends every coroutine where it waits.
void Reset();

int LiveTaskCount();

} // namespace Scheduler
} // namespace Quor
