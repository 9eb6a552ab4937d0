/*
 * Holds a strike as three rented parts and one state that decides which of them shows.
 */
#pragma once

#include "battle/bullets/kinds/unit_remote_bullet_base.h"
#include "engine/physics/contacts.h"
#include "protocol/se_type.h"

namespace Quor {

/// Marks a spot, hangs above it, falls and explodes.
class UnitMeteorBullet final : public UnitRemoteBulletBase, public ContactListener {
public:
    // The weapon comes by value, because the task still reads it after its waits, when a reference
    // might no longer hold.
    Task<> InitializeBullet(Ref<UnitBase> unit, MasterData::Weapon weapon, Shared<BulletInfo> info) override;
    void SetTargetPosition(Vector3 position) override;
    void Shoot() override;

private:
    // Non covers both the time before Shoot and the time after disposal.
    enum class BulletShootState { Non, Appearance, Stay, Move, Explosion };

    void Update() override;
    void OnDispose() override;
    void OnTriggerEnter(Ref<Collider> other) override;

    Task<> LoadExplosion();
    void ReturnParts();
    void Enter(BulletShootState state);
    void Fall();
    void BurnOut();

    Ref<Node> _bulletObject;
    Ref<Node> _explosionObject;
    Ref<Particles> _explosionParticleSystem;
    /// The warning on the ground.
    Ref<Node> _phantomSphere;
    BulletShootState _state = BulletShootState::Non;
    // Counts from the entry into the present state, not from Shoot.
    float _updateTime = 0;
    SoundDefine::SEType _explosionCue{};
};

} // namespace Quor
