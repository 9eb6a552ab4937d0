#pragma once

#include "battle/flow/pools/pool_types.h"

#include <string>
#include <vector>

namespace Quor {

class StageWavesDataStore;

/// Names one pool.
struct PoolKey {
    PoolType Type;
    std::string Name;

    auto operator<=>(const PoolKey&) const = default;
};

/// The pools that the party or one stage can need, found by walking the master tables.
class BattlePoolPreloadEntity {
public:
    /// A pool, and how often the walk met it.
    struct Group {
        PoolKey Key;
        int Count = 0;
    };

    static BattlePoolPreloadEntity CreateIngame();
    static BattlePoolPreloadEntity CreateStage(const StageWavesDataStore& dataStore, int chapterId, int stageNumber);

    /// In the order in which they were first met.
    const std::vector<Group>& GroupWithCount() const { return _groups; }
    bool Contains(const PoolKey& key) const;

private:
    void Add(PoolType type, std::string name);
    void AddVyraEntities(int veyraId);
    void AddSpecialSkillEntities(int specialSkillId);
    void AddWaveEntities(int waveId);
    void AddNPCEntities(int npcId);
    void AddEnemyEntities(int characterId);
    void AddWeaponEntities(int weaponId);
    void AddEffectEntities(int effectId, PoolType type);

    std::vector<Group> _groups;
    /// The characters that led to the one being walked. Respawns and summons may lead back to them.
    std::vector<int> _characterPath;
};

} // namespace Quor
