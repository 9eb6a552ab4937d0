#pragma once

#include "engine/async/cancellation.h"
#include "engine/tween/tween.h"

namespace Quor {

/// What becomes of an awaited tween when the wait is cancelled. Completing a tween also ends it.
enum class TweenCancelBehaviour { Kill, KillWithCompleteCallback, Complete };

namespace TweenAwaiterExtension {

/// Waits for the tween to end; not at all for one that is paused. Cancelling the token cancels the wait.
Task<> ToAwaiter(Tween tween, CancellationToken token, TweenCancelBehaviour behaviour = TweenCancelBehaviour::Kill);

} // namespace TweenAwaiterExtension
} // namespace Quor
