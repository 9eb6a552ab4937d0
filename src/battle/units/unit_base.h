#pragma once

#include "base/decimal.h"
#include "battle/flow/battle_types.h"
#include "battle/flow/pools/pool_types.h"
#include "battle/units/capsule_collider_info.h"
#include "engine/async/task.h"
#include "framework/core/component_base.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/weapons.h"
#include "rules/agents/weapon_take_type.h"
#include "widgets/characters/battle_behaviour.h"

namespace Quor {

class AIUnitAttackBase;
class BuffManager;
class CapsuleCollider;
class Tint;
struct Color;
struct DebuffParam;

/// What agents, enemies and familiars have in common: a side, weapons, stats, buffs and a capsule.
class UnitBase : public Kestrel::ComponentBase, public IDisposableBattlePoolObject, public BattleBehaviour {
public:
    using UnitType = Quor::UnitType;

    /// A unit's numbers. Intervals are in seconds.
    struct Status {
        int GetHigherAtk() const { return Atk > MeleeAtk ? Atk : MeleeAtk; }

        int Grade = 1;
        int Level = 1;
        int MaxHp = 1;
        int Hp = 1;
        int Atk = 0;
        int MeleeAtk = 0;
        int BuffedAtk = 0;
        float DefaultBulletFireInterval = 1;
        float BulletFireInterval = 1;
    };

    /// A weapon and the two that it chains to; 0 is none.
    struct WeaponIds {
        int WeaponId = 0;
        int ChainWeaponId = 0;
        int ChainWeapon2Id = 0;
    };

    /// One of an enemy's weapons, and the band of health in which it may be drawn.
    struct WeaponCondition {
        bool Holds(int hpPercentage) const;

        WeaponIds Weapons;
        int Weight = 0;
        int ConditionHighPercentage = 0;
        int ConditionLowPercentage = 0;
    };

    UnitBase();
    ~UnitBase() override;

    /// A derived class prepares what is its own and calls the protected overload.
    virtual void Initialize(int characterId) = 0;
    void Dispose() override;

    // Stats

    virtual int GetMaxHp() const = 0;
    virtual int GetAtk(WeaponTakeType takeType) const = 0;
    void RecalcBuff();
    /// The agents answer with the party's shared pool.
    std::pair<int, int> GetCurrentAndMaxHp() const;
    int GetCurrentHpPercentage() const;
    int GetCurrentHpPerMille() const;

    // Weapons

    void SetWeapon(MasterData::Weapon weapon, MasterData::Weapon chain = {}, MasterData::Weapon chain2 = {});
    /// Takes up the weapon that `GetWeaponId` draws, if that is another one.
    void ChangeWeapon();
    WeaponIds GetWeaponId();
    bool HasMultiWeapon() const;
    /// Takes up each weapon once, so that none has to be loaded in the middle of a fight.
    void LoadAllWeaponsBullet();
    float GetDefaultBulletFireInterval() const;
    static Decimal GetAttackCorrectionGround(const MasterData::Weapon& weapon);
    static Decimal GetAttackCorrectionAir(const MasterData::Weapon& weapon);

    // Body and targets

    void InitCapsuleColliderInfo(Ref<CapsuleCollider> collider, float scale, UnitType unitType, bool isFly,
                                 bool isPhysicalFix);
    void InitializeTarget(Ref<Node> target, Ref<CapsuleCollider> targetCollider);
    /// Empty when there is none.
    Ref<Node> TargetObject() const { return TargetObjects.empty() ? nullptr : TargetObjects.front(); }
    /// Whom its shots are for: the nearest target, or the first for a unit that is told its target.
    Ref<Node> AimedObject() const { return NearestTargetObject ? NearestTargetObject : TargetObject(); }
    Ref<Node> GetBulletLaunchTransform() const;
    /// At the height that the launch point had when the unit was set up, however it moves since.
    Vector3 BulletLaunchPosition() const;

    // State

    bool IsDead() const { return _isDead || (IsInitialized && UnitStatus.Hp < 1); }
    bool IsHide() const { return _isHide; }
    bool IsRespawn() const { return RespawnRootCharacterId > 0; }
    /// A hidden unit has no collider.
    void SetIsHide(bool isHide);
    void SetIsShield(bool isShield) { _isShield = isShield; }
    /// Whether others may aim at it.
    bool CanAttackTarget() const { return !IsDead() && !_isHide; }
    /// An ailment holds it still.
    bool IsHeld() const { return IsFrozen || IsElectrify; }
    bool CanAttack() const { return CanAttackTarget() && !IsHeld(); }
    bool CanStrikeShot() const { return CanAttack(); }
    bool CanRandomIntervalAddBuff() const { return !IsDead(); }
    bool CanChangeHeading() const;
    bool CanAddCharacterSkill() const { return !IsSummoned; }

    // Buffs

    /// Lets those of a hit's debuffs take hold that win their draw.
    void CheckDebuffCond(const std::vector<DebuffParam>& debuffs, int attackerAtk);
    /// Whoever drives the unit calls these three once a frame.
    void CheckRandomIntervalAddBuff(float deltaTime);
    void CheckStrikeBuff();
    void CheckAutoWeaponBuff();

    /// The flash of a hit, through every `Tint` below the unit.
    Task<> EmmissionMaterials();
    void ResetEmmisiveMaterial();

    bool IsInitialized = false;
    UnitType Type = UnitType::Player;
    UnitType TargetType = UnitType::Enemy;
    MasterData::Character Character;
    MasterData::Weapon Weapon;
    MasterData::Weapon ChainWeapon;
    MasterData::Weapon ChainWeapon2;
    std::vector<MasterData::Weapon> SlaveWeapons;
    Status UnitStatus;
    Owned<Quor::BuffManager> BuffManager;

    Ref<CapsuleCollider> Collider;
    Quor::CapsuleColliderInfo CapsuleColliderInfo;
    /// Without one, shots leave from the unit's own node.
    Ref<Node> BulletLaunchTransform;
    float HitRadius = 0;

    /// The first is the one that is attacked.
    std::vector<Ref<Node>> TargetObjects;
    Ref<Node> NearestTargetObject;
    Ref<CapsuleCollider> NearestTargetCollider;
    /// Where and when a spinning attack began.
    float AttackStartAngle = 0;
    float AttackStartTime = 0;

    bool IsFrozen = false;
    bool IsElectrify = false;
    bool IsPhysicalFix = false;
    bool IsFly = false;
    bool IsHasShield = false;
    bool IsCountDefeat = false;
    bool IsChildSpawned = false;
    bool IsSummoned = false;
    /// The enemy that this one came out of, or 0.
    int RespawnRootCharacterId = 0;

protected:
    /// Does nothing a second time, until `Dispose`.
    void Initialize(UnitType unitType, int characterId);
    virtual void InitStatus(Status& status) = 0;
    virtual void SetAttackHandler() = 0;
    virtual void OnDispose() {}
    void OnDisable() override { ResetEmmisiveMaterial(); }

    Owned<AIUnitAttackBase> _attackHandler;
    float _attackHeightLimit = 0;
    float _initBulletLaunchPositionY = 0;
    bool _isDead = false;
    bool _isHide = false;
    bool _isShield = false;

private:
    void InitializeBuffs();
    void InitWeaponCondition();
    void SetWeapon(const WeaponIds& ids);
    void DropWeapons();
    bool CanFireBuffWeapons() const;
    void SetEmission(const Color& color);

    std::vector<WeaponCondition> _weaponConditionList;
    std::vector<Ref<Tint>> _emissiveMaterials;
    int _emissionIntervalMillisec = 0;
    std::string _emissionColor;
    /// The frame of the last flash.
    int _emissionFrame = -1;
};

} // namespace Quor
