#pragma once

#include "battle/units/attacks/volley_shooter.h"

namespace Quor {

/// Fires the volleys of an attack that a bullet makes.
class BulletShootInfo final : public VolleyShooter {
public:
    /// Whether a barrage is possible depends on the weapon that `unit` holds now.
    void Initialize(Ref<UnitBase> unit, Shared<BulletInfo> bulletInfo);
    /// A barrage does not call `onPreFinish`.
    void ShootBullet(const BulletFactory& makeBullet, const std::function<void()>& onPreFinish = {});
    Ref<UnitBulletBase> MakeDegShot(int deg, const BulletFactory& makeBullet) override;

    /// Ends a running barrage.
    bool IsStopAttack = false;

private:
    bool IsBarrageStopped() const override { return IsStopAttack || !_unit; }
};

} // namespace Quor
