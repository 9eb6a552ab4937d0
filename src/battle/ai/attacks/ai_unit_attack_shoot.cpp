/*
 * Turns a volley into bullets. FireVolley gives ShootBullet a factory instead of a bullet; the
 * factory calls MakeBullet, which rents and initializes a model, lets PlaceBullet set its place
 * and direction, and switches it on last. Orbits other than straight and parabola shoot nothing
 * here and only schedule the finish. The lobbing variant shares MakeBullet, but makes a single
 * ShootBullet call and finishes without the delay.
 */
#include "battle/ai/attacks/ai_unit_attack_shoot.h"

#include "battle/ai/ai_unit_base.h"
#include "battle/bullets/bullet_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"
#include "protocol/schema/buff_effect_id.h"
#include "protocol/shot_directions.h"
#include "protocol/weapon_const.h"

namespace Quor {

using LocalGameConstants::AmmoPopup;
using LocalGameConstants::AmmoPopupDirection;

Ref<Node> AIUnitAttackShoot::FindTargetOutOfReach() {
    // Before the shot, an empty reach ends the attack; once _isShoot is set, IsAttack keeps its
    // value and the volley can go on.
    IsAttack = IsAttack && _isShoot;
    return nullptr;
}

void AIUnitAttackShoot::UpdateAim() {
    AIUnitAttackAimed::UpdateAim();
    if (_isShoot && TurnsWhileFiring()) {
        UpdateHeading();
    }
}

bool AIUnitAttackShoot::TurnsWhileFiring() const {
    return BuffValues::Barrage(*_bulletInfo->GetBuff(BuffEffectId::Barrage)).KeepsAiming();
}

void AIUnitAttackShoot::FireVolley(const Volley& volley) {
    // Finish is copied, because the timer fires after this call has returned and the volley
    // reference may be gone by then.
    const auto finishSoon = [this, finish = volley.Finish] {
        const float delay = MasterUtility::GetConstRate("enemy_attack_finish_delay");
        Streams::Timer(delay).Subscribe(this, finish);
    };
    const auto orbit = _weapon.Orbit();
    if (orbit != WeaponConst::Orbit::Straight && orbit != WeaponConst::Orbit::Parabola) {
        finishSoon();
        return;
    }
    // From 2 on, the pop-up code is also the number of volleys.
    for (int i = 0; i < std::max(_weapon.AmmoPopup(), 1); ++i) {
        // A pop-up code of 3 makes three calls, while 0 and 1 both make one. Each factory holds
        // its own copy of the volley.
        ShootBullet([this, volley] { return MakeBullet(volley); }, !volley.IsMultiAttack, finishSoon);
    }
}

Ref<UnitBulletBase> AIUnitAttackShoot::MakeBullet(const Volley& volley) const {
    if (!volley.Target) {
        return nullptr;
    }
    const Vector3 launch = GetLaunchWorldPosition(_aiUnit, _weapon);
    const Ref<Node> object = RentBulletModel(launch);
    if (_weapon.AmmoScale() > 0) {
        object->SetLocalScale(Vector3::One * ThousandthRateToFloat(_weapon.AmmoScale()));
    }
    const auto bullet = object->GetComponentInChildren<UnitBulletBase>(Inactive::Include);
    bullet->Initialize(_unit, _weapon, CopyBulletInfo(_isBuffInherit));
    PlaceBullet(bullet, volley);
    bullet->TargetDistance = Distance(volley.Target->Position(), launch);
    if (_weapon.AmmoPopupDir() == AmmoPopupDirection::Self) {
        bullet->SetEndPoint(_transform->Position());
        // This has to follow PlaceBullet, which may have moved the bullet: the distance runs from
        // where it now stands back to the unit.
        bullet->MoveDistance = Distance(object->Position(), _transform->Position());
    }
    object->SetActive(true);
    return bullet;
}

void AIUnitAttackShoot::PlaceBullet(Ref<UnitBulletBase> bullet, const Volley& volley) const {
    if (_weapon.AmmoPopup() == static_cast<int>(AmmoPopup::Normal)) {
        AimBullet(bullet, volley);
        return;
    }
    const Vector3 target = volley.Target->Position();
    const Ref<Node> object = bullet->GetNode();
    // Only x and z come from the pop-up point; the bullet keeps the height it had.
    object->SetPosition(bullet->GetBulletPopupPosition(target).WithY(object->Position().y));
    bullet->SetMoveDirection(bullet->GetPopupShotDirection(target));
    bullet->LookAtMoveDirection();
}

void AIUnitAttackParabolaShoot::StartAttack() {
    // The timer is carried across the base start, so time already waited still counts.
    const float waited = _fireIntervalTimer;
    AIUnitAttackShoot::StartAttack();
    _fireIntervalTimer = waited;
}

void AIUnitAttackParabolaShoot::FireVolley(const Volley& volley) {
    ShootBullet([this, volley] { return MakeBullet(volley); }, !volley.IsMultiAttack);
    volley.Finish();
}

} // namespace Quor
