/*
 * Turns a tween into a task that ends with the tween or the token, whichever comes first.
 */
#include "framework/tasks/tween_awaiter.h"

#include "engine/async/wait.h"

namespace Quor {

Task<> TweenAwaiterExtension::ToAwaiter(Tween tween, CancellationToken token, TweenCancelBehaviour behaviour) {
    if (!tween.IsPlaying()) {
        token.ThrowIfCancelled();
        co_return;
    }
    const Task<> done = tween.Done();
    co_await WaitUntil([&] { return done.IsDone() || token.IsCancelled(); });
    if (behaviour == TweenCancelBehaviour::Kill) {
        tween.Kill();
    } else {
        tween.Complete();
    }
    // Throws, so the tween has to be ended before this.
    token.ThrowIfCancelled();
    co_await done;
}

} // namespace Quor
