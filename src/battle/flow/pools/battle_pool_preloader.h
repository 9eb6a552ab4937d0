#pragma once

#include "battle/flow/pools/battle_pool_preload_entity.h"
#include "engine/engine.h"

#include <map>
#include <set>

namespace Quor {

class BattlePoolManager;

/// Fills the pools before they are needed, and between stages drops those that no coming stage needs.
class BattlePoolPreloader final : public Object {
public:
    BattlePoolPreloader(Ref<BattlePoolManager> pools, int chapterId, Owned<StageWavesDataStore> stageWaveDataStore);

    /// The party's pools.
    Task<> PreloadInGame();
    /// Waits for the party's pools first.
    Task<> PreloadStage(int stageNumber);

private:
    Task<> Preload(const BattlePoolPreloadEntity& entity);
    const BattlePoolPreloadEntity& GetStagePreload(int stageNumber);
    bool IsNeededSoon(const PoolKey& key, int stageNumber);
    void DropUnneededPools(int stageNumber);

    Ref<BattlePoolManager> _pools;
    int _chapterId;
    Owned<StageWavesDataStore> _stageWaveDataStore;
    /// How many stages, from the current one on, keep their pools.
    int _removePoolStageThreshold;
    bool _isIngameLoaded = false;
    /// The pools that were made for a stage. Those of the party and of the managers are never among them.
    std::set<PoolKey> _preloads;
    std::map<int, BattlePoolPreloadEntity> _stagePreloadTable;
};

} // namespace Quor
