#pragma once

#include "battle/flow/battle_types.h"
#include "engine/math/vector.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"

#include <optional>
#include <vector>

namespace Quor {

class CapsuleCollider;

/// The upright capsule in which a unit moves, measured once, and the layers that stop it.
class CapsuleColliderInfo {
public:
    CapsuleColliderInfo() = default;
    /// `collider` may be empty.
    CapsuleColliderInfo(Ref<CapsuleCollider> collider, float scale, UnitType unitType, bool isFly, bool isPhysicalFix);

    /// The walker buffs open water and obstacles to the unit.
    void AddBuff(int buffEffectId);
    void RemoveBuff(int buffEffectId);
    void ResetBuff();

    /// A flag that is given counts instead of the buff, so that a unit can still walk off what it stands on.
    void ExpelUpdateObstacleLayerMask(std::optional<bool> isWaterWalker, std::optional<bool> isWallWalker);

    /// Of the unit's own collider; 0 without one.
    int InstanceId = 0;
    float Scale = 1;
    float Radius = 0;
    /// From the unit to the capsule's middle, and to the centres of its upper and lower end.
    Vector3 Center;
    Vector3 PosBase1;
    Vector3 PosBase2;
    LayerMask ObstacleLayerMask = 0;
    UnitType Type = UnitType::Player;
    bool IsFly = false;
    bool IsPhysicalFix = false;

private:
    void UpdateObstacleLayerMask(std::optional<bool> isWaterWalker = {}, std::optional<bool> isWallWalker = {});
    bool HasBuff(int buffEffectId) const;
    LayerMask TerrainLayers(bool isWaterWalker, bool isWallWalker) const;
    LayerMask UnitLayers() const;

    std::vector<int> _activeBuffEffectIds;
};

namespace CapsuleColliderExtension {

/// The capsule's axis, turned as `node` is if one is given. Up for a missing collider.
Vector3 GetVectorDirection(Ref<CapsuleCollider> collider);
Vector3 GetVectorDirection(Ref<CapsuleCollider> collider, Ref<Node> node);

} // namespace CapsuleColliderExtension
} // namespace Quor
