#pragma once

#include "engine/async/task.h"

#include <functional>

namespace Quor {

/// The worker pool. Results return on the main thread at the start of a frame. Under the virtual clock there are no
/// workers: the next frame begins by doing everything in the order asked, however long that takes.
namespace Background {

/// `work` may store a result in the state, which nobody else touches meanwhile.
Detail::TaskStatePtr Submit(std::function<void(Detail::TaskState&)> work);

/// Blocks until all work has run. The results are still delivered by the loop.
void WaitUntilIdle();

/// For work under the virtual clock: makes its result return so much later.
void DelayResult(double seconds);

void DeliverResults();
void Reset();

} // namespace Background

/// Runs `work` on another thread, so it must touch no `Object`. Its exception is rethrown to whoever awaits it.
template <class Work, class Result = std::invoke_result_t<Work>>
Task<Result> RunInBackground(Work work) {
    return Task<Result>(Background::Submit([work = std::move(work)](Detail::TaskState& state) mutable {
        if constexpr (std::is_void_v<Result>) {
            work();
        } else {
            state.Store(work());
        }
    }));
}

} // namespace Quor
