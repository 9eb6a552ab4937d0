#pragma once

#include "base/shared.h"
#include "battle/flow/battle_types.h"
#include "engine/scene/object.h"
#include "masterdata/buff_data.h"
#include "protocol/buff_const.h"
#include "protocol/schema/weapons.h"
#include "rules/buff_utility.h"

#include <string>
#include <vector>

namespace Quor {

class BuffManager;
class CapsuleCollider;
class Node;
class UnitBase;

/// The record that travels with a shot: who fired it at whom, how hard, and what the firer's buffs let it do.
/// Attack points are thousandths of the attack rate.
class BulletInfo {
public:
    /// One thing that a shot can do, and how often it has. A blank one cannot run.
    struct BulletBuffInfo {
        bool CanRun() const { return IsUnlimited || Remaining > 0; }
        bool HasRun() const { return RunCount > 0; }
        void CountRun();
        void ResetCount() { RunCount = 0; }
        /// The attack points of past runs stay.
        void Disable();

        bool IsUnlimited = false;
        bool IsCalcBuffedAtk = false;
        int RunCount = 0;
        int Remaining = 0;
        float Distance = 0;
        float SqrDistance = 0;
        float AmmoSpeed = 0;
        int BuffAtk = 0;
        int DebuffAtk = 0;
        int DebuffAtk2 = 0;
    };

    /// Ricochets to the next target. Lobs never do, and lasers only while another target is left.
    struct SpringBulletBuffInfo : BulletBuffInfo {
        bool CanRun() const { return BulletBuffInfo::CanRun() && !IsParabola && (!IsLaser || HasAnotherTarget()); }
        bool HasAnotherTarget() const;

        bool IsParabola = false;
        bool IsLaser = false;
        UnitType TargetType = UnitType::Player;
    };

    /// Turns at a wall and flies back to the firer.
    struct ReturnBulletBuffInfo : BulletBuffInfo {
        bool IsOutward() const { return CanRun() && !HasTurned; }
        bool IsReturn() const { return CanRun() && HasTurned; }
        void ChangeReturn() { HasTurned = true; }

        bool HasTurned = false;
    };

    /// Steers towards the target. A limit of 0 is none.
    struct HomingBulletBuffInfo : BulletBuffInfo {
        float LimitDegPerSec = 0;
        float LimitTime = 0;
        double LastHomingTime = 0;
        double ShotTime = 0;
    };

    /// Stops the bullets of one layer.
    struct ShieldCircleBulletBuffInfo : BulletBuffInfo {
        int TargetLayer = 0;
    };

    /// Bursts into pieces.
    struct SplitBulletBuffInfo : BulletBuffInfo {
        using Forward = BuffConst::SplitForward;
        using Pattern = BuffConst::SplitPattern;
        static constexpr int SplitContMax = 1;

        using BulletBuffInfo::CanRun;
        bool CanRun(float movedValue) const { return CanRun() && movedValue >= Distance; }

        Forward ForwardPattern = Forward::UpDirection;
        Pattern SplitPattern = Pattern::FourDirectTilt;
        std::string Prefab;
        float BulletScale = 1;
        float EffectScale = 1;
    };

    using BuffList = std::vector<Shared<const BuffData>>;

    /// A blank shot, fired by nobody.
    BulletInfo() = default;
    /// With `isInitBuff` the shot gets the modifiers of the unit's own buffs.
    BulletInfo(Ref<UnitBase> unit, const MasterData::Weapon& weapon, bool isInitBuff, bool isHigherAtk = false);
    /// For a weapon whose buffs are in a set of their own.
    BulletInfo(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Ref<BuffManager> buffManager);
    /// For a sibling bullet. What marks it as a buff's own attack is always copied.
    BulletInfo(const BulletInfo& otherInfo, bool isInitBuff);

    // Each of these marks a fresh record as the attack of a buff.
    void InitDebuffStrike(const Shared<const BuffData>& buff);
    void InitVoltStrike(const Shared<const BuffData>& buff);
    void InitDebuffMeteor(const Shared<const BuffData>& buff);
    void InitVoltMeteor(const Shared<const BuffData>& buff);
    void InitCircleBuff(const Shared<const BuffData>& buff, Ref<UnitBase> unit);
    void InitDeathNova(const Shared<const BuffData>& buff);
    void InitDeathBomb(const Shared<const BuffData>& buff);

    /// The buffs that shape a volley. Empty for any other effect.
    const BuffList& GetBuffInfoList(int buffEffectId) const;
    /// The first of those, or the empty buff.
    const Shared<const BuffData>& GetBuff(int buffEffectId) const;
    bool HasBuff(int buffEffectId) const { return !GetBuffInfoList(buffEffectId).empty(); }
    /// The gap between bullets fired side by side.
    static float DoubldeShotDistance();

    bool IsAttackCircle() const { return DebuffCircleBuffInfo.CanRun() || VoltCircleBuffInfo.CanRun(); }
    bool IsShieldCircle() const { return ShieldCircleBuffInfo.CanRun(); }
    bool IsCircle() const { return IsAttackCircle() || IsShieldCircle(); }
    bool IsStrike() const { return DebuffStrikeBuffInfo.HasRun() || VoltStrikeBuffInfo.HasRun(); }
    /// False for a circle's bullet, which only its buff ends.
    bool CanDestroy() const;
    bool IsDeadFromUnit() const;

    int GetBuffAtk() const;
    int GetDebuffAtk(int weaponCategory) const;

    double InitTime = 0;
    int Atk = 0;
    Ref<UnitBase> FromUnit;
    MasterData::Weapon Weapon;
    UnitType TargetType = UnitType::Player;
    Ref<Node> FromTransform;
    /// The firer's target when it fired.
    Ref<Node> ToTransform;
    Ref<CapsuleCollider> TargetCollider;

    int MultiAttackCount = 1;
    float MultiAttackInterval = 0;
    bool MultiAttackLockHeading = false;

    std::vector<DebuffParam> DebuffCondBuffList;
    /// Lends a hit its landing sound.
    Shared<const BuffData> DamagingBuff;

    BulletBuffInfo RageBuffInfo;
    BulletBuffInfo PierceBuffInfo;
    BulletBuffInfo PierceObstacleBuffInfo;
    SpringBulletBuffInfo SpringBuffInfo;
    BulletBuffInfo BoundBuffInfo;
    ReturnBulletBuffInfo ReturnBuffInfo;
    HomingBulletBuffInfo HomingBuffInfo;
    BulletBuffInfo VoltBuffInfo;
    BulletBuffInfo SpreadBuffInfo;
    BulletBuffInfo HeadShotBuffInfo;
    SplitBulletBuffInfo SplitBuffInfo;

    BulletBuffInfo DebuffStrikeBuffInfo;
    BulletBuffInfo VoltStrikeBuffInfo;
    BulletBuffInfo DebuffCircleBuffInfo;
    BulletBuffInfo VoltCircleBuffInfo;
    ShieldCircleBulletBuffInfo ShieldCircleBuffInfo;
    BulletBuffInfo DeathNovaBuffInfo;
    BulletBuffInfo DeathBombBuffInfo;
    BulletBuffInfo DebuffMeteorBuffInfo;
    BulletBuffInfo VoltMeteorBuffInfo;

private:
    /// The held buffs of one volley pattern.
    struct PatternBuffs {
        int BuffEffectId = 0;
        BuffList Buffs;
    };

    void InitFiring(Ref<UnitBase> unit, const MasterData::Weapon& weapon);
    void InitBuffs(BuffManager& buffs, BuffManager& unitBuffs);
    void InitFlightBuffs(BuffManager& buffs);
    void InitHitBuffs(BuffManager& buffs);
    void InitHoming(const BuffData& buff);
    void InitSplit(const BuffData& buff);
    void InitMultiAttack(BuffManager& buffs);
    void InitPatterns(BuffManager& buffs, BuffManager& unitBuffs);
    void InitDebuffCircle(const BuffData& buff);
    void InitVoltCircle(const BuffData& buff);
    void InitShieldCircle(UnitType targetType);
    void InitVoltBuff(float distance, int debuffAtk);
    void InitDebuffCond(int buffId, int thousandthRate);
    void DropModifiers();

    /// Never changed once made, so the bullets of a shot share it.
    Shared<const std::vector<PatternBuffs>> _buffListTable;
};

} // namespace Quor
