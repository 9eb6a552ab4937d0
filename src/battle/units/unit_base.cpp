/*
 * Runs the life of a battle unit from setup to its return to the pool, along with its buffs,
 * targets and hit flash. `Initialize` builds the buff set and, for units other than the player's,
 * the weapons; `Dispose` makes the unit ready for another `Initialize`. The buff set reports
 * changes through a callback to `RecalcBuff`, which derives the effective attack and fire interval
 * in `UnitStatus` from the base values. The per-frame checks and `CheckDebuffCond` use
 * `BuffManager` without a test, so they must come after `Initialize`.
 */
#include "battle/units/unit_base.h"

#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/async/wait.h"
#include "engine/physics/collider.h"
#include "engine/render/world/renderer.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/math_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "rules/buff_utility.h"

namespace Quor {

UnitBase::UnitBase() = default;
UnitBase::~UnitBase() = default;

// The order counts. The weapon conditions and the buff set must exist before
// `LoadAllWeaponsBullet`, which reads the first and adds weapon buffs to the second. `InitStatus`
// comes after it, when attack and fire interval are already filled in from the weapon.
void UnitBase::Initialize(UnitType unitType, int characterId) {
    if (IsInitialized) {
        return;
    }
    IsInitialized = true;
    Type = unitType;
    TargetType = unitType == UnitType::Enemy ? UnitType::Player : UnitType::Enemy;
    Character = MasterUtility::GetCharacter(characterId);
    RespawnRootCharacterId = 0;
    _attackHeightLimit = MasterUtility::GetConstRate("attack_height_limit");
    _emissionIntervalMillisec = MasterUtility::GetConstInt("battle_damage_emission_interval");
    _emissionColor = MasterUtility::GetConstString("battle_damage_emission_color");

    if (unitType != UnitType::Player) {
        // A pooled unit still holds the weapons of its last life, whose buffs went with its old buff set.
        Weapon = ChainWeapon = ChainWeapon2 = {};
        // Emptying the weapons also matters to `ChangeWeapon`, which skips a weapon whose id is
        // already in hand; a pooled unit given the same one again would otherwise miss its buffs.
        SlaveWeapons.clear();
    }
    InitWeaponCondition();
    InitializeBuffs();
    if (unitType != UnitType::Player) {
        LoadAllWeaponsBullet();
    }
    InitStatus(UnitStatus);
    if (BulletLaunchTransform) {
        _initBulletLaunchPositionY = BulletLaunchTransform->Position().y;
    }
}

void UnitBase::InitializeBuffs() {
    if (BuffManager) {
        // The old set is shut down before it is replaced. After `Dispose` of the unit this is a
        // second call on the same set, as the pointer is kept there.
        BuffManager->Dispose();
    }
    BuffManager = New<Quor::BuffManager>();
    const auto recalc = [this] { RecalcBuff(); };
    if (Type == UnitType::Player) {
        BuffManager->InitializePlayer(recalc, this);
    } else {
        BuffManager->InitializeAIUnit(recalc, this, {}, true);
    }
}

void UnitBase::Dispose() {
    // Without this the next `Initialize` would return at once and the pooled unit would keep its
    // old character.
    IsInitialized = false;
    if (BuffManager) {
        BuffManager->Dispose();
    }
    GetNode()->SetActive(false);
    OnDispose();
}

// Starts from the unbuffed values each time, so repeated calls don't stack a buff on itself.
void UnitBase::RecalcBuff() {
    Status& status = UnitStatus;
    status.BuffedAtk = BuffManager ? BuffManager->GetBuffedAttackValue(status.Atk) : status.Atk;
    status.BulletFireInterval = BuffManager ? BuffManager->CalcAttackSpeedBuff(status.DefaultBulletFireInterval)
                                            : status.DefaultBulletFireInterval;
}

std::pair<int, int> UnitBase::GetCurrentAndMaxHp() const {
    if (Type != UnitType::Player) {
        return {UnitStatus.Hp, UnitStatus.MaxHp};
    }
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    return {player->HitPoint, player->MaxHitPoint};
}

int UnitBase::GetCurrentHpPercentage() const {
    const auto [current, max] = GetCurrentAndMaxHp();
    return MathUtility::CalcPercentage(current, max, true);
}

int UnitBase::GetCurrentHpPerMille() const {
    const auto [current, max] = GetCurrentAndMaxHp();
    return MathUtility::CalcPerMille(current, max, true);
}

void UnitBase::InitCapsuleColliderInfo(Ref<CapsuleCollider> collider, float scale, UnitType unitType, bool isFly,
                                       bool isPhysicalFix) {
    Collider = collider;
    CapsuleColliderInfo = {collider, scale, unitType, isFly, isPhysicalFix};

    // Walker buffs from equipment and skills are there before the capsule is.
    if (BuffManager && BuffManager->IsWaterWalkerCond()) {
        CapsuleColliderInfo.AddBuff(BuffEffectId::WaterWalker);
    }
    if (BuffManager && BuffManager->IsWallWalkerCond()) {
        CapsuleColliderInfo.AddBuff(BuffEffectId::WallWalker);
    }
}

// Replaces only the first target and leaves further entries alone. `NearestTargetObject` isn't
// touched, and `AimedObject` still prefers it when it is set.
void UnitBase::InitializeTarget(Ref<Node> target, Ref<CapsuleCollider> targetCollider) {
    if (TargetObjects.empty()) {
        TargetObjects.emplace_back();
    }
    TargetObjects.front() = target;
    NearestTargetCollider = targetCollider;
}

Ref<Node> UnitBase::GetBulletLaunchTransform() const {
    return BulletLaunchTransform ? BulletLaunchTransform : GetNode();
}

// If the launch point stood at height 1.2 during `Initialize` and an animation lifts it to 1.8,
// shots still leave at 1.2, while x and z follow the animation.
Vector3 UnitBase::BulletLaunchPosition() const {
    if (!BulletLaunchTransform) {
        return GetNode()->Position();
    }
    return BulletLaunchTransform->Position().WithY(_initBulletLaunchPositionY);
}

void UnitBase::SetIsHide(bool isHide) {
    _isHide = isHide;
    if (Collider) {
        Collider->SetEnabled(!isHide);
    }
}

// A unit without an attack handler is free to turn.
bool UnitBase::CanChangeHeading() const {
    return !_attackHandler || _attackHandler->CanChangeHeading();
}

void UnitBase::CheckDebuffCond(const std::vector<DebuffParam>& debuffs, int attackerAtk) {
    for (const DebuffParam& debuff : debuffs) {
        // The checks stop at the first failure: no draw is made for a buff that can't be set, and
        // immunity is asked only after a won draw. The effect plays only if the buff was really
        // added.
        const bool takesHold = BuffManager->CanSetBuffCond(debuff.Buff) &&
                               Utility::LotteryByThousandthRate(debuff.ThousandthRate) &&
                               !BuffManager->IsImmuneDebuff(debuff.Buff);
        if (takesHold && BuffManager->AddBuffInfo(debuff.Buff, {.DamageValue = attackerAtk})) {
            BuffManager->PlayBuffEffect(debuff.Buff->BuffEffectId, GetNode());
        }
    }
}

void UnitBase::CheckRandomIntervalAddBuff(float deltaTime) {
    if (!CanRandomIntervalAddBuff() || !BuffManager->IsSomeRandomIntervalAddBuff()) {
        return;
    }
    // Time is counted before the test, so an interval that ends in this frame takes effect in it.
    BuffManager->CountIntervalRandomIntervalAddBuff(deltaTime);
    if (BuffManager->IsIncurRandomIntervalAddBuff()) {
        BuffManager->RandomIntervalAddBuff();
    }
}

// Dead, hidden, frozen or electrified units fire none of these, and nobody does while the battle's
// `IsReady` is set.
bool UnitBase::CanFireBuffWeapons() const {
    return CanStrikeShot() && !BattleManager::Instance()->IsReady;
}

void UnitBase::CheckStrikeBuff() {
    if (!CanFireBuffWeapons()) {
        return;
    }
    if (BuffManager->IsIncurDebuffStrike()) {
        BuffManager->DebuffStrike(this);
    }
    if (BuffManager->IsIncurVoltStrike()) {
        BuffManager->VoltStrike(this);
    }
}

// The three are tested separately, so more than one can go off in the same frame.
void UnitBase::CheckAutoWeaponBuff() {
    if (!CanFireBuffWeapons()) {
        return;
    }
    if (BuffManager->IsIncurAutoMeteor()) {
        BuffManager->AutoMeteor();
    }
    if (BuffManager->IsIncurDebuffAutoMeteor()) {
        BuffManager->DebuffAutoMeteor();
    }
    if (BuffManager->IsIncurVoltAutoMeteor()) {
        BuffManager->VoltAutoMeteor();
    }
}

Task<> UnitBase::EmmissionMaterials() {
    // The hits of one frame share a flash.
    const int frame = Time::FrameCount();
    // `exchange` stores this frame and yields the previous one; the initial -1 lets the first hit
    // through.
    if (std::exchange(_emissionFrame, frame) == frame) {
        co_return;
    }
    // Gathered once and then kept, inactive children included, so a part that is switched on later
    // flashes too.
    if (_emissiveMaterials.empty()) {
        _emissiveMaterials = GetComponentsInChildren<Tint>(Inactive::Include);
    }
    // An interval below 1 turns the flash off.
    if (_emissionIntervalMillisec < 1) {
        co_return;
    }
    SetEmission(ParseColor(_emissionColor).value_or(Color::Red));
    // The conversion turns milliseconds into seconds: 50 becomes 0.05.
    co_await Delay(ThousandthRateToFloat(_emissionIntervalMillisec));
    ResetEmmisiveMaterial();
}

// `OnDisable` calls this too, so a unit that is switched off in mid-flash doesn't come back lit.
void UnitBase::ResetEmmisiveMaterial() {
    SetEmission(Color::Black);
}

void UnitBase::SetEmission(const Color& color) {
    for (const Ref<Tint>& tint : _emissiveMaterials) {
        // The list is cached, so a `Tint` may have gone since it was gathered.
        if (tint) {
            tint->Emission = color;
        }
    }
}

} // namespace Quor
