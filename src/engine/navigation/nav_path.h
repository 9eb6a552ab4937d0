#pragma once

#include "engine/math/vector.h"

#include <cstdint>
#include <vector>

namespace Quor {

/// Bit n lets a path cross area n. Area 0 is ordinary ground.
using NavAreaMask = std::uint32_t;
inline constexpr NavAreaMask AllNavAreas = ~NavAreaMask{0};

enum class NavPathStatus {
    Complete,
    /// The goal is cut off or far from any ground; the path ends as near to it as it can.
    Partial,
    /// There is no ground to stand on.
    Invalid,
};

/// A way over the ground. Keep one and have it refilled, and finding a path allocates nothing.
struct NavPath {
    NavPathStatus Status = NavPathStatus::Invalid;
    /// From the start to the end, all at the height of the start.
    std::vector<Vector3> Corners;
};

} // namespace Quor
