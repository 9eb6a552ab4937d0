#pragma once

#include "battle/ai/ai_unit_const.h"
#include "battle/bullets/damage/knock_back_info.h"
#include "battle/bullets/damage/shield_info.h"
#include "battle/units/unit_base.h"
#include "engine/physics/collider.h"
#include "engine/reactive/stream.h"

#include <array>
#include <initializer_list>

namespace Quor {

class Animator;
class AnimatorFinishCallback;
class BulletInfo;
class HpGauge;
class IAIUnitMove;
class IAiStatus;
class IInterval;
class NavAgent;
struct UnitDamageParameter;

namespace LocalAppConst {
enum class WeakSystemType;
}

/// A fighter that the game drives: a state machine over a move handler and attack handlers, all chosen by master data.
/// The bodies are in `unit/`, one file to a section of this class.
class AIUnitBase : public UnitBase {
public:
    enum class State { Defautl = -1, Stay = 0, Move = 1, Attack = 2, Dead = 3, InitialWait = 4 };
    using Motion = AIUnitConst::Motion;

    AIUnitBase();
    ~AIUnitBase() override;

    // Set-up

    /// Follows `UnitBase::Initialize`. It leaves the unit inactive, for whoever spawns it to show.
    void Initialize(int characterId) override;
    /// Replaces the character's move type from the next set-up on. `Path` forces nothing.
    void SetForcedMoveType(AIUnitConst::MoveType moveType) { _forcedMoveType = moveType; }
    void SetFamiliarMoveSpeed(bool isTarget);

    int GetMaxHp() const override;
    int GetAtk(WeaponTakeType takeType) const override;

    /// The unit has died, faded and gone back to its pool.
    Stream<> OnReturnEnemy() const { return _onReturnEnemy; }

    // States

    State GetState() const { return _state; }
    /// Nothing leads out of `Dead`.
    void ChangeState(State state);
    bool IsMoveAIUnit() const { return static_cast<bool>(_moveHandler); }

    // Attacks

    bool IsAttacking() const;
    bool IsProcessBeforeAttack() const;
    /// Ends the aiming of every weapon, and takes its warning lines away.
    void InitPhantomLine();
    /// Sets `AttackToDelayTime` to that of an attack motion.
    void SelectAttackToDelayTime(int pattern);
    float AttackHeightLimit() const { return _attackHeightLimit; }

    // Damage

    /// Gives the damage dealt.
    int Damage(UnitDamageParameter parameter);
    static Decimal GetWeakDamageRate(Ref<UnitBase> attackerUnit, LocalAppConst::WeakSystemType& weakSystemType);
    void CalcDamage(int damageValue);
    /// Whether its hit points are part of the stage's total.
    bool IsCountDamage() const { return Type == UnitType::Enemy && !IsChildSpawned; }

    /// `bulletInfo` may be empty.
    void CheckKnockBack(const MasterData::Weapon& weapon, const Shared<BulletInfo>& bulletInfo, Vector3 direction,
                        bool isOugi);
    /// Jolts the model, and leaves the unit where it is.
    void VisualKnockBack(const UnitDamageParameter& parameter);
    bool IsInKnockBack() const { return KnockBackInfo.IsInKnockBack(); }

    void SetShield(bool isShield, bool isSetAnimator);
    /// It has a shield that is not broken, raised or not.
    bool IsShield() const { return IsHasShield && !ShieldInfo.IsCrashedShield(); }
    bool CanGuardByShield() const { return _isShield && IsShield(); }

    // Motions

    virtual void SetMotion(Motion motion, int motionIndex = 0);
    bool IsPlayingMotion(Motion motion) const;
    bool IsPlayingMotion(std::initializer_list<Motion> motions) const;
    /// Lasts at least a frame. With `isOnce` it also ends when the motion has played through.
    Task<> WaitWhileMotion(Motion motion, bool isOnce);
    void SetIsEndAttack(bool active);

    // Targets and headings

    /// With `isAttackRange` only what the weapon reaches counts. False when there is no target.
    bool ResetNearestTargetObject(bool isAttackRange);
    bool IsTarget() { return ResetNearestTargetObject(true); }
    bool IsFinishAttackInterval() { return IsTarget() && IsFireIntervalOver(); }
    bool IsTargetAlive() const;
    /// Turns all the way at once.
    void FaceNearestTarget();
    /// Turns a share of the way, and is called every frame.
    void LookToTarget(Ref<Node> target);

    // Holds

    void SetHide(bool isHide);
    void SetFrozen(bool isFrozen);
    void SetElectrify(bool isElectrify);

    // Only the unit writes these.

    OptionalRef<NavAgent> Agent;
    Ref<Quor::Animator> Animator;
    Ref<Quor::HpGauge> HpGauge;
    Quor::KnockBackInfo KnockBackInfo;
    Quor::ShieldInfo ShieldInfo;
    /// Of the circle that marks it as the player's target.
    float CircleSize = 0.75F;

    AIUnitConst::MoveType MoveType = AIUnitConst::MoveType::Path;
    AIUnitConst::MovePattern MovePattern = AIUnitConst::MovePattern::Approach;
    float MoveSpeed = 0;
    float MoveDistanceMin = 0;
    float MoveDistanceMax = 0;
    float AbsoluteDistance = 0;

    // Shared with its handlers.

    OptionalRef<CapsuleCollider> HitCollider;
    /// The seconds from the start of the attack motion to the shot.
    float AttackToDelayTime = 0;
    /// How far from its target an approach ends; 0 for no limit.
    float RandomSustainDistance = 0;
    bool IsHideAnimPlay = false;
    bool IsShowAnimPlay = false;

protected:
    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;
    void OnDispose() override;

    /// What its death sets off in the battle.
    virtual void Dead() = 0;
    virtual void SetStayHeading();

    /// Fills in the attack and the fire interval, which go by the grade in `status`.
    void InitAttackStatus(Status& status, int addedAtk) const;

private:
    void ReadCharacter();
    void ReadModelConfiguration();
    void ResetState();
    void SetUpBody();
    void SetUpShield();
    void SetStatusHandler();
    void SetMoveHandler();
    void SetInterval();

    bool CanUpdate() const;
    bool IsFireIntervalOver() const { return _fireIntervalTimer > UnitStatus.BulletFireInterval; }
    void EnterStay();
    void EnterMove();
    void EnterAttack();
    void EnterDead();
    void InitializeRandomStayTime();
    void StartInterval();
    void CheckDeath();
    void OnTargetsGone();
    void UpdateState();
    void UpdateStay();
    void UpdateMove();
    void UpdateDead();
    void UpdateInitialWait();
    void UpdateStatusHandler();
    void ReturnToPool();

    void SetAttackHandler() override;
    Owned<AIUnitAttackBase> MakeChainHandler(const MasterData::Weapon& chainWeapon);
    void SetSlaveAttackHandlers();
    void SetVanishAttackHandler();
    void ReleaseAttackHandlers();
    /// Main, slave and chain handlers, in that order.
    std::vector<Ref<AIUnitAttackBase>> AttackHandlers() const;
    void UpdateAttack();
    void EndAttack();
    void CancelAttacks();
    void VanishAttack();
    void UpdateVanishAttack();

    bool TryAvoid(const UnitDamageParameter& parameter);
    bool TryHeadShot(const UnitDamageParameter& parameter);
    Decimal CorrectedDamage(const UnitDamageParameter& parameter) const;
    bool TryBarrier(UnitDamageParameter& parameter, Decimal& damage) const;
    bool TryCritical(const UnitDamageParameter& parameter, Decimal& damage) const;
    Decimal BuffedDamage(const UnitDamageParameter& parameter, Decimal damage);
    void BreakShield();
    void PlayShieldCrashEffect();
    bool CanFlinch() const;
    void ShowHit(const UnitDamageParameter& parameter, bool isCritical, LocalAppConst::WeakSystemType weakSystemType);
    void SufferAfterEffects(const UnitDamageParameter& parameter);
    bool WinsKnockBackLottery(const MasterData::Weapon& weapon) const;
    bool CanBeKnockedBack() const;
    float ResistKnockBack(float distance, bool isOugi) const;
    void CheckKnockBackMove();
    void RecoverFromVisualKnockBack();

    std::string GetCurrentAnimatorStateName(Motion motion, int motionIndex) const;
    void PauseAnimation();
    void CancelPauseAnimation();

    void CollectTargets();
    void SetPopupHeading();

    bool IsAnimationHeld() const { return IsHeld() || _isHide; }
    void Pause();
    void Play();
    void SetAnimationHeld(bool isHeld);
    void UpdateDebuffStateEffect();
    void UpdateDebuffIcons();
    void UpdateDamageOverTime();
    void PlayerSpecialAttackObserver();
    void ResetAfterSpecialAttack();

    OptionalRef<Node> _characterModel;
    OptionalRef<Node> _launchPoint;
    OptionalRef<Node> _shieldObject;
    OptionalRef<AnimatorFinishCallback> _crashShieldEffect;
    float _hitEffectSize = 0.5F;
    /// One over the seconds in which a dead unit shrinks away.
    float _deleteSpeed = 20;
    /// The share of the remaining turn that `LookToTarget` makes in a sixtieth of a second.
    float _turnAroundSpeed = 0.2F;
    FIELDS(Agent, HitCollider, CircleSize, _characterModel, _launchPoint, _shieldObject, _crashShieldEffect,
           _hitEffectSize, _deleteSpeed, _turnAroundSpeed)

    State _state = State::Defautl;
    AIUnitConst::MoveType _forcedMoveType = AIUnitConst::MoveType::Path;
    Owned<IAiStatus> _stateHandler;
    Owned<IInterval> _intervalHandler;
    Owned<IAIUnitMove> _moveHandler;
    Owned<AIUnitAttackBase> _chainAttackHandler;
    Owned<AIUnitAttackBase> _chainAttack2Handler;
    std::vector<Owned<AIUnitAttackBase>> _slaveAttackHandlers;
    Owned<AIUnitAttackBase> _vanishAttackHandler;
    std::array<float, AIUnitConst::AttackAnimationMaxPattern> _attackToDelayTimes{};

    float _fireIntervalTimer = 0;
    float _initialWaitTime = 0;
    float _initialWaitIntervalTimer = 0;
    float _deleteTimer = 0;
    Vector3 _defaultScale = Vector3::One;
    bool _isPause = false;
    Ref<UnitBase> _killedByUnit;

    /// What is played again after a pause, and from where.
    std::string _currentAnimatorStateName;
    float _animatorStartTime = 0;

    SubscriptionGroup _intervalDisposables;
    SubscriptionGroup _crashShieldDisposables;
    Subscription _vanishUpdate;
    Subject<> _onReturnEnemy;
};

} // namespace Quor
