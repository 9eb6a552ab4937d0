#pragma once

#include "battle/units/attacks/volley_shooter.h"
#include "engine/math/quaternion.h"
#include "engine/reactive/stream.h"

namespace Quor {

class Node;
class UnitBulletEffect;

/// A unit's attack with one weapon: its shot record, its volleys and the effects at the muzzle.
class UnitAttackBase : public VolleyShooter {
public:
    UnitAttackBase();
    ~UnitAttackBase() override;

    /// Binds it to the unit's main weapon.
    virtual void Initialize(Ref<UnitBase> unit, bool isBuffInherit);
    /// Ends the effects that still play.
    virtual void Destroy();
    virtual bool IsAttacking() const { return IsAttack || IsRestMultiAttack; }

    /// Makes a fresh shot record from the unit's buffs.
    virtual void StartAttack();
    void ShootBullet(const BulletFactory& makeBullet, bool isShootEffect,
                     const std::function<void()>& onPreFinish = {});
    bool CanAttackUpdate() const;
    /// Works `BulletFireInterval` out anew.
    void RecalcBuff();

    /// Each moment of a barrage, for weapons whose motion restarts with it.
    Stream<> OnBulletShoot() const { return _bulletShooSubject; }

    Task<> PlayShootEffect(Vector3 position, Quaternion rotation);
    /// Empty when the weapon has no such effect.
    Task<Ref<UnitBulletEffect>> LoadAttackAnimEffect();
    Task<> PlayAttackAnimEffect(Vector3 position, Quaternion rotation);
    /// At the launch point, turned as the unit is.
    void PlayAttackAnimEffect();
    /// False when there was none to hide.
    bool CancelAttackAnimEffect();

    bool IsAttack = false;
    bool IsProcessBeforeAttack = false;
    bool IsRestMultiAttack = false;
    bool IsInSetAttack = false;
    /// Seconds from one attack to the next, with the unit's buffs.
    float BulletFireInterval = 1;

protected:
    /// An id below 1 plays nothing.
    Task<> PlayEffectOnce(int effectId, Vector3 position, Quaternion rotation, std::optional<Vector3> scale);

    /// The unit's node.
    Ref<Node> _transform;
    bool _isCanceledAttack = false;
    bool _isBuffInherit = true;
    float _fireIntervalTimer = 0;
    int _muzzleEffectId = 0;
    int _attackAnimEffectId = 0;

private:
    bool HasFamiliarPatterns() const override;
    bool IsBarrageStopped() const override;
    void OnBarrageShot() override;
    Quaternion MuzzleRotation() const;

    std::vector<Owned<UnitBulletEffect>> _effects;
    std::vector<Owned<UnitBulletEffect>> _attackAnimEffects;
    Ref<UnitBulletEffect> _lastPlayAttackAnimEffect;
    Subject<> _bulletShooSubject;
};

} // namespace Quor
