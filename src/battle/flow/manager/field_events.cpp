/*
 * Handles what happens on the field beside the main fight: temporary summons, visitors between
 * stages and the gimmick of a floor. Summons are kept in one list, which is added to, reduced,
 * counted against a limit and thinned out by priority. Visitor results gather in fields that other
 * steps of the battle read later. RunGimmick starts a floor's gimmick once, guarded by a flag, and
 * ClearGimmick marks it done and opens the way on.
 */
#include "battle/flow/battle_manager.h"

#include "battle/ai/familiar_unit.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "engine/async/wait.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/floor_groups.h"
#include "protocol/schema/object_gimmicks.h"

#include <algorithm>

namespace Quor {

namespace {

// Goes from the floor to its group and from there to the gimmick. The result may be invalid, so
// callers must check IsValid.
MasterData::ObjectGimmick GimmickOfFloor(int floorId) {
    const auto groups = MasterUtility::GetTable<MasterData::FloorGroups>();
    const int gimmickId = groups.First(&MasterData::FloorGroup::FloorId, floorId).ObjectGimmickId();
    return MasterUtility::GetTable<MasterData::ObjectGimmicks>().Find(gimmickId);
}

} // namespace

void BattleManager::AddTemporarySummon(Ref<TemporaryFamiliarUnit> unit) {
    _currentTemporaryFamiliarUnits.push_back(unit);
}

void BattleManager::ReduceTemporarySummon(Ref<TemporaryFamiliarUnit> unit) {
    std::erase(_currentTemporaryFamiliarUnits, unit);
}

// Not clamped: AddTemporarySummon checks no limit, so a list longer than the limit gives a
// negative number.
int BattleManager::GetRemainingSummonCount() const {
    return MasterUtility::GetConstInt("summon_limit") - CurrentTemporaryFamiliarCount();
}

void BattleManager::DestroyLowPriorityTemporarySummon(int destroyCount, int survivalPriorityThreshold) {
    using Summon = Ref<TemporaryFamiliarUnit>;
    // Works on a copy, so the loop below stays valid even if destroying a unit takes it out of the
    // member list.
    std::vector<Summon> candidates = _currentTemporaryFamiliarUnits;
    // Units at or above the threshold are spared, even if fewer than destroyCount remain to be
    // destroyed.
    std::erase_if(candidates, [&](const Summon& unit) { return unit->SurvivalPriority >= survivalPriorityThreshold; });
    // The shortest time to live goes first, and equal times are settled by the lower priority. Of
    // (3 s, 2), (3 s, 1) and (8 s, 0), a count of 2 destroys the second and then the first.
    std::ranges::stable_sort(
        candidates, {}, [](const Summon& unit) { return std::pair(unit->GetTimeToLive(), unit->SurvivalPriority); });
    for (int i = 0; i < destroyCount && i < std::ssize(candidates); ++i) {
        candidates.at(i)->Destroy();
    }
}

void BattleManager::CheckDirectSummon(Ref<AIUnitBase> unit, Vector3 position) {
    SpawnManager->CheckDirectSummon(unit, position);
}

void BattleManager::CheckWeaponChild(Shared<BulletInfo> bulletInfo, Vector3 position) {
    SpawnManager->CheckWeaponChild(std::move(bulletInfo), position);
}

bool BattleManager::IsSpawnNPC() {
    // Asking uses up _isReturned: the first call after a return says no and clears it, so a second
    // call may answer differently.
    if (std::exchange(_isReturned, false) || Stage.NpcId() <= 0) {
        return false;
    }
    return _isNoDamageAtStage || _stageWavesDataStore->IsOnNpcFlag(CurrentStage);
}

void BattleManager::ClosedNPCDialog(bool isCallNpcApi, std::optional<int> waveRouletteType,
                                    std::optional<int> stageRouletteType) {
    // Once set, the flag stays set through later dialogs. A roulette type that is not given keeps
    // its earlier value.
    _isCallNpcApi = _isCallNpcApi || isCallNpcApi;
    _waveRouletteType = waveRouletteType.value_or(_waveRouletteType);
    _stageRouletteType = stageRouletteType.value_or(_stageRouletteType);
}

Task<> BattleManager::RunGimmick() {
    const MasterData::ObjectGimmick gimmick = GimmickOfFloor(_useFloorId);
    // An invalid gimmick leaves IsRunGimmick untouched. A valid one sets it, whatever its type, so
    // later calls end here.
    if (!gimmick.IsValid() || std::exchange(IsRunGimmick, true)) {
        co_return;
    }
    if (gimmick.Type() != GimmickType::HiddenBoss) {
        co_return;
    }
    MapManager::Instance()->ActiveFalseEtc();
    EffectManager::Instance()->StartBossWarningEffect();
    co_await WaitConstMilliseconds("gimmick_delay_spawn");
    // Without a positive ValueA the warning still plays, but nothing is spawned.
    if (gimmick.ValueA() > 0) {
        SpawnManager->SpawnSecretEnemyAndSpawnEffect(gimmick.ValueA());
    }
}

void BattleManager::ClearGimmick() {
    _isClearGimmick = true;
    MapManager::Instance()->OpenNextStageWormhole(1);
}

} // namespace Quor
