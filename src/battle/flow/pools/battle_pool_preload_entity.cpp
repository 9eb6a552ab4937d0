/*
 * Walks the master tables and collects the pools that the party's two veyras or one stage can ask
 * for. Each walk starts in a static Create method and goes down through waves, characters, skills
 * and weapons to prefab names, which Add merges into counted groups. Characters lead to weapons,
 * and summoning weapons lead back to characters, so those two steps call each other until
 * _characterPath stops a loop. The counts are later the basis for how many copies the preloader
 * makes.
 */
#include "battle/flow/pools/battle_pool_preload_entity.h"

#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/effects.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/special_skills.h"
#include "protocol/schema/stages.h"
#include "protocol/schema/veyras.h"
#include "protocol/schema/waves.h"
#include "protocol/schema/weapons.h"
#include "protocol/weapon_const.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

namespace {
/// Anything shorter in a weapon's model columns is a placeholder.
constexpr std::size_t ShortestAmmoModelName = 6;
} // namespace

BattlePoolPreloadEntity BattlePoolPreloadEntity::CreateIngame() {
    BattlePoolPreloadEntity entity;
    const auto party = GetDataStore<UserPartyDataStore>();
    entity.AddVyraEntities(party->GetVeyraIdByOrder(1));
    entity.AddVyraEntities(party->GetVeyraIdByOrder(2));
    return entity;
}

BattlePoolPreloadEntity BattlePoolPreloadEntity::CreateStage(const StageWavesDataStore& dataStore, int chapterId,
                                                             int stageNumber) {
    BattlePoolPreloadEntity entity;
    const MasterData::Stage stage = MasterUtility::GetStageByStageNumber(chapterId, stageNumber);
    const Shared<Models::StageWave> plan = dataStore.GetStageWave(stageNumber);
    // With an invalid stage or no wave plan the entity stays empty, so such a stage asks for no
    // pools.
    if (stage.IsValid() && plan) {
        entity.AddNPCEntities(stage.NpcId());
        for (const int waveId : plan->WaveIds) {
            entity.AddWaveEntities(waveId);
        }
    }
    return entity;
}

bool BattlePoolPreloadEntity::Contains(const PoolKey& key) const {
    return std::ranges::find(_groups, key, &Group::Key) != _groups.end();
}

void BattlePoolPreloadEntity::Add(PoolType type, std::string name) {
    // Empty names end here, so the callers can pass on table values unchecked.
    if (name.empty()) {
        return;
    }
    const PoolKey key{type, std::move(name)};
    // Three enemies with one model give one group with a count of 3. The type is part of the key,
    // so one name under two types makes two groups.
    if (const auto group = std::ranges::find(_groups, key, &Group::Key); group != _groups.end()) {
        ++group->Count;
    } else {
        _groups.push_back({key, 1});
    }
}

void BattlePoolPreloadEntity::AddVyraEntities(int veyraId) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(veyraId);
    if (!veyra.IsValid()) {
        return;
    }
    AddSpecialSkillEntities(veyra.SpecialSkill());
    const auto weapon = CharacterUtility::GetEquipment(veyraId, LocalAppConst::EquipmentType::Weapon);
    AddWeaponEntities(weapon.LongWeaponId());
    AddWeaponEntities(weapon.ShortWeaponId());
}

void BattlePoolPreloadEntity::AddSpecialSkillEntities(int specialSkillId) {
    Add(PoolType::Ougi, MasterUtility::GetSpecialSkill(specialSkillId).Prefab());
}

void BattlePoolPreloadEntity::AddWaveEntities(int waveId) {
    const MasterData::Wave wave = MasterUtility::GetWave(waveId);
    AddNPCEntities(wave.NpcId());
    for (const int characterId : wave.CharacterIdList()) {
        AddEnemyEntities(characterId);
    }
}

void BattlePoolPreloadEntity::AddNPCEntities(int npcId) {
    Add(PoolType::Npc, MasterUtility::GetNpc(npcId).Model());
}

// Walks a character, the one it respawns as and its weapons, which may summon more characters. If
// 1 summons 2 and 2 respawns as 1, the path holds 1 and 2 when 1 comes up again, and the walk
// turns back there with each counted once.
void BattlePoolPreloadEntity::AddEnemyEntities(int characterId) {
    const MasterData::Character character = MasterUtility::GetCharacter(characterId);
    if (!character.IsValid() || std::ranges::find(_characterPath, characterId) != _characterPath.end()) {
        return;
    }
    _characterPath.push_back(characterId);
    Add(PoolType::Enemy, character.Model());
    AddEnemyEntities(character.RespawnCharacter());
    for (const int weaponId : character.WeaponList()) {
        AddWeaponEntities(weaponId);
    }
    // Only characters on the current path are blocked. One met again by another route, such as a
    // later wave, has to raise the counts again.
    _characterPath.pop_back();
}

void BattlePoolPreloadEntity::AddWeaponEntities(int weaponId) {
    const MasterData::Weapon weapon = MasterUtility::GetWeapon(weaponId);
    if (!weapon.IsValid()) {
        return;
    }
    // For this attack type ValueC holds the id of the summoned character.
    if (weapon.AttackType() == WeaponConst::AttackType::DirectSummon) {
        AddEnemyEntities(weapon.ValueC());
    }
    if (MasterUtility::IsParabola(weapon) && weapon.ChildCharacter() > 0) {
        AddEffectEntities(MasterUtility::GetConstInt("effect_summon_child"), PoolType::BulletModel);
    }
    for (const std::string& model : {weapon.AmmoModel(), weapon.AmmoModel2()}) {
        // A name of six characters is taken, one of five is left out.
        if (model.size() >= ShortestAmmoModelName) {
            Add(PoolType::BulletModel, model);
        }
    }
    // These share the bullet type, for which the preloader sets a least number of copies; the
    // muzzle effects below get only as many as the walk met.
    for (const int effectId : {weapon.EffectBeam(), weapon.EffectAoe(), weapon.EffectImpactLanding()}) {
        AddEffectEntities(effectId, PoolType::BulletModel);
    }
    for (const int effectId : {weapon.EffectAttackAnim(), weapon.EffectMuzzle()}) {
        AddEffectEntities(effectId, PoolType::MuzzleEffectModel);
    }
}

void BattlePoolPreloadEntity::AddEffectEntities(int effectId, PoolType type) {
    Add(type, MasterUtility::GetEffect(effectId).PrefabName());
}

} // namespace Quor
