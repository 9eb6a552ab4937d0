#pragma once

#include "battle/flow/battle_manager.h"
#include "battle/map/spawning/respawn_table.h"
#include "battle/map/spawning/stage_drop_table.h"
#include "engine/navigation/nav_path.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/schema/waves.h"

#include <deque>

namespace Quor {

class BuffManager;

/// Places the enemies of each wave, lets them appear, and counts who is left. The bodies are in `spawning/`.
class SpawnManager final : public Component {
public:
    void StageInitialize() { _respawnTable.Clear(); }

    // Waves

    /// Places a wave, hidden. `isWave` tells that the stage has several; `savedEnemies` are those of a resumed battle.
    Task<> SpawnEnemyInitialize(MasterData::Stage stage, MasterData::Wave wave, bool isWave,
                                StageDropItemDict dropItems, std::vector<LocalEnemyData> savedEnemies);
    /// A wave has been placed.
    Stream<> OnEnemyInitialize() const { return _enemyInitializeSubject; }
    /// The player has crossed the centre line, which starts the first of several waves.
    Stream<> OnWaveSpawnEenemy() const { return _waveSpawnEenemySubject; }

    // Who is left

    /// An enemy is gone: a waiting one comes in, and its own successors appear.
    void EnemyReduce(Ref<EnemyUnit> enemy);
    /// Respawns that are still to come count too.
    bool IsEnemyRemaining() const;
    /// Those in the field or waiting to enter it.
    int GetEnemyRemaining() const;
    int CurrentEnemyCount() const { return _currentEnemyCount; }
    int StageEnemyCount() const { return _stageEnemyCount; }
    int CurrentRespawnEnemyCount() const { return _currentRespawnEnemyCount; }
    int RemainingRespawnedEnemyCount() const { return _remainngRespawnedEnemyCount; }
    int CurrentChildSpawnedEnemyCount() const { return _currentChildSpawnedEnemyCount; }
    bool IsSpawnEnemy() const { return _isSpawnEnemy; }
    bool IsShowEnemy() const { return _isShowEnemy; }

    /// The units of this stage, hidden and dead ones included. A pooled unit that was used again is in it once.
    const std::vector<Ref<EnemyUnit>>& EnemyList() const { return _currentStageEnemyList; }
    /// Ids and hit points of every enemy of this stage, also of those whose unit has been used again.
    std::vector<LocalEnemyData> GetEnemyRecords() const;

    bool IsRespawnRoot(Ref<EnemyUnit> enemy) const;
    /// How many enemies come of the character along its whole chain, or else their hit points.
    int GetRespawnCount(const MasterData::Character& character, int grade, bool isCountHp) const;

    // Arrivals outside the waves

    /// Hatches the child of an enemy's bullet where it has landed.
    Task<> CheckWeaponChild(Shared<BulletInfo> bulletInfo, Vector3 position);
    /// Brings in those that the summoner's weapon calls for.
    Task<> CheckDirectSummon(Ref<AIUnitBase> summoner, Vector3 targetPosition);
    Task<> SpawnSecretEnemyAndSpawnEffect(int characterId);
    /// A hermit or devil who has no skill to offer stays away. `onExit` may be empty.
    Task<> SpawnNPC(MasterData::Npc npc, NpcAppearType appearType, std::function<void()> onExit);

    /// Rents an enemy and enters it in the stage's list, without counting or showing it. Empty for an unknown id.
    Task<Ref<EnemyUnit>> Spawn(int characterId, Vector3 position, int respawnRootId = 0);
    /// Counts it as a child, but leaves it hidden. Empty once the wave's last enemy is gone.
    Task<Ref<EnemyUnit>> SpawnChild(int characterId, Vector3 position);
    /// Shows a counted enemy, whatever the cap.
    void ShowInField(Ref<EnemyUnit> enemy);
    /// The puff in which a child may arrive.
    static Task<> PlaySpawnEffect(Vector3 position);

private:
    void Update() override;

    Task<> EnemyInitialize();
    Task<Ref<EnemyUnit>> PlaceWaveEnemy(int characterId, int slot, Vector3 position);
    void DropHeartSetting(Ref<EnemyUnit> enemy);
    void RestoreSavedHp(Ref<EnemyUnit> enemy) const;
    void CountIn(Ref<EnemyUnit> enemy);
    /// A stage that lacks somebody would be won for nothing, or never end.
    [[noreturn]] static void EndBattleWithout(const std::string& model);
    void Enlist(Ref<EnemyUnit> enemy);
    static LocalEnemyData RecordOf(const EnemyUnit& enemy);

    Task<> SpawnEnemy();
    void ShowSpawn(Ref<EnemyUnit> enemy);
    Task<> SponeEffect(Ref<EnemyUnit> enemy);
    void NoTimeSponeEffect(Ref<EnemyUnit> enemy);
    Task<> WaitDelayEnemySpawnTime(float seconds);
    Task<> AnnounceArrival(Ref<EnemyUnit> enemy);
    bool IsLaterWave() const;
    bool IsFieldFull() const;

    Task<> CheckRespawn(Ref<EnemyUnit> enemy);
    void ShowRespawned(Ref<EnemyUnit> enemy);

    int RoomForChildren() const;
    bool CanChildSpawn(Vector3 position);

    /// Wave enemies and the hidden boss that are not gone yet.
    int _currentEnemyCount = 0;
    /// As many as the stage's waves have placed so far.
    int _stageEnemyCount = 0;
    /// Respawns that live or are still to come.
    int _currentRespawnEnemyCount = 0;
    /// Respawns that live.
    int _remainngRespawnedEnemyCount = 0;
    int _currentChildSpawnedEnemyCount = 0;
    /// Enemies of any kind in the field, which is what the cap limits.
    int _currentStageEnemyCount = 0;

    std::vector<Ref<EnemyUnit>> _currentWaveEnemyList;
    std::vector<Ref<EnemyUnit>> _currentStageEnemyList;
    /// What is left of enemies whose unit has been used again.
    std::vector<LocalEnemyData> _replacedEnemies;
    std::vector<LocalEnemyData> _localEnemyDataList;
    /// Held back by the cap.
    std::deque<Ref<EnemyUnit>> _enemyQueue;

    MasterData::Stage _stageMaster;
    MasterData::Wave _waveMaster;
    bool _isWave = false;
    bool _isSpawnEnemy = false;
    bool _isShowEnemy = false;

    RespawnTable _respawnTable;
    StageDropTable _dropTable;
    NavPath _navMeshPath;
    Ref<BuffManager> _currentBuffManager;
    Subject<> _enemyInitializeSubject;
    Subject<> _waveSpawnEenemySubject;
};

} // namespace Quor
