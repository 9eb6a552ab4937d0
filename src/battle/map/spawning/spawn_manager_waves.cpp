// Placing a wave, and renting single enemies.

#include "base/log.h"
#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/tables.h"
#include "protocol/models/battle.h"

#include <algorithm>

namespace Quor {
namespace {

// A copy of its own, since EnemyInitialize goes on using the ids after its waits.
std::vector<int> StageWaveIds() {
    const auto& waveIds = BattleManager::Instance()->StageWave->WaveIds;
    return {waveIds.begin(), waveIds.end()};
}

std::vector<StageDropTable::Drop> DropsOfStage(const StageDropItemDict& dropItems, int stageNumber) {
    std::vector<StageDropTable::Drop> drops;
    if (dropItems.contains(stageNumber)) {
        for (const auto& item : dropItems.at(stageNumber)) {
            drops.push_back({item->ItemId, item->ItemCount});
        }
    }
    return drops;
}

void HandOutDrops(const StageDropTable& table, int waveId, const std::vector<Ref<EnemyUnit>>& enemies) {
    std::vector<int> characterIds;
    for (const Ref<EnemyUnit>& enemy : enemies) {
        characterIds.push_back(enemy->Character.Id());
    }
    // The lists come back in the order of the ids, so one index stands for the same enemy in both.
    const auto lists = table.Deal(waveId, characterIds);
    for (std::size_t index = 0; index < enemies.size(); ++index) {
        for (const StageDropTable::Drop& drop : lists[index]) {
            enemies[index]->DropItemList.push_back({drop.ItemId, drop.ItemCount});
        }
    }
}

} // namespace

REGISTER_COMPONENT(SpawnManager);

Task<> SpawnManager::SpawnEnemyInitialize(MasterData::Stage stage, MasterData::Wave wave, bool isWave,
                                          StageDropItemDict dropItems, std::vector<LocalEnemyData> savedEnemies) {
    _stageMaster = stage;
    _waveMaster = wave;
    _isWave = isWave;
    _isSpawnEnemy = false;
    // Read before the counts are reset below, so it tells whether enemies from before this call
    // are still counted.
    _isShowEnemy = IsEnemyRemaining();
    _localEnemyDataList = std::move(savedEnemies);

    // IsLaterWave looks at `_isWave`, which therefore has to be set first. A later wave adds to
    // the lists and counts of the stage and keeps the drop table, whose random plan covers all
    // waves and must not be drawn anew.
    if (!IsLaterWave()) {
        _currentStageEnemyList.clear();
        _replacedEnemies.clear();
        _currentEnemyCount = 0;
        _stageEnemyCount = 0;
        _currentRespawnEnemyCount = 0;
        _currentChildSpawnedEnemyCount = 0;
        _dropTable.Reset(StageWaveIds(), DropsOfStage(dropItems, BattleManager::Instance()->CurrentStage));
    }
    co_await EnemyInitialize();

    // The first of several waves waits for the player.
    if (!_isWave || IsLaterWave()) {
        // Not awaited, so listeners hear that the wave is placed without waiting for its enemies
        // to appear.
        SpawnEnemy();
    }
    _enemyInitializeSubject.Send();
}

Task<> SpawnManager::EnemyInitialize() {
    const int stageNumber = BattleManager::Instance()->CurrentStage;
    const int waveNumber = BattleManager::Instance()->CurrentWave;
    const int waveIndex = waveNumber - 1;
    const std::vector<int> waveIds = StageWaveIds();
    // Wave numbers start at 1. A number outside the stage's list throws here, before anything is
    // placed.
    const int waveId = waveIds.at(waveIndex);
    const auto points = MapManager::Instance()->GetSpawnerGroupList(waveIndex, stageNumber, waveNumber, waveId);
    const auto characterIds = _waveMaster.CharacterIdList();

    // Stays empty while the enemies are rented one after another, and is filled only when the
    // whole wave is placed.
    _currentWaveEnemyList.clear();
    std::vector<Ref<EnemyUnit>> placed;
    for (int slot = 0; slot < std::ssize(points); ++slot) {
        // The slot picks both the point and the character, so the wave needs at least as many ids
        // as there are points, or `at` throws. A slot without a valid character is left out, but
        // those after it keep their own numbers.
        if (const auto enemy = co_await PlaceWaveEnemy(characterIds.at(slot), slot, points[slot]->Position())) {
            placed.push_back(enemy);
        }
    }

    _currentWaveEnemyList = placed;
    _stageEnemyCount += static_cast<int>(placed.size());
    for (const Ref<EnemyUnit>& enemy : placed) {
        CountIn(enemy);
    }
    // The search finds the first place of the id. With the ids 7, 9, 7, the third wave finds index
    // 0 instead of 2 and counts as repeated. Its drops went out with the first 7, and dealing
    // again would hand them out twice.
    const bool isRepeatedWave = std::ranges::find(waveIds, waveId) != waveIds.begin() + waveIndex;
    if (!isRepeatedWave) {
        HandOutDrops(_dropTable, waveId, placed);
    }
}

// WaveId and SpawnId must be set before RestoreSavedHp, which finds the saved entry by them. The
// chain is recorded here so that CountIn can count the successors afterwards.
Task<Ref<EnemyUnit>> SpawnManager::PlaceWaveEnemy(int characterId, int slot, Vector3 position) {
    const Ref<EnemyUnit> enemy = co_await Spawn(characterId, position);
    if (enemy) {
        _respawnTable.CheckRespawnData(enemy->Character);
        enemy->WaveId = BattleManager::Instance()->CurrentWave;
        enemy->SpawnId = slot;
        DropHeartSetting(enemy);
        RestoreSavedHp(enemy);
    }
    co_return enemy;
}

void SpawnManager::DropHeartSetting(Ref<EnemyUnit> enemy) {
    const std::vector<int> fixedIds = MasterUtility::GetDelimitedIntList(_stageMaster.HeartEnemy());
    // A listed character has a fixed number of hearts and takes no part in the lottery, even if
    // that number is 0.
    if (std::ranges::count(fixedIds, enemy->Character.Id()) > 0) {
        if (_stageMaster.HeartEnemyDrop() > 0) {
            enemy->SetDropHeartInfo({_stageMaster.HeartItemId(), _stageMaster.HeartEnemyDrop()});
        }
        return;
    }
    if (!_currentBuffManager) {
        _currentBuffManager = BattleManager::Instance()->PlayerInstance->CurrentBuffManager();
    }
    const int chance = _currentBuffManager->GetBuffedHpDropValue(_stageMaster.HeartDropProb());
    if (Utility::LotteryByThousandthRate(chance)) {
        enemy->SetDropHeartInfo({_stageMaster.HeartItemId(), 1});
    }
}

// All four ids have to match; without a match the enemy keeps the hit points it has. A saved value
// of 0 is only written here: ShowSpawn and ShowRespawned then count such an enemy out.
void SpawnManager::RestoreSavedHp(Ref<EnemyUnit> enemy) const {
    for (const LocalEnemyData& saved : _localEnemyDataList) {
        if (saved.IsMatchId(enemy->WaveId, enemy->SpawnId, enemy->ChildId, enemy->GenerationId)) {
            enemy->UnitStatus.Hp = saved.Hp;
            enemy->HpGauge->SetHitPointCurrent(saved.Hp);
        }
    }
}

// Counts the enemy and, in advance, all successors its chain will bring. A root that splits into 2
// and then each into 3 adds 1 and 8. Thus the wave does not seem over between the fall of a parent
// and the arrival of its successors.
void SpawnManager::CountIn(Ref<EnemyUnit> enemy) {
    ++_currentEnemyCount;
    _currentRespawnEnemyCount += GetRespawnCount(enemy->Character, enemy->UnitStatus.Grade, false);
}

// An invalid character gives null, which callers must expect, while a model that cannot be rented
// ends the battle. The enemy comes back inactive, on the ground at height 0, and is neither
// counted nor shown yet.
Task<Ref<EnemyUnit>> SpawnManager::Spawn(int characterId, Vector3 position, int respawnRootId) {
    const MasterData::Character character = MasterUtility::GetCharacter(characterId);
    if (!character.IsValid()) {
        co_return nullptr;
    }
    const auto enemy = co_await BattlePoolManager::Instance()->RentAsync<EnemyUnit>(PoolType::Enemy, character.Model());
    if (!enemy) {
        EndBattleWithout(character.Model());
    }
    enemy->GetNode()->SetPosition(position.WithY(0));
    enemy->GetNode()->SetLocalScale(Vector3::One * ThousandthRateToFloat(character.IngameScale()));
    // Comes before Initialize, so that a reused unit is recorded with the values of its former
    // life.
    Enlist(enemy);
    enemy->Initialize(characterId);
    if (respawnRootId > 0) {
        enemy->SetRespawnInfo(respawnRootId);
    }
    enemy->SetActive(false);
    co_return enemy;
}

// Always throws, so callers need no return after it.
void SpawnManager::EndBattleWithout(const std::string& model) {
    Log::Error("The battle cannot go on, since this cannot be made: " + model);
    BattleManager::Instance()->Abandon();
    throw Cancelled();
}

void SpawnManager::Enlist(Ref<EnemyUnit> enemy) {
    // A unit that comes back from its pool still carries the ids of its former life.
    if (std::erase(_currentStageEnemyList, enemy) > 0) {
        _replacedEnemies.push_back(RecordOf(*enemy));
        // A unit can be rented again only after its former self is gone, so that one is kept as
        // fallen. If the record returns as saved data, the enemy is counted out instead of
        // standing there anew.
        _replacedEnemies.back().Hp = 0;
    }
    _currentStageEnemyList.push_back(enemy);
}

LocalEnemyData SpawnManager::RecordOf(const EnemyUnit& enemy) {
    return {
        .Hp = enemy.UnitStatus.Hp,
        .MaxHp = enemy.UnitStatus.MaxHp,
        .WaveId = enemy.WaveId,
        .SpawnId = enemy.SpawnId,
        .ChildId = enemy.ChildId,
        .GenerationId = enemy.GenerationId,
    };
}

// Reused units appear once for each life: the former ones from the replaced list, the present one
// from the unit itself.
std::vector<LocalEnemyData> SpawnManager::GetEnemyRecords() const {
    std::vector<LocalEnemyData> records = _replacedEnemies;
    for (const Ref<EnemyUnit>& enemy : _currentStageEnemyList) {
        if (enemy) {
            records.push_back(RecordOf(*enemy));
        }
    }
    return records;
}

} // namespace Quor
