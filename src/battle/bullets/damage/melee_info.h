#pragma once

#include "protocol/schema/weapons.h"

namespace Quor {

/// The close-combat weapon of an agent's equipment.
struct MeleeInfo {
    bool HasAttack = false;
    MasterData::Weapon Weapon;
    /// The width of the swing, in degrees.
    float Angle = 0;
    float AttackRange = 0;
};

} // namespace Quor
