/*
 * Fills pools ahead of need, first those of the party and then those of a stage. The groups of an
 * entity become one PreloadAsync task apiece, and these are awaited together. PreloadStage also
 * drops pools that were made for a stage and that no stage in the window needs; _preloads
 * remembers the candidates. Stage entities are kept by number, because looking ahead asks for the
 * same stages again.
 */
#include "battle/flow/pools/battle_pool_preloader.h"

#include "base/scope_guard.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/progress_stores.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr int RemovePoolStageThreshold = 3;
constexpr int LeastBulletCount = 50;
constexpr int MostEnemyCount = 6;

// A constant below 1 gives way to 3. A window of 1 is accepted and turns dropping off in
// PreloadStage.
int StageWindow() {
    const int window = MasterUtility::GetConstInt("remove_pool_stage_threshold");
    return window >= 1 ? window : RemovePoolStageThreshold;
}

// A bullet met 4 times gets 50 copies and one met 70 times gets 70; an enemy met 9 times gets 6.
int PreloadCount(const BattlePoolPreloadEntity::Group& group) {
    switch (group.Key.Type) {
    case PoolType::BulletModel:
    case PoolType::BuffEffect:
        return std::max(group.Count, LeastBulletCount);
    case PoolType::Enemy:
        return std::min(group.Count, MostEnemyCount);
    default:
        return group.Count;
    }
}

} // namespace

BattlePoolPreloader::BattlePoolPreloader(Ref<BattlePoolManager> pools, int chapterId,
                                         Owned<StageWavesDataStore> stageWaveDataStore)
    : _pools(pools), _chapterId(chapterId), _stageWaveDataStore(std::move(stageWaveDataStore)),
      _removePoolStageThreshold(StageWindow()) {}

Task<> BattlePoolPreloader::PreloadInGame() {
    // Even after a failure: a pool that is not filled only clones later.
    const ScopeGuard letStagesLoad([this] { _isIngameLoaded = true; });
    co_await Preload(BattlePoolPreloadEntity::CreateIngame());
}

Task<> BattlePoolPreloader::PreloadStage(int stageNumber) {
    co_await WaitUntil([this] { return _isIngameLoaded; });
    _stagePreloadTable.erase(_stagePreloadTable.begin(), _stagePreloadTable.lower_bound(stageNumber));
    if (_removePoolStageThreshold > 1) {
        DropUnneededPools(stageNumber);
    }
    const BattlePoolPreloadEntity& stage = GetStagePreload(stageNumber);
    // This must come before Preload, which makes the missing pools. A pool that the party has
    // already made is not noted here, and so it is not dropped later.
    for (const auto& [key, count] : stage.GroupWithCount()) {
        if (!_pools->IsPoolAlready(key.Type, key.Name)) {
            _preloads.insert(key);
        }
    }
    co_await Preload(stage);
}

Task<> BattlePoolPreloader::Preload(const BattlePoolPreloadEntity& entity) {
    std::vector<Task<>> loads;
    for (const BattlePoolPreloadEntity::Group& group : entity.GroupWithCount()) {
        loads.push_back(_pools->PreloadAsync(group.Key.Type, group.Key.Name, PreloadCount(group)));
    }
    return WhenAll(std::move(loads));
}

const BattlePoolPreloadEntity& BattlePoolPreloader::GetStagePreload(int stageNumber) {
    if (!_stagePreloadTable.contains(stageNumber)) {
        _stagePreloadTable[stageNumber] =
            BattlePoolPreloadEntity::CreateStage(*_stageWaveDataStore, _chapterId, stageNumber);
    }
    return _stagePreloadTable.at(stageNumber);
}

bool BattlePoolPreloader::IsNeededSoon(const PoolKey& key, int stageNumber) {
    for (int ahead = 0; ahead < _removePoolStageThreshold; ++ahead) {
        // For stage 5 and a window of 3 this looks at stages 5, 6 and 7.
        if (GetStagePreload(stageNumber + ahead).Contains(key)) {
            return true;
        }
    }
    return false;
}

void BattlePoolPreloader::DropUnneededPools(int stageNumber) {
    // The set is emptied first, so keys that are still needed can be put back while the old ones
    // are walked.
    for (const PoolKey& key : std::exchange(_preloads, {})) {
        if (IsNeededSoon(key, stageNumber)) {
            _preloads.insert(key);
        } else {
            _pools->Clear(key.Type, key.Name);
        }
    }
}

} // namespace Quor
