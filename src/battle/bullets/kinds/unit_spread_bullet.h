#pragma once

#include "battle/bullets/unit_bullet_base.h"

#include <array>

namespace Quor {

class CapsuleCollider;

/// A bar between two end pieces that widens as it flies.
class UnitSpreadBullet final : public UnitBulletBase {
public:
    /// Sets it up with the unit's own weapon, and activates it.
    Task<> InitializeBullet(Ref<UnitBase> unit, Shared<BulletInfo> info);

private:
    void Update() override;
    void OnDispose() override;
    void ProcCollision(Ref<Node> otherObj, Vector3 normal) override;
    void OnHitShield() override { HidePieces(); }
    Task<Ref<Node>> RentPiece(std::string name, Vector3 scale);
    void SetWidth(float width);
    void HidePieces();

    bool _isInitialized = false;
    Ref<CapsuleCollider> _collider;
    Ref<Node> _connectObject;
    std::array<Ref<Node>, 2> _bulletObject;
    float _updateTime = 0;
    float _widthPerSecond = 0;
    float _maxWidth = 0;
    float _spinRate = 0;
};

} // namespace Quor
