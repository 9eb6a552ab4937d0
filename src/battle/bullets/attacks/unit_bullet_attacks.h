#pragma once

#include "engine/engine.h"
#include "protocol/schema/weapons.h"

#include <optional>

namespace Quor {

class BuffManager;
class BulletInfo;
class BulletShootInfo;
class UnitBase;
class UnitBulletBase;
class UnitLaser;
class UnitPhantomLine;

/// A weapon that rides on a bullet, with buffs and a shot record of its own. It fires from where the bullet is.
class UnitBulletAttackBase : public Object {
public:
    /// For one rental of the carrying bullet.
    void Initialize(const MasterData::Weapon& weapon, Ref<UnitBulletBase> parent, Ref<UnitBase> unit);
    virtual void StartAttack() = 0;
    /// The carrying bullet is gone: nothing more is fired.
    void ClearReference();
    const MasterData::Weapon& Weapon() const { return _weapon; }

protected:
    void OnDestroy() override { ClearReference(); }
    /// Drops the volleys that are still to come.
    virtual void Stop();
    virtual void OnLaserMade(Ref<UnitLaser> laser) {}
    virtual void OnShotMade(Ref<UnitBulletBase> shot) {}
    /// Whether its shots keep the attack's aim. Otherwise each is aimed as it is made.
    virtual bool IsAimLocked() const { return false; }
    void Aim() { _attackDirection = CurrentAim(); }
    /// Fires a volley, and schedules the further ones of a multi-attack.
    void SetAttack();

    MasterData::Weapon _weapon;
    Ref<UnitBulletBase> _parentBullet;
    Ref<UnitBase> _unitBase;
    Shared<BulletInfo> _bulletInfo;
    Owned<BulletShootInfo> _bulletShootInfo;
    float _bulletWidth = 0;
    Vector3 _attackDirection;

private:
    void InitializeBuffs();
    Task<> InitializeLoadBullet();
    std::optional<Vector3> TargetPosition() const;
    Vector3 CurrentAim() const;
    void FireVolley();
    Ref<UnitBulletBase> CreateBullet();
    void SetUpLaser(Ref<UnitLaser> laser);
    void SetUpShot(UnitBulletBase& bullet, Vector3 launch) const;

    Owned<BuffManager> _buffManager;
    std::string _bulletModelName;
    SubscriptionGroup _followUps;
};

/// Fired again and again while the bullet flies, after warning lines if the weapon asks for them.
class UnitBulletChildAttack final : public UnitBulletAttackBase {
public:
    void StartAttack() override;
    /// Each frame of the carrying bullet.
    void Update();
    void OnHideParentBullet() { Stop(); }
    /// Drops the warning and the volleys to come. What has been fired stays.
    void CancelAttack();
    /// Ends what has been fired too.
    void Destroy();

private:
    /// Where one bullet of the coming volley will start, and where it will go.
    struct Path {
        Vector3 Launch;
        Vector3 Direction;
    };

    /// A warning line, with its place in the volley.
    struct Warning {
        Ref<UnitPhantomLine> Line;
        Quaternion Turn;
        float SideOffset = 0;
    };

    void Stop() override;
    void OnLaserMade(Ref<UnitLaser> laser) override;
    void OnShotMade(Ref<UnitBulletBase> shot) override;
    /// Shots go where their warning lines pointed.
    bool IsAimLocked() const override { return _weapon.PhantomLineInterval() != 0; }
    void ProcessBeforeAttack();
    void FireAfterWarning();
    void UpdatePhantomLine();
    void ClearPhantomLine();
    Path PathOf(const Warning& warning) const;
    bool IsShown(const Warning& warning) const;

    bool _isProcessBeforeAttack = false;
    float _fireIntervalTimer = 0;
    std::vector<Warning> _warnings;
    SubscriptionGroup _warningDelays;
    /// The beams that follow the carrying bullet.
    std::vector<Ref<UnitLaser>> _lasers;
    /// Those that are still in flight.
    std::vector<Ref<UnitBulletBase>> _shots;
    SubscriptionGroup _shotWatches;
};

/// Fired once, where the bullet's own attack ends.
class UnitBulletChainAttack final : public UnitBulletAttackBase {
public:
    void StartAttack() override;
};

} // namespace Quor
