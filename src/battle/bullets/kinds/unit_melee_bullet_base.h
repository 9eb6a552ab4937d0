#pragma once

#include "battle/bullets/unit_bullet_base.h"
#include "engine/physics/contacts.h"

namespace Quor {

/// An enemy's swing: a sphere around it that hits the player within a fan. One object serves every swing.
class UnitMeleeBulletBase final : public UnitBulletBase, public ContactListener {
public:
    Task<> InitializeMelee(Ref<UnitBase> unit, Shared<BulletInfo> info);
    void Play();
    void Stop();
    bool IsPlay() const { return _isPlay; }

    /// Whether the body stands in the swing's fan.
    bool CollisionCheck(Ref<Collider> body) const;
    /// Whether a body of that radius at `offset` from the apex lies in the fan or reaches into it.
    static bool DamageFanCheck(Vector3 offset, Vector3 facing, float fanAngle, std::optional<float> radius);

private:
    void Update() override;
    void OnDispose() override;
    void OnTriggerEnter(Ref<Collider> other) override;
    Task<> LoadAttackEffect();

    Ref<Node> _melleAttackEffectObject;
    Ref<Particles> _meleeAttackEffectParticleSystem;
    bool _isPlay = false;
    float _attackTime = 0;
};

} // namespace Quor
