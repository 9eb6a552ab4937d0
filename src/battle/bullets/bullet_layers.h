#pragma once

#include "battle/flow/battle_types.h"
#include "engine/physics/physics.h"

#include <string_view>

namespace Quor {

/// The layers that bullets ask about, looked up once.
struct BulletLayers {
    static const BulletLayers& Get();
    static bool Contains(LayerMask mask, int layer) { return ((mask >> layer) & 1U) != 0; }

    /// Where the units of a side stand.
    LayerMask UnitsOf(UnitType type) const;
    /// Where the bullets of a side fly.
    LayerMask BulletsOf(UnitType type) const { return type == UnitType::Enemy ? EnemyBullet : PlayerBullet; }

    LayerMask Player;
    LayerMask Enemies;
    LayerMask Familiar;
    LayerMask PlayerBullet;
    LayerMask EnemyBullet;
    LayerMask Wall;
    LayerMask Obstacle;
    LayerMask ShieldCircle;
    LayerMask FamiliarBarrier;
};

/// The tags that only bullets compare.
namespace BulletTags {

constexpr std::string_view FamiliarBarrier = "FamiliarBarrier";

/// Of the shield circles of a side.
std::string_view ShieldOf(UnitType type);

} // namespace BulletTags

} // namespace Quor
