#pragma once

#include "battle/bullets/unit_bullet_base.h"
#include "engine/physics/contacts.h"

#include <unordered_map>

namespace Quor {

/// A zone on the ground that hurts whoever stands in it, at intervals.
class UnitAreaDamage final : public UnitBulletBase, public ContactListener {
public:
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    /// Makes it the zone of the chain weapon of `weapon`.
    Task<> InitializeAfterAttackBullet(Ref<UnitBase> unit, MasterData::Weapon weapon, Shared<BulletInfo> info);
    /// Sent when the zone is returned. Subscriptions end with that rental.
    Stream<> DestroyObserble() const { return _destroySubject; }

private:
    void Update() override;
    void OnDispose() override;
    void OnTriggerEnter(Ref<Collider> other) override;
    void OnTriggerExit(Ref<Collider> other) override { StopHurting(other); }
    bool IsStoppedByShieldCircle() const override { return false; }
    void Hurt(Ref<Collider> target);
    void StopHurting(Ref<Collider> target);

    Ref<Node> _bulletObject;
    /// The timer of each target inside.
    std::unordered_map<Ref<Collider>, Subscription> _damageTimers;
    Subject<> _destroySubject;
};

} // namespace Quor
