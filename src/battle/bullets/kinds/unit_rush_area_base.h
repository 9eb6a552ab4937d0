#pragma once

#include "battle/bullets/unit_bullet_base.h"
#include "engine/physics/contacts.h"

namespace Quor {

/// The hit sphere of an enemy's charge: it follows the enemy and hurts as its body would.
class UnitRushAreaBase final : public UnitBulletBase, public ContactListener {
public:
    void InitializeRushArea(Ref<UnitBase> unit, Shared<BulletInfo> info);
    /// Opens the area after the weapon's wait.
    void Play();
    /// Closes it, or keeps it from opening.
    void Stop();

private:
    void Update() override { FollowUnit(); }
    void OnDispose() override { Stop(); }
    void OnTriggerEnter(Ref<Collider> other) override;
    void FollowUnit();
    void Open();

    Subscription _opening;
};

} // namespace Quor
