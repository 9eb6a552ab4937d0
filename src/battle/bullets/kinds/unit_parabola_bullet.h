#pragma once

#include "battle/bullets/unit_bullet_base.h"

namespace Quor {

/// A lob. It lands `TargetDistance` ahead of `DefaultPosition`, where it may hit a whole area.
class UnitParabolaBullet final : public UnitBulletBase {
public:
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    Vector3 TargetPos() const { return DefaultPosition + _moveDirection * TargetDistance; }

private:
    void Update() override;
    void ProcCollision(Ref<Node> otherObj, Vector3 normal) override;

    bool IsFlying() const { return IsLive() && !_isShieldHit && !_isLanding; }
    void CheckMove(float step);
    Vector3 AdvanceOnArc(float step);
    void OnLanding(bool isWingman);
    void HitLandingArea(float diameter);
    void HitAndEnd(Ref<Node> target);

    /// The distance flown along the arc.
    float _arc = 0;
    float _maxHeight = 0;
    /// The height above the launch point.
    float _offsetY = 0;
    float _radius = 0;
};

} // namespace Quor
