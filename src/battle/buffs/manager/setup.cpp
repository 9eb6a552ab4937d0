/*
 * Fills a unit's buff manager when the unit is set up and empties it when the unit goes. A
 * player's unit draws on stored abilities, character skills and equipment, while an AI unit draws
 * on character skills, one weapon and buffs that the targeted player's unit imposes. Both ways
 * first dispose of what was held before and finish with a recalculation of the rates. Each buff is
 * added with its source, which later serves to find it again or to apply the right level.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/current_player.h"
#include "battle/units/player_unit.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

namespace Quor {

namespace {

MasterData::Weapon LongRangeWeaponOf(int equipmentId) {
    return MasterUtility::GetWeaponByEquipmentId(equipmentId, /*isLong=*/true);
}

} // namespace

void BuffManager::InitializeCommon(std::function<void()> onAddInfo, Ref<UnitBase> unit) {
    // Must come before the assignments below, as Dispose drops the callback and would otherwise
    // discard the new one.
    Dispose();
    AbilityInfoList.clear();
    SkillInfoList.clear();
    _onAddInfo = std::move(onAddInfo);
    _unit = unit;
}

void BuffManager::InitializePlayer(std::function<void()> onAddInfo, Ref<UnitBase> unit) {
    InitializeCommon(std::move(onAddInfo), unit);
    for (const auto& userAbility : GetDataStore<UserAbilitiesDataStore>()->List) {
        AddAbilityInfo(*userAbility);
    }
    const int characterId = unit->Character.Id();
    if (unit->CanAddCharacterSkill()) {
        AddCharacterSkill(characterId);
    }
    // Equipment is kept per veyra, so the character id is translated first.
    AddEquipmentBuffs(CharacterUtility::GetVeyraIdByCharacterId(characterId));
    RecalcBuff();
}

void BuffManager::InitializeAIUnit(std::function<void()> onAddInfo, Ref<UnitBase> unit,
                                   const MasterData::Weapon& weapon, bool isAddSkillAndBuff) {
    InitializeCommon(std::move(onAddInfo), unit);
    // Without this flag the manager starts with no buffs, and the recalculation below merely
    // resets the rates.
    if (isAddSkillAndBuff) {
        if (unit->CanAddCharacterSkill()) {
            AddCharacterSkill(unit->Character.Id());
        }
        // A valid weapon from the caller takes precedence over the one the unit carries.
        AddWeaponBuff(weapon.IsValid() ? weapon : unit->Weapon);
        AddTargetPopupBuff();
    }
    RecalcBuff();
}

void BuffManager::Dispose() {
    // The callback goes first, so that a recalculation during the teardown no longer reaches the
    // unit. The timers follow before the list is cleared, because they refer to buffs in it.
    _onAddInfo = nullptr;
    for (const auto& [buffId, timer] : _hasTimerDictByBuffId) {
        timer.Dispose();
    }
    _hasTimerDictByBuffId.clear();
    _removalTimers.Clear();
    ClearBuffInfoList();
    InitializeCircleBuff();
}

void BuffManager::OnDestroy() {
    Dispose();
}

bool BuffManager::IsFamiliar() const {
    return _unit && _unit->Type == UnitType::Familiar;
}

void BuffManager::AddAbilityInfo(const Server::Models::UserAbility& userAbility) {
    const int abilityId = static_cast<int>(userAbility.AbilityId);
    const int level = static_cast<int>(userAbility.Level);
    const MasterData::AbilitySpec abilitySpec = MasterUtility::GetAbilitySpec(abilityId, level);
    // An ability below level 1 or without a spec leaves no trace, neither in AbilityInfoList nor
    // among the buffs.
    if (level < 1 || !abilitySpec.IsValid()) {
        return;
    }
    const MasterData::Spec spec = MasterUtility::GetSpec(abilitySpec.SpecId());
    // Listed whether or not its buffs are accepted, because GetInitSkillSelectCount reads the spec
    // from here.
    AbilityInfoList.push_back({abilityId, spec});
    AddBuffInfo(MasterUtility::GetBuffList(spec), {.AbilityId = abilityId});
}

void BuffManager::AddCharacterSkill(int characterId) {
    for (const int skillId : MasterUtility::GetCharacter(characterId).SkillList()) {
        // The empty unit list keeps the buffs of the skill's spec on this unit.
        AddSkillInfo(skillId, {}, characterId);
    }
}

void BuffManager::AddEquipmentBuffs(int veyraId) {
    bool isWeaponEquipped = false;
    for (const auto& piece : CharacterUtility::GetUserEquipmentList(veyraId)) {
        const MasterData::Equipment equipment = MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId));
        if (!equipment.IsValid()) {
            continue;
        }
        if (equipment.Type() == LocalAppConst::EquipmentType::Weapon) {
            AddWeaponBuff(LongRangeWeaponOf(equipment.Id()));
            isWeaponEquipped = true;
        }
        // Both values are tried as buff ids for every kind of equipment; one that names no buff
        // adds nothing.
        for (const int buffId : {equipment.ValueType1(), equipment.ValueType2()}) {
            // The level of the piece travels with the record, and GetTotalBuffIntValue uses it to
            // work out the grown value.
            AddBuffInfo(buffId, {.Level = static_cast<int>(piece->Level), .EquipmentId = equipment.Id()});
        }
        for (const int skillId : equipment.SkillList()) {
            AddSkillInfo(skillId, {}, /*characterId=*/0, equipment.Id());
        }
    }
    // Without a valid weapon among the pieces, the veyra's initial weapon supplies the weapon
    // buffs.
    if (!isWeaponEquipped) {
        AddWeaponBuff(LongRangeWeaponOf(MasterUtility::GetVeyra(veyraId).InitWeapon()));
    }
}

void BuffManager::AddWeaponBuff(const MasterData::Weapon& weapon) {
    for (const int buffId : weapon.BuffList()) {
        AddBuffInfo(buffId, {.WeaponId = weapon.Id()});
    }
}

void BuffManager::RemoveWeaponBuff(const MasterData::Weapon& weapon) {
    for (const int buffId : weapon.BuffList()) {
        // The weapon id limits the removal to what AddWeaponBuff recorded for this weapon, so the
        // same buff from another weapon stays.
        RemoveBuffInfo(buffId, weapon.Id());
    }
}

// Each such buff in force on the player's current unit names another buff, which is put on this
// unit. Nothing happens if the target is not a player or if that unit is missing or dead. Needs
// _unit to be set.
void BuffManager::AddTargetPopupBuff() {
    const Ref<Player> player = _unit->TargetType == UnitType::Player ? CurrentPlayer() : nullptr;
    const Ref<PlayerUnit> agent = player ? player->CurrentUnit() : nullptr;
    if (!agent || agent->IsDead()) {
        return;
    }
    for (const HeldBuff& curse : agent->BuffManager->GetBuffInfoList(BuffEffectId::TargetPopupBuff)) {
        AddBuffInfo(BuffValues::TargetPopupBuff(*curse->Buff).Buff());
    }
}

} // namespace Quor
