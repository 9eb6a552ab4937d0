#pragma once

/// The codes that the values of a buff hold.
namespace Quor::BuffConst {

/// Where the first part of a split shot flies.
enum class SplitForward { UpDirection = 0, ForwardDirection = 1 };

enum class SplitPattern { FourDirectTilt = 0, EightDirect = 1, FourDirect = 2 };

enum class MeteorPattern { AnyTarget = 0, InRange = 1 };

enum class ShotLandingCategory { Random = 0, Pattern = 1 };

enum class ShotLandingPattern { Cross = 0, Rhombus = 1 };

enum class ShotAnimationPattern { Together = 0, Order = 1 };

} // namespace Quor::BuffConst
