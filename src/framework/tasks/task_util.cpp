#include "framework/tasks/task_util.h"

#include "base/numeric.h"
#include "engine/async/wait.h"
#include "engine/loop/time.h"
#include "framework/kestrel_framework.h"

namespace Quor {
namespace {

constexpr int MillisecondsPerSecond = 1000;
constexpr int WaitInterval = 10;

} // namespace

Task<> TaskUtil::WaitWhile(std::function<bool()> condition) {
    while (condition()) {
        co_await WaitMilliSeocnds(WaitInterval);
    }
}

Task<> TaskUtil::WaitOneFrame() {
    return WaitMilliSeocnds(MillisecondsPerSecond / Time::FrameRate());
}

Task<> TaskUtil::WaitMilliSeocnds(int milliseconds, std::function<void()> complete) {
    co_await DelayUnscaled(static_cast<double>(milliseconds) / MillisecondsPerSecond);
    if (complete) {
        complete();
    }
}

Task<> TaskUtil::WaitTime(float seconds, std::function<void()> complete) {
    return WaitMilliSeocnds(TruncateToInt(seconds * MillisecondsPerSecond), std::move(complete));
}

Task<> TaskExtension::FireAndForget(Task<> task) {
    try {
        co_await task;
    } catch (const std::exception&) {
        // Whoever passes a task here has chosen not to hear how it ended.
    } catch (const Cancelled&) {
        // It is that task which was cancelled, not the one that waits for this.
    }
}

Routine TaskExtension::ToTimedRoutine(Task<> task) {
    co_await task;
}

Routine TimedRoutineUtility::DelayMethod(float waitTime, std::function<void()> action) {
    co_await Delay(waitTime);
    action();
}

RoutineHandle TaskExtension::AsTimedRoutine(Task<> task) {
    return Kestrel::KestrelFramework::Instance()->StartRoutine(ToTimedRoutine(std::move(task)));
}

} // namespace Quor
