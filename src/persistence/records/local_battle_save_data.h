#pragma once

#include "base/date_time.h"
#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "base/shared_list.h"
#include "protocol/models/battle.h"

// What a battle keeps on the device so that it can go on after the game was killed. The tutorial's battle keeps
// only its end.

namespace Quor {

/// A drop of the server's plan. Saves have types of their own so that a change on the wire does not break them.
struct LocalStageDropItem {
    void Set(const Server::Models::StageDropItem& model);
    Shared<Server::Models::StageDropItem> GetApiModel() const;

    int StageNumber = 0;
    int ItemId = 0;
    int ItemCount = 0;
    RECORD(StageNumber, ItemId, ItemCount)
};

/// A stage of the server's plan.
struct LocalStageWave {
    void Set(const Server::Models::StageWave& model);
    Shared<Server::Models::StageWave> GetApiModel() const;

    int StageNumber = 0;
    SharedList<int> WaveIds;
    SharedList<int> WaveRouletteIds;
    int NpcFlag = 0;
    SharedList<int> StageRouletteIds;
    int StageEnemyCount = 0;
    RECORD(StageNumber, WaveIds, WaveRouletteIds, NpcFlag, StageRouletteIds, StageEnemyCount)
};

/// The health of one enemy at the latest revival.
struct LocalEnemyData {
    bool IsMatchId(int waveId, int spawnId, int childId, int generationId) const;

    int Hp = 0;
    int MaxHp = 0;
    int WaveId = 0;
    int SpawnId = 0;
    int ChildId = 0;
    int GenerationId = 0;
    RECORD(Hp, MaxHp, WaveId, SpawnId, ChildId, GenerationId)
};

/// The run in progress, mostly as it stood at the start of the current stage.
struct LocalBattleSaveData {
    /// A fresh record when no run is saved.
    static Shared<LocalBattleSaveData> LoadResumeData();
    void SaveResumeData() const;
    static void DeleteResumeData();

    /// Whether there is a run to go on with. One that has ended waits for its outcome.
    bool IsRunning() const { return !TransactionId.empty() && !EndLog; }
    /// Whether the run got far enough to be resumed.
    bool HasSaveData() const;

    /// Both setters append.
    void SetDropItemData(const SharedList<Shared<Server::Models::StageDropItem>>& drops);
    void SetWaveData(const SharedList<Shared<Server::Models::StageWave>>& waves);
    SharedList<Shared<Server::Models::StageDropItem>> GetDropItemData() const;
    SharedList<Shared<Server::Models::StageWave>> GetWaveData() const;

    NullableText TransactionId;
    std::vector<LocalStageDropItem> DropItemList;
    std::vector<LocalStageWave> WaveList;
    int PlayerLevel = 0;
    int PlayerExp = 0;
    int PlayerHp = 0;
    int PlayerDecreasedHp = 0;
    int PlayerSpecial = 0;
    /// The skills that each agent picked up during the run.
    std::vector<int> Player1stSkillList;
    std::vector<int> Player2ndSkillList;
    int CurrentStage = 0;
    int UseFloorId = 0;
    int UseWaveId = 0;
    int DefeatEnemyCount = 0;
    int LotterySeed = 0;
    /// 0 while the first agent fights, 1 for the second.
    int PlayerIndex = 0;
    /// Revivals left.
    int ResurrectionTimes = 0;
    int GoldValue = 0;
    int RouletteGoldValue = 0;
    int CrystalValue = 0;
    int RouletteCoinValue = 0;
    int LimitGaugeValue = 0;
    int RageGaugeValue = 0;
    /// One entry for each agent.
    std::vector<int> UsedExtraLifeCount;
    std::vector<LocalEnemyData> EnemyDataList;
    DateTime QuestEnterDateTime;
    int HitCount = 0;
    bool IsKillHiddenBoss = false;
    /// How the run ended, while the server may not know it yet or its answer may still be lost.
    Shared<Server::Models::BattleLog> EndLog;
    bool IsRetreat = false;
    /// Whose run it was, and the level that the player was last told of. Files of earlier versions lack both.
    std::string ViewUserId;
    int UserLevel = 0;
    /// What a win opens.
    std::vector<int> OpenedChapterIds;
    RECORD(TransactionId, DropItemList, WaveList, PlayerLevel, PlayerExp, PlayerHp, PlayerDecreasedHp, PlayerSpecial,
           Player1stSkillList, Player2ndSkillList, CurrentStage, UseFloorId, UseWaveId, DefeatEnemyCount, LotterySeed,
           PlayerIndex, ResurrectionTimes, GoldValue, RouletteGoldValue, CrystalValue, RouletteCoinValue,
           LimitGaugeValue, RageGaugeValue, UsedExtraLifeCount, EnemyDataList, QuestEnterDateTime, HitCount,
           IsKillHiddenBoss, EndLog, IsRetreat, ViewUserId, UserLevel, OpenedChapterIds)
};

/// The ended runs that the server may not have settled. Each waits until its account is on the device again.
struct LocalOwedBattleData {
    std::vector<LocalBattleSaveData> Runs;
    RECORD(Runs)
};

/// The revival decision of the current stage.
struct LocalBattleUserSaveData {
    static Shared<LocalBattleUserSaveData> Load();
    void Save() const;
    static void Delete();

    /// A revival was chosen without a connection, so the player falls again when the stage is resumed.
    bool RejectRevive = false;
    RECORD(RejectRevive)
};

/// Whether a field character came with a wave or after the stage was cleared.
enum class NpcAppearType { Wave = 0, Stage = 1 };

constexpr const char* StoredAs(NpcAppearType) {
    return "NPC+AppearType";
}

/// One field character met in the current stage.
struct LocalNpcSaveData {
    int NpcId = 0;
    NpcAppearType AppearType = NpcAppearType::Wave;
    /// For a merchant, the packs already bought.
    std::vector<int> Values;
    bool LeaveFlg = false;
    RECORD(NpcId, AppearType, Values, LeaveFlg)
};

/// The field characters met in the current stage. Of the changes, only `CreateIfNoData` saves by itself.
struct LocalBattleNpcSaveData {
    static Shared<LocalBattleNpcSaveData> Load();
    void Save() const;
    static void Delete();

    Shared<LocalNpcSaveData> Find(int npcId, NpcAppearType type) const;
    bool HasNpcData(int npcId, NpcAppearType type) const;
    void CreateIfNoData(int npcId, NpcAppearType type);

    void AddValue(int npcId, NpcAppearType type, int value);
    int GetValueCount(int npcId, NpcAppearType type) const;
    bool ExistValue(int npcId, NpcAppearType type, int value) const;

    void Leave(int npcId, NpcAppearType type);
    bool IsLeave(int npcId, NpcAppearType type) const;

    SharedList<Shared<LocalNpcSaveData>> NpcDatas = SharedList<Shared<LocalNpcSaveData>>::Empty();
    RECORD(NpcDatas)
};

} // namespace Quor
