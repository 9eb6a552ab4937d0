/*
 * Builds an agent's combat unit from master data and the user's own holdings: its equipment,
 * weapons, three attacks and base values. `Initialize` looks up the agent first, because
 * equipment, hit points and attack are all fetched by its id. Hit points and attack depend on the
 * current level in `UnitStatus`, with buffs applied on top, so both must be taken again when the
 * level changes.
 */
#include "battle/units/player_unit.h"

#include "base/numeric.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/melee_info.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/attacks/player_unit_attacks.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/inventory_stores.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

namespace Quor {
namespace {

using LocalAppConst::EquipmentType;

bool IsArmor(const Shared<Models::UserEquipment>& piece) {
    const auto type = static_cast<EquipmentType>(piece->EquipmentType);
    return type != EquipmentType::Weapon && type != EquipmentType::Familiar;
}

template <class Attack>
Owned<Attack> MakeAttack(Ref<UnitBase> unit) {
    const auto attack = New<Attack>();
    attack->Initialize(unit, true);
    return attack;
}

} // namespace

PlayerUnit::PlayerUnit() = default;
PlayerUnit::~PlayerUnit() = default;

void PlayerUnit::Initialize(int characterId) {
    Veyra = MasterUtility::GetVeyraByCharacterId(characterId);
    UserVeyra = CharacterUtility::GetUserVeyra(Veyra.Id());
    InitEquipment();
    // The long weapon of the pair becomes the unit's weapon; `InitMeleeInfo` looks up the short
    // one separately.
    SetWeapon(MasterUtility::GetWeapon(EquipmentWeapon.LongWeaponId()));
    InitMeleeInfo();
    AttackShoot = MakeAttack<PlayerUnitAttackShoot>(this);
    AttackLaser = MakeAttack<PlayerUnitAttackLaser>(this);
    AttackMelee = MakeAttack<PlayerUnitAttackMelee>(this);
    UnitBase::Initialize(UnitType::Player, characterId);
    // Needs the grade that `InitStatus` writes, so it has to follow the status set-up.
    UnitGrowth = MasterUtility::GetGrowth(Character.CollisionAttackGradeGrowth(), UnitStatus.Grade);
}

void PlayerUnit::InitEquipment() {
    EquipmentWeapon = CharacterUtility::GetEquipment(Veyra.Id(), EquipmentType::Weapon);
    UserEquipments = CharacterUtility::GetUserEquipmentList(Veyra.Id());
    UserEquipmentWeapon = CharacterUtility::GetUserEquipment(Veyra.Id(), EquipmentType::Weapon);
    UserEquipmentArmors = UserEquipments.Where(IsArmor);
}

void PlayerUnit::InitMeleeInfo() {
    // Made even for a weapon without a swing, because `CanMeleeAttack` reads it without a null
    // check.
    MeleeInfo = MakeShared<Quor::MeleeInfo>();
    const MasterData::Weapon weapon = MasterUtility::GetWeapon(EquipmentWeapon.ShortWeaponId());
    if (weapon.CloseCombatAngle() > 0 && weapon.AttackRange() > 0) {
        *MeleeInfo = {.HasAttack = true,
                      .Weapon = weapon,
                      .Angle = static_cast<float>(weapon.CloseCombatAngle()),
                      .AttackRange = ThousandthRateToFloat(weapon.AttackRange())};
    }
}

void PlayerUnit::InitStatus(Status& status) {
    status.Grade = WrapToInt(UserVeyra->Grade);
    // Set ahead of the hit points and attack, which are worked out from the level in `UnitStatus`.
    // The agent starts with full hit points.
    status.Level = 1;
    status.Hp = status.MaxHp = GetMaxHp();
    status.DefaultBulletFireInterval = GetDefaultBulletFireInterval();
    RefreshAtk();
}

void PlayerUnit::RefreshAtk() {
    UnitStatus.Atk = GetAtk(WeaponTakeType::Long);
    UnitStatus.MeleeAtk = GetAtk(WeaponTakeType::Short);
    // Comes last so that the buffs are worked out again from the new base values.
    RecalcBuff();
}

int PlayerUnit::GetMaxHp() const {
    int nonBuffedHp = 0;
    int buffedHp = 0;
    GetMaxHp(nonBuffedHp, buffedHp);
    return buffedHp;
}

void PlayerUnit::GetMaxHp(int& nonBuffedHp, int& buffedHp) const {
    nonBuffedHp = CharacterUtility::GetUserVeyraTotalHp(Veyra.Id(), UnitStatus.Level);
    buffedHp = BuffManager->GetBuffedHpValue(nonBuffedHp);
}

int PlayerUnit::GetAtk(WeaponTakeType takeType) const {
    return CharacterUtility::GetUserVeyraTotalAttack(Veyra.Id(), takeType, UnitStatus.Level);
}

void PlayerUnit::SetBulletLaunchTransform(Ref<Node> launchPoint) {
    BulletLaunchTransform = launchPoint;
    _initBulletLaunchPositionY = launchPoint->Position().y;
}

bool PlayerUnit::CanMeleeAttack(Ref<Node> target) {
    // The flag is tested first, so targets are looked for only when the weapon has both a swing
    // angle and a reach.
    return MeleeInfo->HasAttack && BattleManager::HasMeleeAttackTarget(this, target);
}

bool PlayerUnit::IsSpecialEquipment() const {
    return CharacterUtility::IsSpecialEquipment(Veyra.Id(), EquipmentWeapon.Id());
}

} // namespace Quor
