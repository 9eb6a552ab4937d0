/*
 * Rents a beam for each shot of a volley, aims it, and stretches it once it has been placed. Both
 * a timer and the beam's own end report the volley finished, so a long beam does not hold the unit
 * up.
 */
#include "battle/ai/attacks/ai_unit_attack_laser.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

void AIUnitAttackLaser::FireVolley(const Volley& volley) {
    // Read once and captured by value, so all beams of the volley share one starting point.
    const Vector3 launch = GetLaunchWorldPosition(_aiUnit, _weapon);
    ShootBullet([this, volley, launch] { return MakeLaser(volley, launch); }, !volley.IsMultiAttack);
    Streams::Timer(FnishAttackTime).Subscribe(this, volley.Finish);
}

Ref<UnitBulletBase> AIUnitAttackLaser::MakeLaser(const Volley& volley, Vector3 launch) {
    const Ref<Node> object = RentBulletModel(launch);
    const auto laser = object->GetComponentInChildren<UnitLaser>(Inactive::Include);
    const float width = ThousandthRateToFloat(_weapon.AmmoScale());
    // The weapon's scale sets only the thickness: 500 gives a beam 0.5 wide and leaves its length
    // factor at 1.
    laser->GetNode()->SetLocalScale({width, width, 1});
    laser->Initialize(_unit, _weapon, CopyBulletInfo(_isBuffInherit));
    laser->SetInstantiateBullet(MakeBulletModelRenter(launch));
    AimBullet(laser, volley);
    laser->DestroyObserble().First().Subscribe(this, [this, finish = volley.Finish] {
        // The qualified name runs the base version, even where a derived class overrides Destroy.
        UnitAttackBase::Destroy();
        finish();
    });
    object->SetActive(true);
    return laser;
}

void AIUnitAttackLaser::OnBulletPlaced(Ref<UnitBulletBase> bullet) {
    bullet.As<UnitLaser>()->Stretch();
}

} // namespace Quor
