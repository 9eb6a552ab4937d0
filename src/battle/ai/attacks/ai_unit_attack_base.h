#pragma once

#include "battle/ai/ai_unit_const.h"
#include "battle/units/attacks/unit_attack_base.h"
#include "engine/async/wait.h"

#include <optional>

namespace Quor {

class AIUnitBase;
class UnitPhantomLine;

/// One weapon of an enemy or a familiar. The unit starts the attack and updates it until `IsAttacking` is false.
class AIUnitAttackBase : public UnitAttackBase {
public:
    /// Slaves attack together with the main weapon and chains after it. The vanish weapon fires at the unit's death.
    enum class Role { Main, Chain, Slave, Vanish };

    /// What a handler is made for.
    struct Setup {
        MasterData::Weapon Weapon;
        Role WeaponRole = Role::Main;
        /// Whether its shots take over the unit's buffs.
        bool IsBuffInherit = true;
        /// The main handler, for all the others.
        Ref<AIUnitAttackBase> Parent;
    };

    /// Makes and sets up the kind that the weapon's attack type asks for.
    static Owned<AIUnitAttackBase> GetAttackHandler(Ref<AIUnitBase> unit, const Setup& setup);

    using Motion = AIUnitConst::Motion;

    using UnitAttackBase::Initialize;
    virtual void Initialize(Ref<AIUnitBase> unit, const Setup& setup);
    /// Gives back everything it has rented.
    void Destroy() override;

    void StartAttack() override;
    virtual void Update() = 0;
    virtual void AttackTo(Ref<Node> target, bool isMultiAttack) = 0;
    /// The attack is lost, though a volley that is already on its way still leaves.
    void CancelAttack();
    /// Drops that volley too.
    void DropShots() { _shotLifetime.Renew(); }
    /// The unit has died.
    virtual void StopAttackMotion() {}
    /// Ends a charge or a leap that the unit will no longer drive.
    virtual void AbortMove() {}

    /// Ends the aiming, with its warning lines.
    void CancelProcessBeforeAttack();
    /// False while a series of attacks holds the unit's heading.
    bool CanChangeHeading() const;

    /// Shots leave no lower than the floor, and straight ones no higher than they can hit.
    static Vector3 GetLaunchWorldPosition(Ref<AIUnitBase> unit, const MasterData::Weapon& weapon);

protected:
    /// Resets what every attack starts with, and drops the waits of the one before.
    void BeginAttack();
    /// Makes the shot record and lowers the shield.
    void PrepareShot();
    /// A copy of the shot record, for one bullet.
    Shared<BulletInfo> CopyBulletInfo(bool isInitBuff) const;

    /// A delay that stands still while an ailment or a special move holds the unit. By default only `DropShots` ends it
    /// early.
    Wait DelayWhileFree(float seconds) const { return DelayWhileFree(seconds, _shotLifetime.Token()); }
    Wait DelayWhileFree(float seconds, CancellationToken token) const;
    /// The unit has died, which only the vanish weapon survives.
    bool HasLostUnit() const;

    /// Makes the first attack of a series now, and the others at their intervals.
    void SetAttack(Ref<Node> target);
    virtual void Attack(Ref<Node> target, bool isMultiAttack);
    /// What to call when the attack that is being made has played out. It ends the whole series if this is its last
    /// attack, and never a later series.
    std::function<void()> MakeFinishAction();

    /// The unit's nearest target, or else one within range. May be empty.
    Ref<Node> FindTarget() const;
    /// Whether the first thing on the way to the target has this tag.
    bool IsSightBlocked(Ref<Node> target, std::string_view tag) const;
    /// Asks `CanAttack` once for each shot record, and ends the attack when the answer is no.
    bool PassesObstacleCheck(bool obstacleCheck);
    void UpdateHeading();
    /// The way of a charge, leap or meteor, by the weapon's attack heading. Zero for an unknown heading.
    Vector3 GetAttackDirection(Ref<Node> target, bool isMultiAttack) const;

    /// Starts the charge motion if there is one, and is true once the weapon may fire.
    bool PassesChargeGate();
    void PlayAttackAnimation();
    void PlayChargeAnimation();
    /// The charge motion, or the attack motion for a weapon without one.
    void PlayWindUpAnimation();
    /// The slot of the unit's current weapon in its character row.
    std::optional<int> GetAttackMotionIndex() const;

    /// An inactive, unturned instance of the weapon's model. Throws when that is not loaded.
    Ref<Node> RentBulletModel(Vector3 position) const;
    /// The same as a function, which may outlive the handler.
    std::function<Ref<Node>()> MakeBulletModelRenter(Vector3 position) const;
    /// Has a pool hold one object, so that the first attack need not wait for it.
    static void WarmUpPool(std::string_view bulletTemplateName);
    /// Shows a warning line, which lasts until `ClearPhantomLine`.
    void AddPhantomLine(Vector3 position, Vector3 direction, int reflectCount);
    void AimPhantomLine(std::size_t index, Vector3 position, Vector3 direction) const;
    void ClearPhantomLine();

    Ref<AIUnitBase> _aiUnit;
    /// This attack has fired.
    bool _isShoot = false;

    /// Ends when the attack is cancelled or the next one starts.
    CancellationSource _attackLifetime;

private:
    Task<> InitializeLoadBullet();
    Shared<BulletInfo> MakeOwnBulletInfo() const;
    void DropWaits();

    void ScheduleRepeat(Ref<Node> target, float delay, bool isLast);
    void Repeat(Ref<Node> target, bool isLast);
    void FinishSetAttack();

    bool CanAttack(bool obstacleCheck) const;
    bool IsInAttackMotion() const;
    std::optional<int> GetAnimationPattern() const;
    void PlayPattern(AIUnitConst::Motion motion);
    void InterruptPlayAttackAnimation();

    Role _role = Role::Main;
    Ref<AIUnitAttackBase> _parentAttackHandler;
    std::string _baseBulletModelName;
    std::vector<Ref<UnitPhantomLine>> _phantomLineList;
    /// Of the warning lines.
    float _bulletWidth = 0;
    bool _usedChargingAnimation = true;
    bool _canAttackCheck = false;
    CancellationSource _shotLifetime;
    SubscriptionGroup _multiAttackDispose;
    Subscription _finishDispose;
};

} // namespace Quor
