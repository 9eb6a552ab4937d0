#pragma once

#include "engine/tween/tween.h"

#include <functional>

namespace Quor {

/// The gauges stand still while this is true.
bool IsStageChanging();

/// Keeps the tween paused whenever the condition holds, and finishes when it has ended.
Task<> HoldWhile(Tween tween, std::function<bool()> isHeld);

} // namespace Quor
