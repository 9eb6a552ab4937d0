#pragma once

#include "protocol/master_const.h"

#include <string_view>

// The layers, tags and enumerations that all parts of the battle share.

namespace Quor {

/// The side that a unit fights on.
enum class UnitType { Player = 0, Enemy = 1, Familiar = 2 };

using MasterConst::BossAppearEffectType;

/// The names of the physics layers. Which of them meet is laid down in `battle/contacts.xml`.
namespace BattleLayers {
constexpr std::string_view Player = "Player";
constexpr std::string_view Enemy = "Enemy";
constexpr std::string_view EnemyPhysicalFix = "EnemyPhysicalFix";
constexpr std::string_view Familiar = "Familiar";
constexpr std::string_view PlayerBullet = "PlayerBullet";
constexpr std::string_view EnemyBullet = "EnemyBullet";
constexpr std::string_view Wall = "Wall";
constexpr std::string_view Obstacle = "Obstacle";
constexpr std::string_view Water = "Water";
constexpr std::string_view SpecialObstacle = "SpecialObstacle";
} // namespace BattleLayers

/// The tags by which targets are found and contacts are told apart.
namespace BattleTags {
constexpr std::string_view Player = "Player";
constexpr std::string_view Enemy = "Enemy";
constexpr std::string_view Familiar = "Familiar";
constexpr std::string_view Wall = "Wall";
constexpr std::string_view Obstacle = "Obstacle";
constexpr std::string_view Water = "Water";
constexpr std::string_view SpecialObstacleFloor = "SpecialObstacleFloor";
constexpr std::string_view SpecialObstacleSaw = "SpecialObstacleSaw";
} // namespace BattleTags

/// The edges of a map that is centred on the origin: z for `Top` and `Bottom`, x for the sides.
struct MapEdges {
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
    float Left = 0;
};

} // namespace Quor
