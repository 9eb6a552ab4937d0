/*
 * Measures a unit's capsule once and keeps the mask of layers that block it up to date. A change
 * of buffs rebuilds the whole mask instead of switching single bits, joining a terrain part, which
 * depends on the walker buffs and flight, with a unit part, which depends on the unit's type and
 * whether it is physically fixed.
 */
#include "battle/units/capsule_collider_info.h"

#include "battle/flow/battle_manager.h"
#include "engine/physics/collider.h"
#include "protocol/schema/buff_effect_id.h"

#include <algorithm>

namespace Quor {

CapsuleColliderInfo::CapsuleColliderInfo(Ref<CapsuleCollider> collider, float scale, UnitType unitType, bool isFly,
                                         bool isPhysicalFix)
    : Scale(scale), Type(unitType), IsFly(isFly), IsPhysicalFix(isPhysicalFix) {
    // Comes before the early return so that a unit without a collider still gets its mask.
    UpdateObstacleLayerMask();
    if (!collider) {
        return;
    }
    InstanceId = collider->InstanceId();
    Radius = collider->Radius() * scale;
    Center = collider->Center() * scale;
    // The end centres lie one radius inside the tips. A height of 2 and a radius of 0.5 at scale 2
    // become 4 and 1, so the centres are 4 / 2 - 1 = 1 above and below the middle.
    const Vector3 toUpperEnd = Vector3::Up * (collider->Height() * scale / 2 - Radius);
    PosBase1 = Center + toUpperEnd;
    PosBase2 = Center - toUpperEnd;
}

void CapsuleColliderInfo::AddBuff(int buffEffectId) {
    // An id is kept once, so a single RemoveBuff ends it however often it was added.
    if (!HasBuff(buffEffectId)) {
        _activeBuffEffectIds.push_back(buffEffectId);
    }
    UpdateObstacleLayerMask();
}

void CapsuleColliderInfo::RemoveBuff(int buffEffectId) {
    std::erase(_activeBuffEffectIds, buffEffectId);
    UpdateObstacleLayerMask();
}

void CapsuleColliderInfo::ResetBuff() {
    _activeBuffEffectIds.clear();
    UpdateObstacleLayerMask();
}

void CapsuleColliderInfo::ExpelUpdateObstacleLayerMask(std::optional<bool> isWaterWalker,
                                                       std::optional<bool> isWallWalker) {
    // The given flags are not stored; the next buff change builds the mask from the buffs alone.
    UpdateObstacleLayerMask(isWaterWalker, isWallWalker);
}

void CapsuleColliderInfo::UpdateObstacleLayerMask(std::optional<bool> isWaterWalker, std::optional<bool> isWallWalker) {
    // A given false also counts, and closes water to a unit whose buff would open it.
    const bool crossesWater = isWaterWalker.value_or(HasBuff(BuffEffectId::WaterWalker));
    const bool crossesObstacles = isWallWalker.value_or(HasBuff(BuffEffectId::WallWalker));
    ObstacleLayerMask = TerrainLayers(crossesWater, crossesObstacles) | UnitLayers();
}

bool CapsuleColliderInfo::HasBuff(int buffEffectId) const {
    return std::ranges::find(_activeBuffEffectIds, buffEffectId) != _activeBuffEffectIds.end();
}

LayerMask CapsuleColliderInfo::TerrainLayers(bool isWaterWalker, bool isWallWalker) const {
    if (isWaterWalker && isWallWalker) {
        return Layers::Mask({BattleLayers::Wall});
    }
    if (isWaterWalker || isWallWalker) {
        // With one walker buff the other kind of terrain still blocks: a water walker is stopped
        // by obstacles, a wall walker by water. Walls block in either case, and flight plays no
        // part here.
        return Layers::Mask({BattleLayers::Wall, isWaterWalker ? BattleLayers::Obstacle : BattleLayers::Water});
    }
    return BattleManager::GetObstacleLayerMask(IsFly);
}

LayerMask CapsuleColliderInfo::UnitLayers() const {
    // Units other than enemies are stopped by fixed enemies. An enemy is stopped by players and
    // familiars only if it is fixed itself.
    if (Type != UnitType::Enemy) {
        return Layers::Mask({BattleLayers::EnemyPhysicalFix});
    }
    return IsPhysicalFix ? Layers::Mask({BattleLayers::Player, BattleLayers::Familiar}) : 0;
}

Vector3 CapsuleColliderExtension::GetVectorDirection(Ref<CapsuleCollider> collider) {
    return collider ? collider->LocalAxis() : Vector3::Up;
}

Vector3 CapsuleColliderExtension::GetVectorDirection(Ref<CapsuleCollider> collider, Ref<Node> node) {
    return collider && node ? node->Rotation() * collider->LocalAxis() : Vector3::Up;
}

} // namespace Quor
