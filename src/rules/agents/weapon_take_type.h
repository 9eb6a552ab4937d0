#pragma once

namespace Quor {

/// Which of a piece's two weapons counts: its melee one, its ranged one, or the stronger.
enum class WeaponTakeType { Short = 0, Long = 1, Higher = 2 };

} // namespace Quor
