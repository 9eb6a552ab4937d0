#pragma once

namespace Quor {

/// Left to itself, the allocator soon serves sounds and pictures from its heaps, which seldom shrink again, or returns
/// what a frame has drawn with, to fault it in anew for the next. Whoever has tuned it from outside, as the journeys
/// do, wants speed more than memory.
void GiveMemoryBack();

} // namespace Quor
