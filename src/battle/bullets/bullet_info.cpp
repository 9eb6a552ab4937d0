/*
 * Builds the record that a shot carries from its firer, its weapon and the buffs behind them, and
 * adds up the attack points that the shot has gained or lost. InitFiring comes before InitBuffs,
 * because InitMultiAttack reads the Weapon that it stores. In flight the modifiers act as
 * counters: CountRun notes a run, and GetBuffAtk and GetDebuffAtk turn the counts and points into
 * two separate sums. An attack made by a buff starts from a finished record and is then marked by
 * one of the public Init methods. Most of those marks have one run counted from the start, while
 * the two death marks are read through IsUnlimited.
 */
#include "battle/bullets/bullet_info.h"

#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player_manager.h"
#include "battle/units/unit_base.h"
#include "engine/physics/collider.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/weapons.h"
#include "protocol/local_app_const.h"
#include "rules/queries/skills.h"

#include <algorithm>
#include <array>

namespace Quor {

namespace {

using Modifier = BulletInfo::BulletBuffInfo;

constexpr int FullAttackPoints = 1000;

// Only the effects listed here and in the next table can get a row in _buffListTable. For any
// other effect GetBuffInfoList answers with an empty list, even when the firer holds such buffs,
// so a new volley pattern has to be added to one of them.
constexpr std::array OwnPatternEffects{BuffEffectId::FrontShot,    BuffEffectId::MultiDirectionShot,
                                       BuffEffectId::DiagonalShot, BuffEffectId::SideShot,
                                       BuffEffectId::RearShot,     BuffEffectId::Barrage,
                                       BuffEffectId::LandingShot};
constexpr std::array FamiliarPatternEffects{BuffEffectId::FamiliarFrontShot, BuffEffectId::FamiliarDiagonalShot};

/// For modifiers whose points count from the start.
Modifier CountedOnce(Modifier modifier) {
    modifier.CountRun();
    return modifier;
}

// However often the modifier ran, its gain counts once: 200 points after three runs are still 200.
int AddedOnceRun(const Modifier& modifier) {
    return modifier.HasRun() ? modifier.BuffAtk : 0;
}

int TakenOnceRun(const Modifier& modifier) {
    return modifier.HasRun() ? modifier.DebuffAtk : 0;
}

// The loss grows with the runs: 150 points after two runs take 300, and before the first run
// nothing.
int TakenPerRun(const Modifier& modifier) {
    return modifier.RunCount * modifier.DebuffAtk;
}

int CountTargets(UnitType targetType) {
    switch (targetType) {
    case UnitType::Player:
        return PlayerManager::Instance()->GetPlayer() ? 1 : 0;
    case UnitType::Enemy:
        return BattleManager::Instance()->GetEnemyRemaining();
    case UnitType::Familiar:
        // Without braces this declaration has to stay in the last case. A label after it would
        // jump past the initialisation, which C++ does not allow.
        const auto battle = BattleManager::Instance();
        return battle->CurrentTemporaryFamiliarCount() + battle->CurrentFamiliarCount;
    }
    return 0;
}

} // namespace

// With Remaining 2, one run leaves RunCount 1 and Remaining 1. An unlimited modifier may start at
// Remaining 0, and the floor keeps it there while RunCount goes on rising.
void BulletInfo::BulletBuffInfo::CountRun() {
    ++RunCount;
    Remaining = std::max(Remaining - 1, 0);
}

void BulletInfo::BulletBuffInfo::Disable() {
    IsUnlimited = false;
    Remaining = 0;
}

// The one added to RunCount stands for the target of the first hit. With three targets left,
// RunCount 0 and 1 pass, and at 2 the test 3 < 3 fails, so a laser makes two ricochets. The
// targets are counted anew at each call.
bool BulletInfo::SpringBulletBuffInfo::HasAnotherTarget() const {
    return RunCount + 1 < CountTargets(TargetType);
}

// With isInitBuff the unit must have a BuffManager, which then serves both for the weapon's buffs
// and for the familiar patterns.
BulletInfo::BulletInfo(Ref<UnitBase> unit, const MasterData::Weapon& weapon, bool isInitBuff, bool isHigherAtk) {
    InitFiring(unit, weapon);
    // Has to follow InitFiring, which would otherwise put the plain Atk back.
    if (isHigherAtk) {
        Atk = unit->UnitStatus.GetHigherAtk();
    }
    if (isInitBuff) {
        InitBuffs(*unit->BuffManager, *unit->BuffManager);
    }
}

BulletInfo::BulletInfo(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Ref<BuffManager> buffManager) {
    InitFiring(unit, weapon);
    // A bullet may outlive its firer's buffs.
    InitBuffs(*buffManager, unit->BuffManager ? *unit->BuffManager : *buffManager);
}

// The plain copy comes first, so with isInitBuff the run counts carry over, and with them the
// losses of past ricochets and pierces. The pattern table is shared with the source, not built
// again.
BulletInfo::BulletInfo(const BulletInfo& otherInfo, bool isInitBuff) : BulletInfo(otherInfo) {
    InitTime = Time::Now();
    // A copy homes for as long as it flies.
    HomingBuffInfo.ShotTime = 0;
    HomingBuffInfo.LimitTime = 0;
    if (!isInitBuff) {
        DropModifiers();
    }
}

void BulletInfo::InitFiring(Ref<UnitBase> unit, const MasterData::Weapon& weapon) {
    InitTime = Time::Now();
    Atk = unit->UnitStatus.Atk;
    FromUnit = unit;
    Weapon = weapon;
    TargetType = unit->TargetType;
    FromTransform = unit->GetNode();
    ToTransform = unit->AimedObject();
    TargetCollider = unit->NearestTargetCollider;

    // Stored whether or not a ricochet buff is held. They only matter once InitFlightBuffs has set
    // Remaining above 0.
    SpringBuffInfo.IsParabola = MasterUtility::IsParabola(weapon);
    SpringBuffInfo.IsLaser = MasterUtility::IsLaser(weapon);
    SpringBuffInfo.TargetType = TargetType;
}

void BulletInfo::InitBuffs(BuffManager& buffs, BuffManager& unitBuffs) {
    InitFlightBuffs(buffs);
    InitHitBuffs(buffs);
    InitMultiAttack(buffs);
    InitPatterns(buffs, unitBuffs);
}

// DamagingBuff goes to the last writer: ricochet replaces pierce here, and InitHitBuffs lets volt
// chain replace both.
void BulletInfo::InitFlightBuffs(BuffManager& buffs) {
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Pierce)) {
        PierceBuffInfo = {.IsUnlimited = true, .DebuffAtk = BuffValues::Pierce(*buff).Loss()};
        DamagingBuff = buff;
    }
    PierceObstacleBuffInfo.IsUnlimited = buffs.HasBuffEffect(BuffEffectId::PierceObstacle);
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Ricochet)) {
        const BuffValues::Ricochet ricochet(*buff);
        // Set field by field, since assigning a whole new struct would wipe the IsParabola,
        // IsLaser and TargetType that InitFiring has stored.
        SpringBuffInfo.Remaining = ricochet.Times();
        SpringBuffInfo.DebuffAtk = ricochet.Loss();
        DamagingBuff = buff;
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::WallBounce)) {
        const BuffValues::WallBounce bounce(*buff);
        BoundBuffInfo = {.Remaining = bounce.Times(), .DebuffAtk = bounce.Loss()};
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Boomerang)) {
        const BuffValues::Boomerang boomerang(*buff);
        ReturnBuffInfo.IsUnlimited = true;
        ReturnBuffInfo.DebuffAtk = boomerang.Loss();
        ReturnBuffInfo.DebuffAtk2 = boomerang.LossOnReturn();
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Homing)) {
        InitHoming(*buff);
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Split)) {
        InitSplit(*buff);
    }
}

void BulletInfo::InitHitBuffs(BuffManager& buffs) {
    for (const auto& held : buffs.GetBuffInfoList(BuffEffectId::DebuffOnHit)) {
        const BuffValues::DebuffOnHit debuff(*held->Buff);
        InitDebuffCond(debuff.Buff(), debuff.Chance());
    }
    if (buffs.HasBuffEffect(BuffEffectId::Rage)) {
        // The rage points are read once, when the record is made. The run counted in advance makes
        // GetBuffAtk add them from the start.
        RageBuffInfo = CountedOnce({.IsUnlimited = true, .BuffAtk = buffs.GetRageBuffAttack()});
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::VoltChain)) {
        const BuffValues::VoltChain volt(*buff);
        InitVoltBuff(volt.Reach(), volt.Loss());
        DamagingBuff = buff;
    }
    if (const auto buff = buffs.GetBuffByBuffEffectId(BuffEffectId::Spread)) {
        const BuffValues::Spread sparks(*buff);
        const float distance = sparks.Reach();
        SpreadBuffInfo = {.Remaining = sparks.Count(),
                          .Distance = distance,
                          .SqrDistance = distance * distance,
                          .AmmoSpeed = sparks.Speed(),
                          .DebuffAtk = sparks.Loss()};
    }
    HeadShotBuffInfo.IsUnlimited = buffs.HasBuffEffect(BuffEffectId::HeadShot);
}

void BulletInfo::InitHoming(const BuffData& buff) {
    const BuffValues::Homing homing(buff);
    const float turnSeconds = homing.TurnTime();
    HomingBuffInfo.IsUnlimited = true;
    // 90 degrees in 0.5 seconds give a limit of 180 per second. A turn time of 0 must not be
    // divided by, and gives 0, which means no limit.
    HomingBuffInfo.LimitDegPerSec = turnSeconds > 0 ? static_cast<float>(homing.Degrees()) / turnSeconds : 0;
    HomingBuffInfo.LimitTime = homing.Duration();
    HomingBuffInfo.ShotTime = Time::Now();
    HomingBuffInfo.LastHomingTime = Time::Now();
}

void BulletInfo::InitSplit(const BuffData& buff) {
    const BuffValues::Split split(buff);
    // One run uses this up, and GetDebuffAtk takes the split's loss only when Remaining has
    // reached 0.
    SplitBuffInfo.Remaining = SplitBulletBuffInfo::SplitContMax;
    SplitBuffInfo.Distance = split.Distance();
    SplitBuffInfo.ForwardPattern = split.Forward();
    SplitBuffInfo.SplitPattern = split.Pattern();
    SplitBuffInfo.DebuffAtk = split.Loss();
    SplitBuffInfo.Prefab = split.Bullet();
    SplitBuffInfo.BulletScale = split.BulletScale();
    SplitBuffInfo.EffectScale = split.EffectScale();
}

void BulletInfo::InitMultiAttack(BuffManager& buffs) {
    // When both effects are held, the familiar one wins and the other is ignored. Without a buff,
    // or with a weapon that cannot multi-attack, the count stays at 1.
    const bool isFamiliar = buffs.HasBuffEffect(BuffEffectId::FamiliarMultiAttack);
    const int effectId = isFamiliar ? BuffEffectId::FamiliarMultiAttack : BuffEffectId::MultiAttack;
    const auto buff = buffs.GetBuffByBuffEffectId(effectId);
    if (buff && MasterUtility::CanMultiAttack(Weapon)) {
        const BuffValues::MultiAttack series(*buff);
        MultiAttackCount = series.Count();
        MultiAttackInterval = series.Gap();
        MultiAttackLockHeading = buffs.IsMultiAttackLockHeading(effectId);
    }
}

// The familiar patterns come from the unit's buffs, even if the weapon has a set of its own. When
// no pattern is held the table stays null, which GetBuffInfoList has to allow for.
void BulletInfo::InitPatterns(BuffManager& buffs, BuffManager& unitBuffs) {
    std::vector<PatternBuffs> table;
    const auto add = [&table](const BuffManager& source, int effectId) {
        if (!source.HasBuffEffect(effectId)) {
            return;
        }
        table.push_back({.BuffEffectId = effectId});
        for (const auto& held : source.GetBuffInfoList(effectId)) {
            table.back().Buffs.push_back(held->Buff);
        }
    };
    for (const int effectId : OwnPatternEffects) {
        add(buffs, effectId);
    }
    for (const int effectId : FamiliarPatternEffects) {
        add(unitBuffs, effectId);
    }
    if (!table.empty()) {
        _buffListTable = Share(std::move(table));
    }
}

// Strike, circle, meteor and death marks are left alone on purpose of the copy rule, but the
// debuffs and the volt that such a mark brought along are cleared. A copied volt strike therefore
// keeps its gain and loses its VoltBuffInfo.
void BulletInfo::DropModifiers() {
    MultiAttackCount = 1;
    MultiAttackInterval = 0;
    MultiAttackLockHeading = false;
    DebuffCondBuffList.clear();
    DamagingBuff = nullptr;
    _buffListTable = nullptr;

    RageBuffInfo = {};
    PierceBuffInfo = {};
    PierceObstacleBuffInfo = {};
    SpringBuffInfo = {};
    BoundBuffInfo = {};
    ReturnBuffInfo = {};
    HomingBuffInfo = {};
    VoltBuffInfo = {};
    SpreadBuffInfo = {};
    HeadShotBuffInfo = {};
    SplitBuffInfo = {};
}

// The mark has a counted run but is neither unlimited nor has runs remaining, so HasRun is true
// and CanRun false. IsStrike therefore asks for HasRun.
void BulletInfo::InitDebuffStrike(const Shared<const BuffData>& buff) {
    const BuffValues::DebuffStrike strike(*buff);
    DebuffStrikeBuffInfo = CountedOnce({.BuffAtk = strike.Gain()});
    InitDebuffCond(strike.Buff(), strike.Chance());
}

// InitVoltBuff replaces the values of a volt chain that the firer's buffs may have set, whereas
// InitDebuffCond adds to the debuffs already listed.
void BulletInfo::InitVoltStrike(const Shared<const BuffData>& buff) {
    const BuffValues::VoltStrike strike(*buff);
    VoltStrikeBuffInfo = CountedOnce({.BuffAtk = strike.Gain()});
    InitVoltBuff(strike.Reach(), strike.Loss());
}

void BulletInfo::InitDebuffMeteor(const Shared<const BuffData>& buff) {
    const BuffValues::DebuffAutoMeteor meteor(*buff);
    DebuffMeteorBuffInfo = CountedOnce({.BuffAtk = meteor.Gain()});
    InitDebuffCond(meteor.Buff(), meteor.Chance());
}

void BulletInfo::InitVoltMeteor(const Shared<const BuffData>& buff) {
    const BuffValues::VoltAutoMeteor meteor(*buff);
    VoltMeteorBuffInfo = CountedOnce({.BuffAtk = meteor.Gain()});
    InitVoltBuff(meteor.Reach(), meteor.Loss());
}

void BulletInfo::InitCircleBuff(const Shared<const BuffData>& buff, Ref<UnitBase> unit) {
    switch (buff->BuffEffectId) {
    case BuffEffectId::DebuffCircle:
        DamagingBuff = buff;
        InitDebuffCircle(*buff);
        break;
    case BuffEffectId::VoltCircle:
        DamagingBuff = buff;
        InitVoltCircle(*buff);
        break;
    case BuffEffectId::ShieldCircle:
        InitShieldCircle(unit->TargetType);
        break;
    default:
        break;
    }
}

// IsUnlimited makes IsAttackCircle true, and the counted run makes CanDestroy false. A circle
// needs both.
void BulletInfo::InitDebuffCircle(const BuffData& buff) {
    const BuffValues::DebuffCircle circle(buff);
    DebuffCircleBuffInfo = CountedOnce({.IsUnlimited = true, .DebuffAtk = circle.Loss()});
    InitDebuffCond(circle.Buff(), circle.Chance());
}

void BulletInfo::InitVoltCircle(const BuffData& buff) {
    const BuffValues::VoltCircle circle(buff);
    VoltCircleBuffInfo = CountedOnce({.IsUnlimited = true, .DebuffAtk = circle.Loss()});
    InitVoltBuff(circle.Reach(), circle.VoltLoss());
}

// The layer follows the side that the unit aims at, and is kept as an index, not as a mask.
void BulletInfo::InitShieldCircle(UnitType targetType) {
    const auto layer = targetType == UnitType::Enemy ? BattleLayers::EnemyBullet : BattleLayers::PlayerBullet;
    ShieldCircleBuffInfo = {CountedOnce({.IsUnlimited = true}), Layers::Index(layer)};
}

// The buff gives the points that are kept, while GetDebuffAtk needs those that are lost: 300 kept
// are stored as a loss of 700. The clamp holds the loss between 0 and 1000, so it can never become
// a gain.
void BulletInfo::InitDeathNova(const Shared<const BuffData>& buff) {
    const int keptPoints = std::clamp(BuffValues::DeathNova(*buff).Attack(), 0, FullAttackPoints);
    DeathNovaBuffInfo = {.IsUnlimited = true, .DebuffAtk = FullAttackPoints - keptPoints};
}

void BulletInfo::InitDeathBomb(const Shared<const BuffData>& buff) {
    DeathBombBuffInfo = {.IsUnlimited = true, .BuffAtk = BuffValues::DeathBomb(*buff).Gain()};
}

void BulletInfo::InitVoltBuff(float distance, int debuffAtk) {
    VoltBuffInfo = {
        .IsUnlimited = true, .Distance = distance, .SqrDistance = distance * distance, .DebuffAtk = debuffAtk};
}

// An id without a buff is skipped, so the list holds no null entries. A rate of 250 means 25
// percent.
void BulletInfo::InitDebuffCond(int buffId, int thousandthRate) {
    if (const auto debuff = MasterUtility::GetBuff(buffId)) {
        DebuffCondBuffList.push_back({debuff, thousandthRate});
    }
}

// The empty list is static because callers get a reference, which must stay valid after the
// return.
const BulletInfo::BuffList& BulletInfo::GetBuffInfoList(int buffEffectId) const {
    static const BuffList none;
    if (!_buffListTable) {
        return none;
    }
    const auto found = std::ranges::find(*_buffListTable, buffEffectId, &PatternBuffs::BuffEffectId);
    return found == _buffListTable->end() ? none : found->Buffs;
}

const Shared<const BuffData>& BulletInfo::GetBuff(int buffEffectId) const {
    const BuffList& buffs = GetBuffInfoList(buffEffectId);
    return buffs.empty() ? BuffData::Empty() : buffs.front();
}

float BulletInfo::DoubldeShotDistance() {
    const float width = MasterUtility::GetConstRate("double_shot_width");
    return width > 0 ? width : 1;
}

bool BulletInfo::CanDestroy() const {
    return !DebuffCircleBuffInfo.HasRun() && !VoltCircleBuffInfo.HasRun() && !ShieldCircleBuffInfo.HasRun();
}

// A blank record has no FromUnit and counts as dead. The null tests must come before IsDead is
// called.
bool BulletInfo::IsDeadFromUnit() const {
    return !FromUnit || !FromTransform || FromUnit->IsDead();
}

int BulletInfo::GetBuffAtk() const {
    int points = AddedOnceRun(RageBuffInfo) + AddedOnceRun(DebuffStrikeBuffInfo) + AddedOnceRun(DebuffMeteorBuffInfo);
    // The gain of a volt strike or meteor applies only until the volt has run. After that
    // VoltBuffInfo's loss counts in GetDebuffAtk instead.
    if (!VoltBuffInfo.HasRun()) {
        points += AddedOnceRun(VoltStrikeBuffInfo) + AddedOnceRun(VoltMeteorBuffInfo);
    }
    if (DeathBombBuffInfo.IsUnlimited) {
        points += DeathBombBuffInfo.BuffAtk;
    }
    return points;
}

// Returns the loss as a positive number. A ricochet loss of 200 after two runs and a pierce loss
// of 100 after one give 400 + 100 = 500, or 400 for a grenade, which pays nothing for piercing.
int BulletInfo::GetDebuffAtk(int weaponCategory) const {
    int points = TakenPerRun(SpringBuffInfo) + TakenPerRun(BoundBuffInfo) + TakenOnceRun(DebuffCircleBuffInfo);
    if (weaponCategory != LocalAppConst::WeaponCategory::Grenade) {
        points += TakenPerRun(PierceBuffInfo);
    }
    // Needs no counted run: the outward loss applies from the start and the other one after the
    // turn. Disable ends both, unlike the losses that are read from RunCount.
    if (ReturnBuffInfo.CanRun()) {
        points += ReturnBuffInfo.IsOutward() ? ReturnBuffInfo.DebuffAtk : ReturnBuffInfo.DebuffAtk2;
    }
    // The volt's loss replaces the circle's and is not added to it. With 400 for the circle and
    // 600 for the volt, the loss is 400 before the volt runs and 600 after.
    points += VoltBuffInfo.HasRun() ? VoltBuffInfo.DebuffAtk : TakenOnceRun(VoltCircleBuffInfo);
    if (SpreadBuffInfo.IsCalcBuffedAtk) {
        points += TakenOnceRun(SpreadBuffInfo);
    }
    // Remaining is also 0 in a shot that cannot split, and there TakenOnceRun gives 0 because no
    // run was counted.
    if (SplitBuffInfo.Remaining == 0) {
        points += TakenOnceRun(SplitBuffInfo);
    }
    if (DeathNovaBuffInfo.IsUnlimited) {
        points += DeathNovaBuffInfo.DebuffAtk;
    }
    return points;
}

} // namespace Quor
