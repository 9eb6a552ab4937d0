/*
 * Answers questions about space in battle: which units are near or inside a swing, what blocks a
 * moving capsule and where the map ends. Target searches start from a tag, drop what may not be
 * attacked and compare squared distances, which saves the square roots. Obstacle checks build a
 * capsule at the position, combine a layer mask and ask the physics engine.
 * GetObstacleCheckedPosition builds on these to stop a move at a wall or slide along it. Nothing
 * here changes the battle's state.
 */
#include "battle/flow/battle_manager.h"

#include "base/numeric.h"
#include "battle/bullets/damage/melee_info.h"
#include "battle/map/map_manager.h"
#include "battle/units/capsule_collider_info.h"
#include "battle/units/player_unit.h"
#include "engine/physics/collider.h"
#include "framework/utility/math_utility.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Quor {

namespace {

/// The gap that a unit keeps to what stops it.
constexpr float ObstacleGap = 0.001F;
// Layer masks hold one bit per layer in 32 bits.
constexpr int LayerCount = 32;

/// A unit that may be attacked, and its squared distance from where the search began.
struct Target {
    Ref<Node> Object;
    float DistanceSquared = 0;
};

/// Empty if it is no unit, or one that may not be attacked.
Ref<UnitBase> AttackableUnitOf(const Node& object) {
    const Ref<UnitBase> unit = object.GetComponent<UnitBase>();
    return unit && unit->CanAttackTarget() ? unit : nullptr;
}

// The two base points are offsets from the unit's position, so one collider description serves for
// any place.
Shape CapsuleAt(Vector3 position, const CapsuleColliderInfo& colInfo) {
    return Shape::Capsule(position + colInfo.PosBase1, position + colInfo.PosBase2, colInfo.Radius);
}

/// Along a wall that follows an axis, a move keeps its part along that axis; along any other, its whole length.
float SlideLength(Vector3 move, Vector3 normal) {
    // A normal along z means a wall running along x. For a move of (3, 0, 4) such a wall gives 3,
    // a wall along z gives 4, and a slanted one gives the full 5.
    if (Approximately(std::abs(normal.z), 1)) {
        return std::abs(move.x);
    }
    return Approximately(std::abs(normal.x), 1) ? std::abs(move.z) : move.Length();
}

} // namespace

int BattleManager::GetLayer(std::string_view layerName) {
    return Layers::Index(layerName);
}

const std::vector<int>& BattleManager::GetUnitLayerList(UnitType unitType) {
    // Built on the first call and then shared, which is why a reference can be returned. A type
    // without an entry makes at() throw.
    static const std::map<UnitType, std::vector<int>> layersByType{
        {UnitType::Player, {GetLayer(BattleLayers::Player)}},
        {UnitType::Enemy, {GetLayer(BattleLayers::Enemy), GetLayer(BattleLayers::EnemyPhysicalFix)}},
        {UnitType::Familiar, {GetLayer(BattleLayers::Familiar)}},
    };
    return layersByType.at(unitType);
}

// Player and familiar share one tag, so a search for either type looks through the same objects.
std::string_view BattleManager::GetTargetTag(UnitType targetType) {
    switch (targetType) {
    case UnitType::Player:
    case UnitType::Familiar:
        return BattleTags::Player;
    case UnitType::Enemy:
        return BattleTags::Enemy;
    }
    return {};
}

LayerMask BattleManager::GetObstacleLayerMask(bool isFly) {
    static const LayerMask inTheAir = Layers::Mask({BattleLayers::Wall});
    // A flying unit is stopped by walls alone, while one on the ground is also held by obstacles
    // and water.
    static const LayerMask onTheGround = inTheAir | Layers::Mask({BattleLayers::Obstacle, BattleLayers::Water});
    return isFly ? inTheAir : onTheGround;
}

LayerMask BattleManager::GetObstacleLayerMask(const CapsuleColliderInfo& colInfo, LayerMask overrideLayerMask,
                                              const std::vector<int>& addLayerList) {
    // An override of zero means none was given, and the capsule's own mask applies. Added layers
    // join whichever mask was taken.
    LayerMask mask = overrideLayerMask != 0 ? overrideLayerMask : colInfo.ObstacleLayerMask;
    for (const int layer : addLayerList) {
        // The remainder keeps the shift below 32, beyond which it would be undefined. A layer of
        // 35 sets bit 3, and -1 sets bit 31.
        mask |= 1U << (static_cast<unsigned>(layer) % LayerCount);
    }
    return mask;
}

Ref<Node> BattleManager::GetNearestTarget(UnitType targetType, Vector3 startPoint,
                                          std::span<const int> passInstanceIds) {
    // Starting at infinity lets the first valid object win. If none is valid, Object stays empty
    // and so does the result.
    Target nearest{.DistanceSquared = std::numeric_limits<float>::infinity()};
    for (const Ref<Node>& object : FindNodesWithTag(GetTargetTag(targetType))) {
        // A distance of zero is left out, which keeps a unit that searches from its own position
        // from finding itself. On a tie the first one found stays.
        const float distanceSquared = (object->Position() - startPoint).LengthSquared();
        // Hardly any is nearer than all before it, so this comes before the dearer questions.
        const bool isNearer = distanceSquared > 0 && distanceSquared < nearest.DistanceSquared;
        if (isNearer && std::ranges::count(passInstanceIds, object->InstanceId()) == 0 && AttackableUnitOf(*object)) {
            nearest = {object, distanceSquared};
        }
    }
    return nearest.Object;
}

std::vector<Ref<Node>> BattleManager::GetNearOrderTargets(UnitType targetType, Vector3 startPoint, float activeRange) {
    std::vector<Target> targets;
    for (const Ref<Node>& object : FindNodesWithTag(GetTargetTag(targetType))) {
        const float distanceSquared = (object->Position() - startPoint).LengthSquared();
        // A range of 0 means no limit. Otherwise the limit is squared too: a range of 5 accepts
        // squared distances up to 25.
        const bool isInRange = activeRange == 0 || distanceSquared <= activeRange * activeRange;
        if (distanceSquared > 0 && isInRange && AttackableUnitOf(*object)) {
            targets.push_back({object, distanceSquared});
        }
    }
    // Stable, so objects at equal distance keep the order in which they were found.
    std::ranges::stable_sort(targets, {}, &Target::DistanceSquared);
    std::vector<Ref<Node>> objects;
    std::ranges::transform(targets, std::back_inserter(objects), &Target::Object);
    return objects;
}

std::vector<Ref<UnitBase>> BattleManager::GetMeleeAttackTargetList(Ref<PlayerUnit> attacker, Ref<Node> targetObj) {
    std::vector<Ref<UnitBase>> covered;
    if (!attacker || !targetObj) {
        return covered;
    }
    const Vector3 origin = attacker->GetNode()->Position();
    // The swing is centred on the line to targetObj, not on the way the attacker faces.
    const float frontDeg = MathUtility::GetDegreeByXZ(origin, targetObj->Position());
    const MeleeInfo& swing = *attacker->MeleeInfo;
    for (const Ref<Node>& object : FindNodesWithTag(GetTargetTag(attacker->TargetType))) {
        const Ref<UnitBase> unit = AttackableUnitOf(*object);
        const Vector3 position = object->Position();
        // The unit check must come first, since HitRadius is read through it. The unit's radius
        // goes into both tests, so its body counts and not just its centre.
        if (unit && MathUtility::IsHitDistance(origin, swing.AttackRange, position, unit->HitRadius) &&
            MathUtility::IsInSectorByXZ(frontDeg, origin, swing.AttackRange, swing.Angle, position, unit->HitRadius)) {
            covered.push_back(unit);
        }
    }
    return covered;
}

bool BattleManager::HasMeleeAttackTarget(Ref<PlayerUnit> attacker, Ref<Node> targetObj) {
    return !GetMeleeAttackTargetList(attacker, targetObj).empty();
}

std::vector<Ref<Collider>> BattleManager::GetOverlapObstacleColliders(Vector3 pos, const CapsuleColliderInfo& colInfo,
                                                                      const std::vector<int>& addLayerList) {
    // Passing 0 as the override selects the capsule's own obstacle mask.
    return Physics::Overlap(CapsuleAt(pos, colInfo), GetObstacleLayerMask(colInfo, 0, addLayerList));
}

bool BattleManager::IsOverlapObstacle(Vector3 pos, const CapsuleColliderInfo& colInfo,
                                      const std::vector<int>& addLayerList) {
    // The unit's own collider may be among the overlaps and must not count as an obstacle to
    // itself.
    const auto isOther = [&](const Ref<Collider>& collider) { return collider->InstanceId() != colInfo.InstanceId; };
    return std::ranges::any_of(GetOverlapObstacleColliders(pos, colInfo, addLayerList), isOther);
}

// Writes hit on each call, also on a miss, so the caller must not keep an earlier result in it.
bool BattleManager::IsHitObstacle(Vector3 from, Vector3 to, const CapsuleColliderInfo& colInfo, CastHit& hit,
                                  LayerMask overrideLayerMask, const std::vector<int>& addLayerList) {
    const LayerMask mask = GetObstacleLayerMask(colInfo, overrideLayerMask, addLayerList);
    hit = Physics::Cast(CapsuleAt(from, colInfo), to - from, Distance(from, to), mask);
    return static_cast<bool>(hit);
}

// Returns where a move may end: the goal if the way is free, a point just before the obstacle if
// there is room, else a point reached by sliding along it.
Vector3 BattleManager::GetObstacleCheckedPosition(Vector3 from, Vector3 to, const CapsuleColliderInfo& colInfo,
                                                  bool canRecursive, LayerMask overrideLayerMask,
                                                  const std::vector<int>& addLayerList) {
    CastHit hit;
    if (!IsHitObstacle(from, to, colInfo, hit, overrideLayerMask, addLayerList)) {
        return to;
    }
    // Height is dropped, so a move that is stopped or turned aside stays at the starting height.
    const Vector3 move = (to - from).WithY(0);
    // A hit at distance 2 allows 1.999. Below about 0.002 the unit counts as touching the wall,
    // and sliding is tried instead.
    if (const float free = hit.Distance - ObstacleGap; free >= ObstacleGap) {
        return from + move.Normalized() * free;
    }
    // The slide calls this method with canRecursive false, so in a corner the second wall stops
    // the unit and the recursion ends.
    if (!canRecursive) {
        return from;
    }
    // Takes away the part that points into the wall. A move of (3, 0, 4) against a normal of (0,
    // 0, -1) leaves (3, 0, 0), so the direction is (1, 0, 0) and the slide is 3 long.
    const Vector3 alongWall = (move - hit.Normal * Dot(hit.Normal, move)).WithY(0).Normalized();
    return GetObstacleCheckedPosition(from, from + alongWall * SlideLength(to - from, hit.Normal), colInfo, false);
}

CastHit BattleManager::CheckInvadeObstaclePosition(Vector3 from, Vector3 direction, const CapsuleColliderInfo& colInfo,
                                                   LayerMask overrideLayerMask) {
    // The ray is only as long as the capsule's radius, so it finds obstacles that reach into the
    // body's space from that point.
    return Physics::Raycast(from, direction, colInfo.Radius, GetObstacleLayerMask(colInfo, overrideLayerMask));
}

// The map is centred on the origin, so a size of 20 by 30 gives 10 to the right, 15 to the top and
// their negatives opposite.
MapEdges BattleManager::GetMapSizePosition() {
    const auto half = MapManager::Instance()->MapSize() / 2;
    return {.Top = half.y, .Right = half.x, .Bottom = -half.y, .Left = -half.x};
}

} // namespace Quor
