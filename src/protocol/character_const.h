#pragma once

// The codes that the columns of a character row hold.

namespace Quor {

/// How a unit faces when it appears.
enum class PopupHeading {
    DefaultDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    TargetDirection,
    RandomDirection,
};

/// How it faces while it stands.
enum class StayHeading {
    KeepDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    TargetDirection,
    RandomDirection,
};

/// How it faces while it moves.
enum class MoveHeading { MoveDirection, UnderDirection, UpDirection, RightDirection, LeftDirection, TargetDirection };

/// How it faces while it attacks.
enum class CharacterHeading {
    TargetDirection,
    UnderDirection,
    UpDirection,
    RightDirection,
    LeftDirection,
    RandomDirection,
    Spin,
    KeepDirection,
};

/// What stops at a unit's body.
enum class CharacterPhysicalType { Trigger = 0, Physical = 1, PhysicalFix = 2 };

} // namespace Quor

namespace Quor::AIUnitConst {

enum class MoveType { Path = 0, Jump = 1, Warp = 2, Stay = 3, Dive = 4, Reflect = 5 };

enum class MovePattern { Approach = 0, Leave = 1, Random = 2, Beside = 3, FamiliarBeside = 4 };

} // namespace Quor::AIUnitConst
