#pragma once

#include "battle/bullets/damage/knock_back_info.h"
#include "battle/units/player/contact_hazard.h"
#include "engine/async/routine.h"
#include "engine/math/quaternion.h"
#include "engine/physics/contacts.h"
#include "engine/reactive/stream.h"
#include "engine/tween/tween.h"
#include "framework/core/component_base.h"

namespace Quor {

class Animator;
class BuffManager;
class CapsuleCollider;
class EffectObject;
class EnemyUnit;
class LevelGaugePresenter;
class Particles;
class PlayerHpGauge;
class PlayerUnit;
class PlayerUnitInfo;
class UnitAttackBase;
class UnitBulletBase;
class VirtualPad;
enum class SkillSelectDialogType;
struct LocalBattleSaveData;
struct SkillOffer;
struct UnitDamageParameter;

/// Leads the party: one agent on the field and one in reserve, who share hit points, level and gauges.
/// The bodies are in `player/`, one file to a section of this class.
class Player final : public Kestrel::ComponentBase, public ContactListener {
public:
    Player();
    ~Player() override;

    // The party

    /// Builds and loads the party. Throws when that fails.
    Routine InitializeAll(int playerIndex);
    Stream<> OnInitialized() const { return _onInitialized; }

    Ref<PlayerUnitInfo> CurrentVeyra() const;
    Ref<PlayerUnit> CurrentUnit() const;
    Ref<BuffManager> CurrentBuffManager() const;
    Ref<PlayerUnit> FirstUnit() const;
    /// These three are empty in a party of one.
    Ref<PlayerUnitInfo> ReserveVeyra() const;
    Ref<PlayerUnit> ReserveUnit() const;
    Ref<PlayerUnit> SecondUnit() const;
    std::vector<Ref<PlayerUnit>> UnitList() const;
    int GetCurrentVeyraWeaponCategory() const;
    int GetReserveVeyraWeaponCategory() const;
    std::vector<int> GetVeyrasWeaponCategoryList() const;
    bool IsEquippedFamiliar() const;

    void ResetWhenChangeStage();
    void ResetFamiliarPotition();
    static void TransitionHome();
    void ResetAnimationCallBack();

    // Each frame

    bool CanUpdate() const;
    /// The nearest enemy that no wall hides, which also gets the target circle. May be empty.
    Ref<Node> SearchNearestEnemyPos();
    void HideEffectCircle();
    bool IsStopping() const { return _isStopping; }

    // Hit points

    /// Gives the damage dealt. With `isCollisionDamage` a hit starts a moment of grace, and is ignored during one.
    int Damage(UnitDamageParameter& parameter, bool isCollisionDamage);
    /// An enemy runs into the player.
    int Damage(Ref<EnemyUnit> enemy);
    void OnSpecialObstacleListClear();

    int GetMaxHp() const;
    void ResetMaxHp(bool isHealable);
    void DecreaseMaxHp(int value);
    void Recovery(int value, bool isBuffTarget, bool isLvUp = false);
    /// Rates are in thousandths.
    void RecoveryByStartHpRate(int rate, bool isLvUp = false);
    void RecoveryByMaxHpRate(int rate, bool isLvUp = false);
    void RecoveryByItem(int itemId);
    /// An enemy has fallen.
    void CheckRecoveryWhenDefeated();
    void CheckSummonWhenDefeated(Vector3 position, Quaternion rotation);

    void DieNow();
    void RevivePlayer();
    Stream<> DeadObserble() const { return _deadSubject; }
    Stream<> FinishDeadAnimationObserble() const { return _finishDeadAnimationSubject; }

    // Levels and skills

    int GetBuffedExp(int exp) const;
    Task<> AddExp(int exp);
    /// Experience that was gathered at the old cap then counts.
    Task<> AddPlayerMaxLevel();
    void SetUnitLevel(int level);
    /// Offers the skills that the player's abilities grant at the start of a battle.
    Task<> CheckInitSkillSelect();
    void AddSkillInfoToVeyras(int skillId);
    void FamiliarAddBuffInfo(Ref<PlayerUnitInfo> agent);
    void SetResumePlayerData(const LocalBattleSaveData& record);
    void SetUsedExtraLifeCount(int count);
    int GetUsedExtraLifeCount() const;

    // Special moves and rage

    /// True when the move will start.
    bool OnSpecialAttackButton();
    /// Finishes once a special move plays.
    Task<> WaitSpecialAttack();
    void DisableTimeline();
    void DisableOugiStartEffect();
    Stream<> StartOugiTimelineObserble() const { return _startOugiTimelineSubject; }
    Stream<> EndOugiTimelineObserble() const { return _endOugiTimelineSubject; }
    Stream<> EndOugiAllTimelineObserble() const { return _endOugiAllTimelineSubject; }

    void StartRageMode();
    void FinishRageMode();
    void PlayRageModeEffect();
    void AddLimitExp(int value, int max);
    void SetLimitExp(int value) { CurrentLimit = value; }
    void SetRageValue(int value) { CurrentRage = value; }

    // Switching agents and leaving a stage

    /// False when the switch is not possible now.
    bool ChangeCharacter(bool isStartRageMode);
    void DisableCurrentVeyraTween();
    void AppearanceCurrentVeyraTween();
    /// The circle under the agent, and the health bar.
    void ShowMarks(bool isShown);
    /// Walks into the final wormhole.
    Task<> ClearStageToCharaEffectTween();
    /// Shrinks into a wormhole.
    Task<> WormHoleTravelTween();
    void TranslateToStopPlayer();

    // Only the player writes these.

    bool IsInitialized = false;
    std::vector<Owned<PlayerUnitInfo>> VeyraInfoList;
    /// The agent on the field.
    int PlayerIndex = 0;
    Ref<CapsuleCollider> Collider;
    Quor::KnockBackInfo KnockBackInfo;

    bool IsDead = false;
    int HitPoint = 0;
    int MaxHitPoint = 0;
    /// The part of the maximum that was traded away.
    int DecreasedHitPoint = 0;

    int PlayerLevel = 1;
    int PlayerMaxLevel = 0;
    /// Counted from the start of the battle.
    int CurrentExp = 0;
    bool IsInAddExp = false;
    /// The level-ups whose choice of a skill is not over, and whether one is being made.
    int RemainGetSkillCount = 0;
    bool IsAddSkillDirection = false;

    int RemainSpecialSkillCount = 0;
    int SpecialSkillMaxCount = 1;
    bool IsRageMode = false;
    int CurrentLimit = 0;
    int CurrentRage = 0;

    // Shared with the rest of the battle.

    bool IsSpecialAttackProcess = false;
    /// Told of each damage before it is applied.
    std::function<void(int damage)> OnTakeDamage;

private:
    /// How one blow of an attack is made.
    struct AttackOptions {
        float Delay = 0;
        bool IsShootEffect = true;
        bool IsCheckMelee = true;
        bool IsPlayAttackMotion = true;
        bool IsPlayVoice = true;
    };

    void CreateParty();
    void ReadConstants();
    void InitializeHitPoints();
    void InitializeBodies();
    void InitializeVeyranaSkill();
    void AddSkillsOfAgentsAtHome();
    Task<> LoadModel();
    void Initialize();
    void ShowOnlyCurrentVeyra();
    void BindAnimator();

    void Update() override;
    void LateUpdate() override;
    bool IsImmobilized() const;
    void UpdateFrozen();
    void SetFrozen(bool isFrozen);
    void UpdateBuffs();
    void Move();
    void OnSteered();
    void SetRunning(bool isRunning);
    void UpdateExpelObstacle();

    void CheckAttack();
    void AddMultiAttacks();
    /// Seconds that stand still while an ailment holds the player.
    double FreeTime() const;
    Routine SetAttack(AttackOptions options);
    void ReleaseShot(bool isMelee, bool isShootEffect);
    Ref<UnitBulletBase> MakeShot(Ref<PlayerUnitInfo> agent) const;
    Ref<UnitAttackBase> RangedAttack() const;
    void CheckSummonWhenAttacked(Vector3 position, Quaternion rotation);
    void ShowEffectCircle();

    void OnTriggerEnter(Ref<Quor::Collider> other) override;
    void OnTriggerExit(Ref<Quor::Collider> other) override;
    void OnCollisionEnter(Ref<Quor::Collider> other) override { OnTriggerEnter(other); }
    void OnCollisionExit(Ref<Quor::Collider> other) override { OnTriggerExit(other); }
    ContactHazard* HazardOf(const Node& object);
    void UpdateCollisionDamage();
    void UpdateCollisionDamageEnemy();
    void UpdateCollisionDamageObstacle(ContactHazard& hazard, int damage);
    void CheckKnockBack(const EnemyUnit& enemy);

    static bool ApplyCritical(UnitDamageParameter& parameter);
    void ApplyReduction(UnitDamageParameter& parameter) const;
    void ShowHit(const UnitDamageParameter& parameter, bool isCritical);
    void SufferHit(const UnitDamageParameter& parameter);
    void SetHitPoint(int hitPoint);
    void AnimationCallBack(const std::string& clipName);
    static void Replay(Ref<Node> effect);

    std::pair<int, int> GetLevelUpExp() const;
    float GetExpGaugeRate(int exp, int levelTotal, int nextTotal) const;
    Task<> OnLevelUp(int newLevel);
    Task<> LevelUpProc(int newLevel);
    Task<> SkillSelect(SkillSelectDialogType dialogType, SkillOffer offer);
    void RefreshAtk();

    void StartSpecialAttack();
    void EndSpecialAttack();

    bool CanChangeCharacter() const;
    void HandOverToReserve();
    void ChangeCharaTweenComplete();
    void DisableCharacterTween(Ref<PlayerUnitInfo> agent);
    void AppearanceCharacterTween(Ref<PlayerUnitInfo> agent);
    Task<> MoveToWormHoleCharacterTween();
    void FaceWormHole();

    Ref<Node> _characterParent1;
    Ref<Node> _characterParent2;
    Ref<Node> _ougiParentObject1;
    Ref<Node> _ougiParentObject2;
    Ref<Node> _hitEffect;
    Ref<Node> _recoveryEffect;
    Ref<Node> _ougiReleaseEffectObject;
    Ref<Node> _changeCharacterEffect;
    Ref<Node> _rageModeEffect;
    Ref<Node> _inGameCharaCircleObject;
    Ref<Node> _bulletLaunchLocator;
    Ref<Particles> _runEffect;
    /// Where a leaving agent rises to and an arriving one drops from, and in how many seconds.
    Vector3 _charaChagneEffectPos{0, 5, 0};
    float _charaChangeEffectTime = 0.2F;
    float _levelUpEffectWaitTime = 0.25F;
    FIELDS(_characterParent1, _characterParent2, _ougiParentObject1, _ougiParentObject2, _hitEffect, _recoveryEffect,
           _ougiReleaseEffectObject, _changeCharacterEffect, _rageModeEffect, _inGameCharaCircleObject,
           _bulletLaunchLocator, _runEffect, _charaChagneEffectPos, _charaChangeEffectTime, _levelUpEffectWaitTime)

    Ref<VirtualPad> _virtualPad;
    Ref<LevelGaugePresenter> _lvGaugePresenter;
    Ref<PlayerHpGauge> _hpGauge;
    Ref<Animator> _playerAnimator;
    Subscription _footSteps;

    float _speed = 0;
    bool _isStopping = true;
    bool _isRideWater = false;
    bool _isRideWall = false;

    /// Seconds since the last attack.
    float _timer = 0;
    double _heldSeconds = 0;
    /// Seconds from the start of the attack motion to its blow.
    float _delayAttack = 0;
    /// Counts the switches, so that an attack can tell that its agent has left.
    int _switchCount = 0;
    Ref<Node> _nearestEnemy;
    Ref<EnemyUnit> _targetEnemyUnit;
    Ref<EffectObject> _effectCircle;
    Vector3 _targetMarkerSize;

    GuardInterval _hitGuard;
    ContactHazard _enemyContacts;
    ContactHazard _floorContacts;
    ContactHazard _sawContacts;
    float _knockBackPower = 0;
    float _knockBackMinPower = 0;
    int _startHitPoint = 0;

    /// The levels whose skill is still to be chosen, oldest first.
    std::vector<int> _levelUpSkillQueue;
    /// A special move was asked for and starts with the next frame.
    bool _isSpecialSkillState = false;

    Sequence _disableChangeSequence;
    Sequence _appearanceCharaSequence;
    Tween _moveCharaSequence;
    Sequence _wormHoleTravelSequence;

    Subject<> _onInitialized;
    Subject<> _deadSubject;
    Subject<> _finishDeadAnimationSubject;
    Subject<> _startOugiTimelineSubject;
    Subject<> _endOugiTimelineSubject;
    Subject<> _endOugiAllTimelineSubject;
};

} // namespace Quor
