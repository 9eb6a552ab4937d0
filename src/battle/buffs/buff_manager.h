#pragma once

#include "base/decimal.h"
#include "base/ordered_map.h"
#include "base/shared_list.h"
#include "battle/buffs/buff_records.h"
#include "engine/async/task.h"
#include "engine/math/quaternion.h"
#include "engine/reactive/subscription.h"
#include "protocol/schema/buff_effect_id.h"
#include "protocol/schema/weapons.h"

#include <bitset>
#include <functional>

namespace Quor {

class BuffCond;
class CircleBuff;
class Node;
class Particles;
class PlayerUnit;
class UnitBase;
class UnitBulletBase;

namespace Server::Models {
struct UserAbility;
}

/// The buffs of one unit or attack, and all that they do. Made by `New<BuffManager>()`; while it is empty it allocates
/// nothing and answers at once. The bodies are in `manager/`, one file to a section of this class.
class BuffManager final : public Object {
public:
    using BuffInfo = Quor::BuffInfo;
    using SkillInfo = Quor::SkillInfo;
    using AbilityInfo = Quor::AbilityInfo;
    using Buff = Shared<const BuffData>;
    /// When each strike or meteor is next due, by category.
    using Timetable = OrderedMap<int, float>;
    using DamageProc = std::function<void(const Buff& buff, int damage)>;
    using EffectProc = std::function<void(Ref<Particles>, Ref<Node>)>;

    // Set-up. `onAddInfo` is called after every recalculation, until `Dispose` or the end of the unit.

    /// Gathers an agent's abilities, skills, equipment and weapon.
    void InitializePlayer(std::function<void()> onAddInfo, Ref<UnitBase> unit);
    /// Stays empty without `isAddSkillAndBuff`. The empty row stands for the unit's own weapon.
    void InitializeAIUnit(std::function<void()> onAddInfo, Ref<UnitBase> unit, const MasterData::Weapon& weapon,
                          bool isAddSkillAndBuff);
    void InitializeCommon(std::function<void()> onAddInfo, Ref<UnitBase> unit);
    /// Ends its timers and conditions, and gives back its circles and effects.
    void Dispose();
    void AddAbilityInfo(const Server::Models::UserAbility& userAbility);
    void AddCharacterSkill(int characterId);
    void AddWeaponBuff(const MasterData::Weapon& weapon);
    void RemoveWeaponBuff(const MasterData::Weapon& weapon);

    // Records

    /// True when something was added.
    bool AddBuffInfo(const std::vector<Buff>& buffList, const BuffSource& source = {}, bool isRecalcBuff = true);
    bool AddBuffInfo(const Buff& buff, const BuffSource& source = {}, bool isRecalcBuff = true);
    bool AddBuffInfo(int buffId, const BuffSource& source = {}, bool isRecalcBuff = true);
    /// Replaces a familiar's records with its agent's familiar buffs and its own. The caller recalculates.
    void OverwriteBuffInfoList(const std::vector<HeldBuff>& veyraList, const std::vector<HeldBuff>& familiarList);
    /// These remove the first record that matches. A weapon id of 0 matches any.
    void RemoveBuffInfo(int buffId, int weaponId = 0);
    void RemoveBuffInfo(HeldBuff buffInfo);
    void RemoveBuffInfoByBuffEffectId(int buffEffectId);
    void RemoveAllDeBuffInfo();
    void ClearBuffInfoList();
    bool CanAddBuff(const Buff& buff) const;
    /// All records, by descending priority.
    const std::vector<HeldBuff>& BuffInfoList() const { return _buffInfoList; }
    /// The records of an effect that the stack limits let count. Later changes leave the list as it is.
    SharedList<HeldBuff> GetBuffInfoList(int buffEffectId) const;
    /// The strongest held buff of the effect, if any.
    Buff GetBuffByBuffEffectId(int buffEffectId) const;
    bool HasBuffEffect(int buffEffectId) const { return MayHold(buffEffectId) && !InForce(buffEffectId).empty(); }
    bool HasBuff(int buffId) const;
    static bool IsFamiliarBuff(const HeldBuff& buffInfo);
    std::vector<HeldBuff> GetFamilairBuffList() const;

    // Skills

    /// With a party the skill reaches every agent that it is meant for, and the caller recalculates the others.
    bool AddSkillInfo(int skillId, const std::vector<Ref<PlayerUnit>>& playerUnitList = {}, int characterId = 0,
                      int equipmentId = 0, bool isVeyraSkill = false);
    bool CanAddSkillInfo(int skillId) const;
    /// How much of the skill's stack is taken; 0 when it is full.
    int GetBuffsCount(int skillId) const;
    int GetInitSkillSelectCount() const;

    // Stats. Values are per mille, and rates are factors.

    void RecalcBuff();
    float GetAttackBuffRate(int addBuffValue, int addDebuffValue, bool isMelee) const;
    float GetAmmoSpeedBuffRate(int addBuffValue, int addDebuffValue) const;
    int GetCriticalBuffProbValue() const;
    int GetCriticalBuffIncValue() const;
    float GetHpBuffRate() const;
    float GetHealBuffRate(bool isLvUp) const;
    float GetDropHealRate() const;
    float GetExpBuffRate() const;
    float CalcAttackSpeedBuff(float attackInterval) const;
    /// The factor on the time between attacks, so lower is faster.
    float AttackSpeedRate() const;
    int GetBuffedAttackValue(int attackValue) const;
    int GetBuffedHpValue(int hpValue) const;
    int GetBuffedHealValue(int healValue, bool isLvUp) const;
    int GetBuffedHpDropValue(int hpDropValue) const;
    /// The share of its agent's attack that a familiar gains.
    int GetAttackHandOver(int attackValue) const;
    int GetRageBuffAttack() const;
    /// For `MultiAttack` and `FamiliarMultiAttack`.
    float GetBuffAttackInterval(int buffEffectId) const;
    int GetBuffAttackCount(int buffEffectId) const;
    bool IsMultiAttackLockHeading(int buffEffectId) const;

    // Hits, asked of the attacker

    float GetCriticalProbRate(const MasterData::Weapon& weapon) const;
    float GetCriticalDamageIncRate(const MasterData::Weapon& weapon) const;
    bool JudgeCritical(const MasterData::Weapon& weapon) const;
    int CalcCriticalDamage(int damage, const MasterData::Weapon& weapon) const;
    Decimal CalcDamageIncrease(Decimal damage, Ref<UnitBase> defenderUnit, bool isDefenderStop) const;
    bool IsIncurHeadShot(int currentHp, int maxHp) const;
    bool IsCheckMeleeHeadShot() const;

    // Hits, asked of the defender

    float GetAvoidanceProbRate() const;
    bool JudgeAvoidance() const;
    float GetReduceDamageBuffRate(bool isStop, bool isCrash, const MasterData::Weapon& weapon,
                                  Ref<UnitBulletBase> bullet, bool isInvalidDamageIncrease, bool isFixedDamage) const;
    Decimal CalcReducedDamageBuff(Decimal damage, bool isStop, bool isCrash, const MasterData::Weapon& weapon,
                                  Ref<UnitBulletBase> bullet, bool isInvalidDamageIncrease, bool isFixedDamage) const;
    /// Draws the chance anew.
    bool IsImmuneDebuff(const Buff& debuff) const;

    // Conditions. They start and end with their records.

    static bool IsBuffCond(const Buff& buff);
    bool CanSetBuffCond(const Buff& buff) const;
    /// The condition that holds the place which this buff would take.
    Shared<BuffCond> GetCurrentBuffCond(const Buff& buff) const;
    bool IsBurnedCond() const { return IsRunning(BuffEffectId::Burned); }
    bool IsFrozenCond() const { return IsRunning(BuffEffectId::Frozen); }
    bool IsPoisonedCond() const { return IsRunning(BuffEffectId::Poisoned); }
    bool IsElectrifyCond() const { return IsRunning(BuffEffectId::Electrify); }
    bool IsBarrierCond() const { return IsRunning(BuffEffectId::Barrier); }
    bool HasWingman() const { return IsRunning(BuffEffectId::Wingman); }
    bool IsWingmanCond() const { return HasWingman() && IsFamiliar(); }
    /// With the tag of an obstacle: whether the walker is safe from it too.
    bool IsWaterWalkerCond(std::string_view tag = {}) const { return IsWalker(BuffEffectId::WaterWalker, tag); }
    bool IsWallWalkerCond(std::string_view tag = {}) const { return IsWalker(BuffEffectId::WallWalker, tag); }
    bool IsExtraLifeCond() const;
    /// Uses up the oldest extra life, and shows it at `place`.
    void ActiveExtraLife(Ref<Node> place);
    /// Uses up that many without their effect, for a resumed battle.
    void SetUsedExtraLifeCount(int count);
    int GetUsedExtraLifeCount() const { return _usedExtraLifeCount; }

    // Effects at intervals. Each frame the unit asks whether one is due, and then fires it.

    bool IsIncurBurnedEffect() const { return IsDue(BuffEffectId::Burned); }
    bool IsIncurPoisonedEffect() const { return IsDue(BuffEffectId::Poisoned); }
    /// The unit is held still.
    bool IsIncurElectrifyEffect() const { return IsDue(BuffEffectId::Electrify); }
    bool IsIncurDebuffStrike() const { return IsDue(BuffEffectId::DebuffStrike); }
    bool IsIncurVoltStrike() const { return IsDue(BuffEffectId::VoltStrike); }
    bool IsIncurAutoMeteor() const { return IsDue(BuffEffectId::AutoMeteor); }
    bool IsIncurDebuffAutoMeteor() const { return IsDue(BuffEffectId::DebuffAutoMeteor); }
    bool IsIncurVoltAutoMeteor() const { return IsDue(BuffEffectId::VoltAutoMeteor); }
    void BurnedEffect(const DamageProc& damageProc) { DamageTick(BuffEffectId::Burned, damageProc); }
    void PoisonedEffect(const DamageProc& damageProc) { DamageTick(BuffEffectId::Poisoned, damageProc); }
    void UpdateElectrifyEffect();
    void DebuffStrike(Ref<UnitBase> unit) { Strike(BuffEffectId::DebuffStrike, unit); }
    void VoltStrike(Ref<UnitBase> unit) { Strike(BuffEffectId::VoltStrike, unit); }
    void AutoMeteor() { DropMeteors(BuffEffectId::AutoMeteor); }
    void DebuffAutoMeteor() { DropMeteors(BuffEffectId::DebuffAutoMeteor); }
    void VoltAutoMeteor() { DropMeteors(BuffEffectId::VoltAutoMeteor); }
    bool IsSomeRandomIntervalAddBuff() const { return IsRunning(BuffEffectId::RandomIntervalAddBuff); }
    void CountIntervalRandomIntervalAddBuff(float deltaTime);
    bool IsIncurRandomIntervalAddBuff() const;
    void RandomIntervalAddBuff();
    /// Whether a random-interval buff of the category is held and works with the weapon category.
    bool IsActiveRandomeBuff(int targetWeaponCategoryId, int category) const;
    /// These keep several strikes, or meteors, from coming all at once.
    void ResetCoolTimeStrikeCond();
    void ResetCoolTimeAutoMeteorCond();

    // The timers that pass from one agent to the other at a switch

    Timetable GetNextStrikeBuffTimeDict() const { return NextTimes(BuffEffectId::DebuffStrike); }
    float GetVoltStrikeBuffTime() const { return NextTime(BuffEffectId::VoltStrike); }
    Timetable GetNextAutoMeteorBuffTimeDict() const { return NextTimes(BuffEffectId::DebuffAutoMeteor); }
    float GetVoltAutoMeteorBuffTime() const { return NextTime(BuffEffectId::VoltAutoMeteor); }
    void ReInitDebuffStrikeCond(const Timetable& debuffTimes, float voltTime);
    void ReInitDebuffAutoMeteorCond(const Timetable& debuffTimes, float voltTime);
    /// The plain meteor's wait stands still while its agent is off the field.
    void SaveNextBuffEffectRemainingTime();
    void ResetNextBuffEffectTime();

    // Triggers and temporary buffs

    /// Sets off the killer's nova, bomb and blast at the defeated unit.
    void DefeatedActivateBuff(Ref<UnitBase> ownerUnit, Ref<UnitBase> occurUnit) const;
    int GetRecoveryValueWhenDefeated();
    void AddTempBuffByRecovery();
    void AddTempBuffBySuccessfulAttack(const MasterData::Weapon& weapon);
    /// It is neither stacked nor renewed. A time of 0 keeps it.
    void AddAdditionalTempBuffInfo(int buffId, float time);
    /// Adds or renews a special move's buff. False when nothing new is held.
    bool OugiAddBuff(int buffId);
    void ChangeActiveOugiBuffIcon(bool isActive) const;
    void StartRAGEBuff();
    void FinishRAGEBuff();

    // Summons

    /// Summons by one of these effects that is held, trying them in random order.
    void CheckSummonByVeyra(std::vector<int> buffEffectIdList, int veyraId, Vector3 position, Quaternion rotation,
                            bool isLotterySummon);
    /// Preloads whatever the held buffs may summon.
    void MakePool(int veyraId) const;

    // Circles and effects

    void ChangeActiveEffectCircleBuff(bool isActive) const;
    /// Plays the hit effect of that buff effect, if it has one.
    void PlayBuffEffect(int buffEffectId, Ref<Node> target, EffectProc postProc = {}, bool isDisableLoop = true) const;
    /// Shows or hides the barrier and the wingman's shield.
    void ChangeActiveEffectObj(bool isActive) const;
    /// Shows or hides the sparks of an electrified unit.
    void DisplayEffectActive(bool isActive) const;

    // As of the last `RecalcBuff`

    float AttackBuffRate = 1;
    float AmmoSpeedBuffRate = 1;
    int CriticalBuffProbValue = 0;
    int CriticalBuffIncValue = 0;
    float HpBuffRate = 1;
    float HealBuffRate = 1;
    float LvUpHealBuffRate = 1;
    float DropHealBuffRate = 1;

    std::vector<AbilityInfo> AbilityInfoList;
    /// In the order in which they came.
    std::vector<Shared<SkillInfo>> SkillInfoList;

private:
    enum class Column { A, B, C, D, E, F, G };
    static constexpr unsigned FilterSize = 128;

    void OnDestroy() override;

    bool IsFamiliar() const;
    void AddEquipmentBuffs(int veyraId);
    void AddTargetPopupBuff();

    void Hold(const HeldBuff& buffInfo);
    void ClearCache();
    bool MayHold(int buffEffectId) const { return _effectFilter[static_cast<unsigned>(buffEffectId) % FilterSize]; }
    const SharedList<HeldBuff>& InForce(int buffEffectId) const;
    int CountStacked(const BuffData& buff) const;

    static void ShareSkill(const Shared<SkillInfo>& skill, const std::vector<Buff>& buffs, const BuffSource& source,
                           Ref<PlayerUnit> receiver);
    void CheckValidSkillInfo(const BuffData& buff);

    /// Each value grown to its record's level.
    int GetTotalBuffIntValue(Column column, std::initializer_list<int> buffEffectIds, bool isMelee = false) const;
    float AttackIntervalRate(int lengthening) const;
    Buff MultiAttackBuff(int buffEffectId) const;

    void CheckAddBuffCond(const BuffInfo& buffInfo);
    void OnBuffCondChanged(const Shared<BuffCond>& cond, bool isSet);
    void CheckRemoveBuffCond(const BuffData& buff);
    void RemoveBuffCond(Shared<BuffCond> cond);
    Shared<BuffCond> FindCond(int buffEffectId) const;
    std::vector<Shared<BuffCond>> FindConds(int buffEffectId) const;
    bool IsRunning(int buffEffectId) const;
    bool IsWalker(int buffEffectId, std::string_view tag) const;

    bool IsDue(int buffEffectId) const;
    void DamageTick(int buffEffectId, const DamageProc& damageProc);
    void Strike(int buffEffectId, Ref<UnitBase> unit);
    void DropMeteors(int buffEffectId);
    void RandomIntervalAddBuff(BuffCond& cond);
    void Stagger(int debuffEffectId, int voltEffectId, std::string_view spanKey);
    Timetable NextTimes(int buffEffectId) const;
    float NextTime(int buffEffectId) const;
    void SetNextTimes(int debuffEffectId, const Timetable& debuffTimes, int voltEffectId, float voltTime);

    void AddMultipleBuffsBuff(const BuffData& buff);
    void AddExpIncreaseBuff() const;
    void RemoveAfter(int buffId, float seconds);
    bool MakeRoomForOugiCond(const Buff& buff);
    void StartOugiTimer(const BuffData& buff);
    bool StopOugiTimer(int buffId);

    void CheckAddCircleBuff(const Buff& buff);
    Task<> CreateCircleBuff(Buff buff);
    std::vector<Ref<CircleBuff>> Circles() const;
    void ReturnCircle(Ref<CircleBuff> circle) const;
    void InitializeCircleBuff();
    void PlayBuffEffect(std::string name, Ref<Node> target, EffectProc postProc, bool isDisableLoop,
                        bool isRevival) const;
    void PlayAddBuffEffect(const Shared<BuffCond>& cond) const;
    std::vector<Ref<Node>> EffectsOf(const BuffCond& cond) const;
    void CheckDeleteBuffEffect(const BuffCond& cond) const;
    void ShowEffects(int buffEffectId, bool isActive) const;

    Ref<UnitBase> _unit;
    std::function<void()> _onAddInfo;
    std::vector<HeldBuff> _buffInfoList;
    /// A clear bit proves that no effect with that remainder is held.
    std::bitset<FilterSize> _effectFilter;
    mutable OrderedMap<int, SharedList<HeldBuff>> _inForceByEffect;
    /// Oldest first.
    std::vector<Shared<BuffCond>> _conds;
    int _usedExtraLifeCount = 0;
    /// By category.
    OrderedMap<int, Ref<CircleBuff>> _circleBuffDict;
    /// Goes up whenever the circles are given back, so that one that is still loading knows it is not wanted.
    int _circleGeneration = 0;
    /// The timers of special moves' buffs.
    OrderedMap<int, Subscription> _hasTimerDictByBuffId;
    SubscriptionGroup _removalTimers;
};

} // namespace Quor
