#pragma once

#include "battle/bullets/unit_bullet_base.h"

namespace Quor {

/// A bullet that is set up, placed for a point and then released.
class UnitRemoteBulletBase : public UnitBulletBase {
public:
    virtual Task<> InitializeBullet(Ref<UnitBase> unit, MasterData::Weapon weapon, Shared<BulletInfo> info) = 0;
    /// Both are ignored once it is released.
    virtual void SetTargetPosition(Vector3 position) = 0;
    virtual void Shoot() = 0;
    bool IsShoot() const { return _isShoot; }

    /// It has been returned.
    bool IsDestroy = false;

protected:
    bool _isShoot = false;
};

} // namespace Quor
