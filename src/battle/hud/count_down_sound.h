#pragma once

namespace Quor {

/// Ticks if a count-down that went from `before` to `after` seconds has just begun one of its `lastSeconds`.
void SoundCountDown(double before, double after, double lastSeconds);

} // namespace Quor
