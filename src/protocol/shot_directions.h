#pragma once

/// How a weapon's row says where its shots start and where they go.
namespace Quor::LocalGameConstants {

enum class AttackDirection {
    TargetDirection = 0,
    UnderDirection = 1,
    UpDirection = 2,
    RightDirection = 3,
    LeftDirection = 4,
    ForwardDirection = 5,
    RandomDirection = 6,
    Spin = 7,
};

enum class AmmoPopup { Normal = 0, NormalPopup = 1, ScatterPopup = 2 };

enum class AmmoPopupDirection { Target = 0, Self = 1, Random = 2 };

} // namespace Quor::LocalGameConstants
