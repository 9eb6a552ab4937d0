// Counting enemies out, and those that come of a fallen one.

#include "battle/ai/enemy_unit.h"
#include "battle/map/spawn_manager.h"
#include "engine/async/wait.h"
#include "framework/utility/math_utility.h"

namespace Quor {
namespace {

/// One radius of the body away in a random direction, short of any obstacle.
Vector3 GetSpawnablePosition(const CapsuleColliderInfo& body, Vector3 center) {
    const Vector3 target = MathUtility::GetPositionByXZ(center, Random::Range(0.0F, FullTurnDegrees), body.Radius);
    return BattleManager::GetObstacleCheckedPosition(center, target, body, false);
}

} // namespace

void SpawnManager::EnemyReduce(Ref<EnemyUnit> enemy) {
    if (enemy->IsRespawn()) {
        --_currentRespawnEnemyCount;
        --_remainngRespawnedEnemyCount;
    } else if (enemy->IsChildSpawned) {
        --_currentChildSpawnedEnemyCount;
    } else {
        --_currentEnemyCount;
    }

    --_currentStageEnemyCount;
    if (!_enemyQueue.empty() && !IsFieldFull()) {
        const Ref<EnemyUnit> next = _enemyQueue.front();
        _enemyQueue.pop_front();
        ShowSpawn(next);
    }

    // The chain of a child was never counted, so its successors would end the wave early.
    if (!enemy->IsChildSpawned) {
        CheckRespawn(enemy);
    }
}

bool SpawnManager::IsEnemyRemaining() const {
    return _currentEnemyCount + _currentRespawnEnemyCount + _currentChildSpawnedEnemyCount > 0;
}

int SpawnManager::GetEnemyRemaining() const {
    return _currentEnemyCount + _remainngRespawnedEnemyCount + _currentChildSpawnedEnemyCount;
}

bool SpawnManager::IsRespawnRoot(Ref<EnemyUnit> enemy) const {
    return enemy && _respawnTable.IsRoot(enemy->Character.Id());
}

int SpawnManager::GetRespawnCount(const MasterData::Character& character, int grade, bool isCountHp) const {
    return _respawnTable.GetRespawnCount(character, grade, isCountHp);
}

Task<> SpawnManager::CheckRespawn(Ref<EnemyUnit> enemy) {
    const int rootId = enemy->IsRespawn() ? enemy->RespawnRootCharacterId : enemy->Character.Id();
    const int nextId = _respawnTable.GetRespawnCharacterId(rootId, enemy->Character.Id());
    if (nextId == 0) {
        co_return;
    }
    // Read now: the fallen unit may be rented again, even as one of its own successors.
    const int count = enemy->Character.RespawnNum();
    const Vector3 center = enemy->GetNode()->Position();
    const CapsuleColliderInfo body = enemy->CapsuleColliderInfo;
    const LocalEnemyData parent = RecordOf(*enemy);
    _remainngRespawnedEnemyCount += count;
    co_await NextFrame(CancellationToken::WhenDestroyed(this));

    for (int index = 0; index < count; ++index) {
        const Vector3 position = count > 1 ? GetSpawnablePosition(body, center) : center;
        if (const Ref<EnemyUnit> successor = co_await Spawn(nextId, position, rootId)) {
            successor->WaveId = parent.WaveId;
            successor->SpawnId = parent.SpawnId;
            successor->ChildId = parent.ChildId * count + index + 1;
            successor->GenerationId = parent.GenerationId + 1;
            ShowRespawned(successor);
        }
    }
}

void SpawnManager::ShowRespawned(Ref<EnemyUnit> enemy) {
    ShowInField(enemy);
    BattleManager::Instance()->IsRespon = true;

    // A resumed battle replays the chain as far as it had got.
    RestoreSavedHp(enemy);
    if (enemy->UnitStatus.Hp < 1) {
        enemy->SetActive(false);
        enemy->IsCountDefeat = false;
        BattleManager::Instance()->EnemyReduce(enemy);
    }
}

} // namespace Quor
