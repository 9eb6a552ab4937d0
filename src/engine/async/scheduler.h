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

/// Whether what runs now carries on for a destroyed object, so that nobody is left to see its outcome.
bool IsOrphaned();

/// Ends every coroutine where it waits.
void Reset();

int LiveTaskCount();

} // namespace Scheduler
} // namespace Quor
