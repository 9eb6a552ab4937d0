#pragma once

#include "base/numeric.h"

namespace Quor {

/// How much is there of what comes back one by one, such as action points, when all `capacity` are in `secondsLeft`.
inline int RecoveredCount(double secondsLeft, double interval, int capacity) {
    return secondsLeft > 0 ? WrappingSubtract(capacity, CeilToInt(secondsLeft / interval)) : capacity;
}

} // namespace Quor
