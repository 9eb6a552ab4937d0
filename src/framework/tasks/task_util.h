#pragma once

#include "engine/async/routine.h"

#include <functional>

/// Waits in real time. `complete` may be empty.
namespace Quor::TaskUtil {

/// Asks every 10 ms, or every frame where frames are longer.
Task<> WaitWhile(std::function<bool()> condition);
Task<> WaitOneFrame();
Task<> WaitMilliSeocnds(int milliseconds, std::function<void()> complete = {});
Task<> WaitTime(float seconds, std::function<void()> complete = {});

} // namespace Quor::TaskUtil

namespace Quor::TaskExtension {

/// Swallows the task's failure or cancellation. A task that is simply dropped logs its failure instead.
Task<> FireAndForget(Task<> task);

/// A routine that ends when the task does, and fails with it.
Routine ToTimedRoutine(Task<> task);
/// Starts that routine on a host that lives for the whole run.
RoutineHandle AsTimedRoutine(Task<> task);

} // namespace Quor::TaskExtension

namespace Quor::TimedRoutineUtility {

/// Calls the action after that many seconds of scaled time.
Routine DelayMethod(float waitTime, std::function<void()> action);

} // namespace Quor::TimedRoutineUtility
