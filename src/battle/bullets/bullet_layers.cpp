/*
 * Turns layer names into the bit masks that bullets test against, and picks the mask or shield tag
 * that belongs to a side.
 */
#include "battle/bullets/bullet_layers.h"

#include "engine/scene/node.h"

namespace Quor {

const BulletLayers& BulletLayers::Get() {
    // Built at the first call and then kept. The entries must stay in the order of the fields in
    // the header, as designated initialisers require.
    static const BulletLayers layers{
        .Player = Layers::Mask({BattleLayers::Player}),
        .Enemies = Layers::Mask({BattleLayers::Enemy, BattleLayers::EnemyPhysicalFix}),
        .Familiar = Layers::Mask({BattleLayers::Familiar}),
        .PlayerBullet = Layers::Mask({BattleLayers::PlayerBullet}),
        .EnemyBullet = Layers::Mask({BattleLayers::EnemyBullet}),
        .Wall = Layers::Mask({BattleLayers::Wall}),
        .Obstacle = Layers::Mask({BattleLayers::Obstacle}),
        .ShieldCircle = Layers::Mask({"ShieldCircle"}),
        .FamiliarBarrier = Layers::Mask({"FamiliarBarrier"}),
    };
    return layers;
}

LayerMask BulletLayers::UnitsOf(UnitType type) const {
    switch (type) {
    case UnitType::Player:
        return Player;
    case UnitType::Enemy:
        return Enemies;
    case UnitType::Familiar:
        return Familiar;
    }
    // For a value outside the enum: an empty mask, in which Contains finds no layer.
    return 0;
}

std::string_view BulletTags::ShieldOf(UnitType type) {
    switch (type) {
    case UnitType::Player:
        return "PlayerShield";
    case UnitType::Enemy:
        return "EnemyShield";
    case UnitType::Familiar:
        return "FamiliarShield";
    }
    return {};
}

} // namespace Quor
