/*
 * Runs a zone that hurts its targets on separate timers. Entering the collider starts a repeating
 * timer for that target, whose ticks call Hurt, and leaving stops it. The zone ends after the
 * weapon's attack time or when the battle is interrupted, and OnDispose then stops the timers that
 * are left.
 */
#include "battle/bullets/kinds/unit_area_damage.h"

#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/effects.h"

namespace Quor {

REGISTER_COMPONENT(UnitAreaDamage);

void UnitAreaDamage::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    UnitBulletBase::Initialize(unit, weapon, std::move(info));
    SetColliderEnabled(true);
    DelayStopCollisionAndDestroy(ThousandthRateToFloat(weapon.AttackTime()));
}

Task<> UnitAreaDamage::InitializeAfterAttackBullet(Ref<UnitBase> unit, MasterData::Weapon weapon,
                                                   Shared<BulletInfo> info) {
    // The collider is on and the lifetime is counting from here, although the look may still be
    // loading below.
    Initialize(unit, MasterUtility::GetWeapon(weapon.ChainToWeapon()), std::move(info));
    GetNode()->SetLocalScale(Vector3::One * ThousandthRateToFloat(_weapon.DamageRange()));
    SetSphereRadius(UnitSphereRadius);
    ReturnPart(_bulletObject);
    _bulletObject = co_await RentPart(MasterUtility::GetEffect(_weapon.EffectAoe()).PrefabName());
    SetShown(_bulletObject, true);
    // A zone that cannot be seen does not hurt.
    SetColliderEnabled(static_cast<bool>(_bulletObject));
}

void UnitAreaDamage::Update() {
    if (IsLive() && IsBattleInterrupted()) {
        Destroy();
    }
}

void UnitAreaDamage::OnTriggerEnter(Ref<Collider> other) {
    // A collider that already has a timer is passed over, so a repeated enter does not double its
    // damage.
    if (!IsLive() || !IsTarget(*other->GetNode()) || _damageTimers.contains(other)) {
        return;
    }
    const float interval = ThousandthRateToFloat(_weapon.DamageInterval());
    _damageTimers[other] = Streams::Interval(interval).Subscribe(this, [this, other] { Hurt(other); });
}

// A target that is ignored at this tick keeps its timer and is tried again at the next one.
void UnitAreaDamage::Hurt(Ref<Collider> target) {
    // A collider that is switched off leaves without an exit.
    if (!IsActiveAndEnabled() || !target || !target->IsActiveAndEnabled()) {
        StopHurting(target);
    } else if (!IsIgnore(*target->GetNode())) {
        Damage(target->GetNode(), false, false);
        CheckBuffWhenDamaged(target->GetNode());
    }
}

void UnitAreaDamage::StopHurting(Ref<Collider> target) {
    // A collider without a timer, such as one that was never a target, gives an empty handle and
    // nothing happens.
    if (const auto timer = _damageTimers.extract(target)) {
        timer.mapped().Dispose();
    }
}

void UnitAreaDamage::OnDispose() {
    _destroySubject.Send();
    _destroySubject.ClearSubscribers();
    ReturnPart(_bulletObject);
    // The map is emptied first, so the loop runs over its own copy while the timers are disposed.
    for (const auto& [target, timer] : std::exchange(_damageTimers, {})) {
        timer.Dispose();
    }
}

} // namespace Quor
