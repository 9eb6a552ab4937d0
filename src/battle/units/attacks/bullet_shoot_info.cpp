/*
 * Lets a bullet make an attack of its own: Initialize binds the unit, its present weapon and the
 * shot record, and ShootBullet passes them through the shared Fire path.
 */
#include "battle/units/attacks/bullet_shoot_info.h"

#include "battle/bullets/unit_bullet_base.h"
#include "battle/units/unit_base.h"

namespace Quor {

void BulletShootInfo::Initialize(Ref<UnitBase> unit, Shared<BulletInfo> bulletInfo) {
    _unit = unit;
    _weapon = unit->Weapon;
    _bulletInfo = std::move(bulletInfo);
    IsStopAttack = false;
}

void BulletShootInfo::ShootBullet(const BulletFactory& makeBullet, const std::function<void()>& onPreFinish) {
    // Fire would run the callback in a barrage as well, so it is withheld here.
    Fire(makeBullet, IsBarrage() ? nullptr : onPreFinish);
}

Ref<UnitBulletBase> BulletShootInfo::MakeDegShot(int deg, const BulletFactory& makeBullet) {
    const Ref<UnitBulletBase> bullet = VolleyShooter::MakeDegShot(deg, makeBullet);
    if (bullet) {
        bullet->LookAtMoveDirection();
    }
    return bullet;
}

} // namespace Quor
