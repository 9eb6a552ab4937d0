/*
 * Turns enemies, hostile shots, marked ground and traps found in the scene into flat patches, and
 * rates a point by how deep it lies in them. The constructor gathers the patches once and At only
 * reads them, so an instance describes the moment it was built, and a later look needs a new one.
 * Heights are dropped from patches and point alike, so distance counts along the ground alone.
 */
#include "tests/scenes/battle_threats.h"

#include "battle/ai/enemy_unit.h"
#include "battle/bullets/kinds/unit_parabola_bullet.h"
#include "battle/bullets/unit_phantom_line.h"
#include "battle/flow/battle_manager.h"
#include "engine/physics/collider.h"
#include "engine/scene/lookup.h"
#include "engine/scene/node.h"

#include <algorithm>

namespace Quor {
namespace {

/// The templates of meteor markers and hostile zones carry it.
constexpr std::string_view MarkedGroundTag = "Danger";

constexpr float EnemyBerth = 1.4F;
constexpr float ShotBerth = 0.8F;
constexpr float BlastBerth = 1.7F;
constexpr float SpikeBerth = 0.8F;
constexpr float SawBerth = 1.4F;
/// How far ahead of itself a shot is noticed.
constexpr float ShotLookAhead = 3.5F;

} // namespace

BattleThreats::BattleThreats() {
    AddEnemies();
    AddShots();
    AddWarnings();
    AddTraps();
}

float BattleThreats::At(Vector3 point) const {
    const Vector3 spot = point.WithY(0);
    float danger = 0;
    for (const Patch& patch : _patches) {
        // The clamp keeps the nearest point on the stretch, so past either end the distance is to
        // that end. Overlaps add up: 1 away from an enemy of scale 1 gives 1.9 - 1 = 0.9, and 0.3
        // from a shot's line another 0.5, together 1.4.
        const Vector3 way = patch.To - patch.From;
        const float along = std::clamp(Dot(spot - patch.From, way.Normalized()), 0.0F, way.Length());
        const Vector3 nearest = patch.From + way.Normalized() * along;
        // Without the floor of 0, distant patches would cancel the danger of near ones.
        danger += std::max(patch.Radius - Distance(spot, nearest), 0.0F);
    }
    return danger;
}

// `way` is an offset from `from`, not an end point.
void BattleThreats::Add(Vector3 from, Vector3 way, float radius) {
    _patches.push_back({from.WithY(0), (from + way).WithY(0), radius});
}

void BattleThreats::AddEnemies() {
    for (const Ref<EnemyUnit>& enemy : FindComponents<EnemyUnit>()) {
        if (!enemy->IsDead()) {
            const Ref<Node> node = enemy->GetNode();
            // Half the scale stands for the body, so bigger enemies get a wider berth.
            Add(node->Position(), {}, EnemyBerth + node->LocalScale().x / 2);
        }
    }
}

void BattleThreats::AddShots() {
    const int hostileLayer = BattleManager::GetLayer(BattleLayers::EnemyBullet);
    for (const Ref<UnitBulletBase>& shot : FindComponents<UnitBulletBase>()) {
        if (shot->GetNode()->Layer() != hostileLayer) {
            continue;
        }
        if (const auto lob = Cast<UnitParabolaBullet>(shot.Get())) {
            // A lobbed shot counts where it will land, not where it is now.
            Add(lob->TargetPos(), {}, BlastBerth);
        } else {
            Add(shot->GetNode()->Position(), shot->MoveDirection() * ShotLookAhead, ShotBerth);
        }
    }
}

void BattleThreats::AddWarnings() {
    for (const Ref<UnitPhantomLine>& line : FindComponents<UnitPhantomLine>()) {
        const Ref<Node> node = line->GetNode();
        Add(node->Position(), node->Forward() * node->LocalScale().z, ShotBerth);
    }
    for (const Ref<Node>& mark : FindNodesWithTag(MarkedGroundTag)) {
        Add(mark->Position(), {}, BlastBerth);
    }
}

void BattleThreats::AddTraps() {
    for (const Ref<Node>& spikes : FindNodesWithTag(BattleTags::SpecialObstacleFloor)) {
        Add(spikes->Position(), {}, SpikeBerth);
    }
    for (const Ref<Node>& saw : FindNodesWithTag(BattleTags::SpecialObstacleSaw)) {
        Add(saw->Position(), {}, SawBerth);
    }
}

} // namespace Quor
