#pragma once

#include "battle/bullets/bullet_info.h"
#include "battle/flow/battle_types.h"
#include "battle/flow/pools/pool_types.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "protocol/weapon_const.h"
#include "widgets/characters/battle_behaviour.h"

#include <functional>
#include <optional>
#include <span>

namespace Quor {

class AIUnitBase;
class DropShadow;
class Particles;
class Tint;
class UnitBase;
class UnitBulletChainAttack;
class UnitBulletChildAttack;
struct UnitDamageParameter;

/// What every bullet and hit area shares: the shot, its limits and steering, the sweep for hits, what a hit does, and
/// the way back to the pool. The kinds in `kinds/` move it.
///
/// Whatever is pending for a bullet belongs to one rental and ends when it is returned.
class UnitBulletBase : public Component, public IDisposableBattlePoolObject, public BattleBehaviour {
public:
    // Life (unit_bullet_base.cpp)

    virtual void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info);
    /// Returns it to its pool, unless it belongs to a circle buff. Harmless when it is there already.
    void Destroy();
    /// The pool's hook.
    void Dispose() final;
    /// Whether it is back in its pool.
    bool IsReturned() const { return _isDestroyed; }
    /// These replace the end that is pending.
    void DelayDestroyOverwrite(float delaySeconds, std::function<void()> action = {});
    void DelayDestroyOverwrite(std::function<bool()> isDestroyable);

    const Shared<BulletInfo>& Info() const { return _info; }
    const MasterData::Weapon& Weapon() const { return _weapon; }
    Ref<Node> WallHitEffectObject() const { return _wallHitEffectObject; }
    /// After `Initialize`: a buff has made it, so it jolts nobody and is as see-through as skills are to be.
    void MarkAsBuffAttack();
    /// Scales the bullet and its wall-hit effect by the weapon's `AmmoScale`, when that is set.
    void ApplyAmmoScale();

    /// It stopped flying, for whatever reason.
    Stream<> OnHideBulletEvent() const { return _onHideBulletEvent; }
    /// It stopped at something or is being returned. May be sent twice.
    Stream<> OnPostProcEvent() const { return _onPostProcEvent; }

    // Aim and flight (unit_bullet_flight.cpp)

    Vector3 MoveDirection() const { return _moveDirection; }
    void SetMoveDirection(Vector3 direction) { _moveDirection = direction.Normalized(); }
    void LookAtMoveDirection();
    void SetSpeed(float speed);
    void SetAmmoSpeedBuffRate(float buffRate);
    /// Measured from where it is now.
    void SetLimitDistance(float sqrDistance);
    void SetLimitTime(float seconds);
    /// It ends there once it has flown `MoveDistance`.
    void SetEndPoint(Vector3 targetPosition) { _endPoint = targetPosition; }

    /// By the weapon's heading. An invalid row stands for the bullet's own weapon.
    Vector3 GetShotDirection(std::optional<Vector3> targetPosition, bool isMultiAttack = false,
                             const MasterData::Weapon& weapon = {}, std::optional<Vector3> launchPosition = {}) const;
    /// The first volley notes the unit's facing; later ones turn on from it.
    static Vector3 GetSpinVector(Ref<UnitBase> unit, const MasterData::Weapon& weapon, bool isMultiAttack);
    Vector3 GetBulletPopupPosition(std::optional<Vector3> targetPosition) const;
    Vector3 GetPopupShotDirection(std::optional<Vector3> targetPosition) const;
    /// Turns `moveDirection` towards `to` by at most `limitDeg`.
    static Vector3 GetMoveDirection(Vector3 from, Vector3 to, Vector3 moveDirection, float limitDeg);

    // Hit detection (unit_bullet_collision.cpp)

    void AddIgnoreLayer(int layer) { _ignoreLayers |= 1U << layer; }
    void AddIgnoreInstanceId(int id) { _ignoreInstanceIdList.push_back(id); }
    /// The object is not hit until the bullet has left it.
    void AddPassInstanceId(Ref<Node> object) { _passInstanceIdList.push_back(object->InstanceId()); }
    void SetShieldCircleTag(const Shared<const BuffData>& buff);
    /// The targets that it overlaps now do not stop it.
    void SecondInitialize();

    /// Where a beam ends.
    struct LaserEnd {
        Vector3 Position;
        Vector3 Normal;
    };
    /// Multiplies the z scale, which should be 1, by the distance to the first thing that stops the beam.
    LaserEnd ReScaleLaser(Vector3 position, std::optional<int> skipInstanceId = {});

    // Effects of a hit (unit_bullet_hits.cpp)

    int CalcBuffAtk() const;
    /// Which way this bullet's hit travels as it meets the defender.
    Vector3 GetAttackMoveDirection(Ref<UnitBase> defender) const;

    bool IsInvalidDamageIncrease = false;
    bool IsInvalidBoundShot = false;
    /// Where a lob starts.
    Vector3 DefaultPosition;
    /// How far ahead a lob lands.
    float TargetDistance = 0;
    /// How far away the end point lies.
    float MoveDistance = 0;

    /// The height of what lies on the floor.
    static constexpr float GroundHeight = 0.02F;

protected:
    /// With this radius an area's scale is its diameter.
    static constexpr float UnitSphereRadius = 0.5F;

    void Update() override;
    virtual void OnDispose() {}

    /// A special move or a cleared stage ends every attack.
    static bool IsBattleInterrupted();
    bool IsLive() const { return _info && !_isDestroyed; }
    /// Stops the emission, and returns the bullet when what is in the air has had time to fade.
    void DelayDestroy(Ref<Particles> particles);
    /// Switches the collider off and returns the bullet.
    void DelayStopCollisionAndDestroy(float delaySeconds);
    /// A child made from a template of the bullet-model pool. Empty when there is none, or the rental ended meanwhile.
    Task<Ref<Node>> RentPart(std::string name);
    static void ReturnPart(Ref<Node>& part);
    /// The first system below the node, shown or not. Empty without a node.
    static Ref<Particles> ParticlesOf(Ref<Node> node);
    Ref<DropShadow> FindDropShadow() const;
    static void SetShown(Ref<Node> node, bool isShown);
    void SetColliderEnabled(bool isEnabled);
    /// Does nothing unless the hit shape is a sphere.
    void SetSphereRadius(float radius);
    /// Shows the flying part and its shadow, hides the wall-hit effect and switches the collider on.
    void ShowInFlight();

    /// Applies the limits, the return and the homing. It may return the bullet, and never moves it.
    void Steer();
    /// Turns per second about the vertical axis, by the weapon.
    static float SpinRateOf(const MasterData::Weapon& weapon);
    void Spin(float turnsPerSecond);

    /// Flies as far towards `to` as it gets, and deals with what it touches on the way.
    void MoveAndHit(Vector3 to);
    void CheckPierceTargetHits(Vector3 movePos);
    void ResetPassInstanceIdList() { _passInstanceIdList.clear(); }
    virtual void ProcCollision(Ref<Node> otherObj, Vector3 normal);
    virtual void OnHitShield() {}
    /// Forgets those of them that it has left.
    void UpdateNotCollideIdList();
    /// Lingering areas are not.
    virtual bool IsStoppedByShieldCircle() const { return true; }
    bool CanCollideWith(const Node& object) const { return !_isDestroyed && IsEnabled() && !IsIgnore(object); }
    bool IsIgnore(const Node& object) const;
    bool IsTarget(const Node& object) const { return object.Tag() == _targetTag; }
    bool IsOwnSide(const Node& object) const;
    bool IsStopWingman(const Node& object) const;
    LayerMask GetTargetLayerMask() const;
    /// The nearest other enemy that the bullet has not been to. It counts as visited from now on.
    Ref<Node> TakeNextSpringTarget(Ref<Node> otherObj);
    /// What the game allows one query of a bullet to find.
    static int MaxCastHits();

    int Damage(Ref<Node> target, bool isInvalidDamageIncrease, bool isInvalidKnockBack);
    /// Chains lightning and fires side bullets, as the modifiers ask.
    void CheckBuffWhenDamaged(Ref<Node> target);
    void SplitBullet(Ref<Node> targetObj);
    /// Swaps the flying part for the wall-hit effect, and has the bullet returned after that.
    void PlayMistEffect(bool isActiveWallHit);
    /// Starts the chain weapon, if the weapon asks for it on this event. Once a rental.
    void RaiseAfterAttackEvent(WeaponConst::ChainToWeaponCondition event);

    OptionalRef<Collider> _hitCollider;
    OptionalRef<Node> _attackEffectObject;
    OptionalRef<Node> _wallHitEffectObject;
    OptionalRef<Node> _dropShadowEffect;
    FIELDS(_hitCollider, _attackEffectObject, _wallHitEffectObject, _dropShadowEffect)

    Shared<BulletInfo> _info;
    Ref<UnitBase> _unit;
    MasterData::Weapon _weapon;
    UnitType _unitType = UnitType::Player;
    UnitType _targetType = UnitType::Player;
    std::string_view _targetTag;

    Vector3 _moveDirection;
    float _buffedAmmoSpeed = DefaultAmmoSpeed;
    float _movedDistance = 0;
    std::optional<Vector3> _endPoint;
    bool _isDestroyed = false;
    bool _isWallHit = false;
    bool _isShieldHit = false;
    bool _isLanding = false;

    std::vector<int> _ignoreInstanceIdList;
    std::vector<int> _springIgnoreInstanceIdList;

    /// Only a weapon that names one has it.
    Owned<UnitBulletChildAttack> _childWeapon;
    /// Ends with the rental.
    SubscriptionGroup _rentalSubscriptions;
    Subject<> _onHideBulletEvent;
    Subject<> _onPostProcEvent;

private:
    static constexpr float DefaultAmmoSpeed = 10;

    /// Ends the flight at a distance from a point.
    struct DistanceLimit {
        Vector3 Start;
        float SqrDistance = 0;
    };

    void ResetForRental();
    void EndPendingCalls();
    void SetScales(float bulletScale, float wallHitScale);
    void InitializeBulletAttacks();
    void ApplyPlayerAlpha();
    void SetBulletAlpha(float alpha);
    void SetEventAfterAttack();
    void SetPopupBulletAutoDestroy();

    bool IsPastLimit() const;
    void UpdateReturn();
    void UpdateHoming();
    void TurnTowards(Ref<Node> target);
    bool UpdateMoveDirection(Vector3 targetDirection);
    Vector3 GetScatterPosition() const;

    /// Where a step ends, and what it ran into.
    struct ObstacleCheck {
        Vector3 Position;
        CastHit Hit;
    };
    std::span<const CastHit> GetCastAll(Vector3 to, LayerMask mask);
    ObstacleCheck GetObstacleCheckedPos(Vector3 to);
    void CheckHit(const CastHit& hit);
    std::vector<int> OverlappedIds(LayerMask mask);
    LayerMask GetObstacleLayerMask() const;
    bool IsStopTarget() const;
    bool CanSpring() const;
    void PassOrStopAtTarget(Ref<Node> target);
    void BounceOrStopAtWall(Ref<Node> wall, Vector3 normal);
    void LeaveObstacle();
    void ShieldCircleProc(Ref<Node> otherObj);
    void StopAtShield();
    bool StopsLaser(Ref<Node> object) const;

    int DamageEnemy(Ref<AIUnitBase> enemy, UnitDamageParameter& hit);
    int DamagePlayer(UnitDamageParameter& hit);
    void HitEnemyShield(AIUnitBase& enemy);
    void VoltDamage(Ref<Node> target);
    std::vector<Ref<Node>> GetRangeTargetList(Ref<Node> otherObj, float sqrRangeDistance) const;
    void SpreadShot(Ref<Node> target, float turnDeg);
    static Task<> LeaveAreaDamage(Vector3 position, Ref<UnitBase> unit, MasterData::Weapon weapon,
                                  Shared<BulletInfo> info);

    /// Counts the rentals, so that what was awaited can tell whether it is still wanted.
    int _rental = 0;
    float _ammoSpeed = DefaultAmmoSpeed;
    float _ammoSpeedBuffRate = 1;
    std::optional<DistanceLimit> _limitDistance;
    std::optional<double> _limitTime;
    bool _afterAttackEvent = false;
    bool _isBuffAttack = false;

    LayerMask _ignoreLayers = 0;
    std::vector<int> _notCollideIdList;
    /// What the last step touched, and what this one has.
    std::vector<int> _passInstanceIdList;
    std::vector<int> _tempPassInstanceIdList;
    std::vector<CastHit> _castResults;
    Ref<Collider> _obstacleCollider;

    /// Added when the player first wants this bullet see-through.
    Ref<Tint> _tint;
    Owned<UnitBulletChainAttack> _chainWeapon;
    Subscription _delayDestroy;
};

} // namespace Quor
