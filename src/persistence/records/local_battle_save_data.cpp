/*
 * Keeps a battle's progress under three save keys: the run, the revival decision and the field
 * characters. Loading gives a blank record when nothing is stored, so callers get an object either
 * way and tell a real run by its contents. In the tutorial the last two are neither read nor
 * written. The server's plan is copied into the save's own types by the setters and rebuilt as
 * models by the getters.
 */
#include "persistence/records/local_battle_save_data.h"

#include "persistence/quor_save_utility.h"
#include "persistence/records/tutorial_battle.h"
#include "protocol/models/battle.h"

#include <algorithm>

namespace Quor {
namespace {

using BattleSaves::IsTutorialBattle;
using Server::Models::StageDropItem;
using Server::Models::StageWave;

// The tutorial gets a blank record even if a file exists, so leftovers of another battle do not
// show up in it.
template <class T>
Shared<T> LoadOutsideTutorial(std::string_view key) {
    return Share(IsTutorialBattle() ? T() : QuorSaveUtility::LoadOrDefault<T>(key));
}

// In the tutorial the call does nothing, and a file from before stays as it was.
template <class T>
void SaveOutsideTutorial(std::string_view key, const T& record) {
    if (!IsTutorialBattle()) {
        QuorSaveUtility::Save(key, record);
    }
}

// `Model` has to be named by the caller, as it appears only in the return type; `Local` follows
// from the argument.
template <class Model, class Local>
SharedList<Shared<Model>> ToModels(const std::vector<Local>& entries) {
    auto models = SharedList<Shared<Model>>::Empty();
    for (const Local& entry : entries) {
        models.push_back(entry.GetApiModel());
    }
    return models;
}

} // namespace

// A field has to be copied here, given back in `GetApiModel` and listed in `RECORD`, or it is lost
// when a run is resumed.
void LocalStageDropItem::Set(const StageDropItem& model) {
    StageNumber = model.StageNumber;
    ItemId = model.ItemId;
    ItemCount = model.ItemCount;
}

Shared<StageDropItem> LocalStageDropItem::GetApiModel() const {
    return Share(StageDropItem{.StageNumber = StageNumber, .ItemId = ItemId, .ItemCount = ItemCount});
}

void LocalStageWave::Set(const StageWave& model) {
    StageNumber = model.StageNumber;
    WaveIds = model.WaveIds;
    WaveRouletteIds = model.WaveRouletteIds;
    NpcFlag = model.NpcFlag;
    StageRouletteIds = model.StageRouletteIds;
    StageEnemyCount = model.StageEnemyCount;
}

Shared<StageWave> LocalStageWave::GetApiModel() const {
    return Share(StageWave{
        .StageNumber = StageNumber,
        .WaveIds = WaveIds,
        .WaveRouletteIds = WaveRouletteIds,
        .NpcFlag = NpcFlag,
        .StageRouletteIds = StageRouletteIds,
        .StageEnemyCount = StageEnemyCount,
    });
}

// Only all four numbers together tell enemies apart: two with wave 3, spawn 1 and child 0 still
// differ by generations 0 and 1.
bool LocalEnemyData::IsMatchId(int waveId, int spawnId, int childId, int generationId) const {
    return WaveId == waveId && SpawnId == spawnId && ChildId == childId && GenerationId == generationId;
}

// Reads in the tutorial too, unlike the other two records, because the end of that battle is
// stored here.
Shared<LocalBattleSaveData> LocalBattleSaveData::LoadResumeData() {
    return Share(QuorSaveUtility::LoadOrDefault<LocalBattleSaveData>(SaveKeys::BattleResume));
}

void LocalBattleSaveData::SaveResumeData() const {
    // A tutorial battle under way is skipped; once `EndLog` is set, the record is written in any
    // battle.
    if (EndLog || !IsTutorialBattle()) {
        QuorSaveUtility::Save(SaveKeys::BattleResume, *this);
    }
}

void LocalBattleSaveData::DeleteResumeData() {
    QuorSaveUtility::Delete(SaveKeys::BattleResume);
}

// Stages and floors count from 1, so the zeros of a blank record fail. A run with a transaction id
// but stage 0 passes `IsRunning` and fails here.
bool LocalBattleSaveData::HasSaveData() const {
    return !TransactionId.empty() && CurrentStage >= 1 && UseFloorId >= 1 && PlayerLevel > 0;
}

// Setting the same plan twice would store each drop twice, so start from an empty list. Entries
// must not be null.
void LocalBattleSaveData::SetDropItemData(const SharedList<Shared<StageDropItem>>& drops) {
    for (const auto& drop : drops) {
        DropItemList.emplace_back().Set(*drop);
    }
}

void LocalBattleSaveData::SetWaveData(const SharedList<Shared<StageWave>>& waves) {
    for (const auto& wave : waves) {
        WaveList.emplace_back().Set(*wave);
    }
}

SharedList<Shared<StageDropItem>> LocalBattleSaveData::GetDropItemData() const {
    return ToModels<StageDropItem>(DropItemList);
}

SharedList<Shared<StageWave>> LocalBattleSaveData::GetWaveData() const {
    return ToModels<StageWave>(WaveList);
}

Shared<LocalBattleUserSaveData> LocalBattleUserSaveData::Load() {
    return LoadOutsideTutorial<LocalBattleUserSaveData>(SaveKeys::BattleUser);
}

void LocalBattleUserSaveData::Save() const {
    SaveOutsideTutorial(SaveKeys::BattleUser, *this);
}

// Not bound to the tutorial check, so it removes the file during any battle.
void LocalBattleUserSaveData::Delete() {
    QuorSaveUtility::Delete(SaveKeys::BattleUser);
}

Shared<LocalBattleNpcSaveData> LocalBattleNpcSaveData::Load() {
    return LoadOutsideTutorial<LocalBattleNpcSaveData>(SaveKeys::BattleResumeNpc);
}

void LocalBattleNpcSaveData::Save() const {
    SaveOutsideTutorial(SaveKeys::BattleResumeNpc, *this);
}

void LocalBattleNpcSaveData::Delete() {
    QuorSaveUtility::Delete(SaveKeys::BattleResumeNpc);
}

// Id and type form the key, so one character can have a wave entry and a stage entry. The result
// is the shared entry itself, and changes to it land in `NpcDatas`. Null when there is none.
Shared<LocalNpcSaveData> LocalBattleNpcSaveData::Find(int npcId, NpcAppearType type) const {
    return NpcDatas.Find([&](const auto& npc) { return npc->NpcId == npcId && npc->AppearType == type; });
}

bool LocalBattleNpcSaveData::HasNpcData(int npcId, NpcAppearType type) const {
    return Find(npcId, type) != nullptr;
}

void LocalBattleNpcSaveData::CreateIfNoData(int npcId, NpcAppearType type) {
    // As the tutorial gets no entry here, later calls for that character find nothing: changes are
    // dropped, counts are 0 and flags false.
    if (IsTutorialBattle() || HasNpcData(npcId, type)) {
        return;
    }
    NpcDatas.push_back(Share(LocalNpcSaveData{.NpcId = npcId, .AppearType = type}));
    Save();
}

// Needs an entry from `CreateIfNoData`, or the value is lost. Repeats are kept: adding 5 twice
// makes `GetValueCount` return 2.
void LocalBattleNpcSaveData::AddValue(int npcId, NpcAppearType type, int value) {
    if (const auto npc = Find(npcId, type)) {
        npc->Values.push_back(value);
    }
}

int LocalBattleNpcSaveData::GetValueCount(int npcId, NpcAppearType type) const {
    const auto npc = Find(npcId, type);
    return npc ? static_cast<int>(npc->Values.size()) : 0;
}

bool LocalBattleNpcSaveData::ExistValue(int npcId, NpcAppearType type, int value) const {
    const auto npc = Find(npcId, type);
    return npc && std::ranges::count(npc->Values, value) > 0;
}

// The entry stays and is only marked, so `CreateIfNoData` does not bring the character back as
// new.
void LocalBattleNpcSaveData::Leave(int npcId, NpcAppearType type) {
    if (const auto npc = Find(npcId, type)) {
        npc->LeaveFlg = true;
    }
}

// False also for a character never met; `HasNpcData` tells the two apart.
bool LocalBattleNpcSaveData::IsLeave(int npcId, NpcAppearType type) const {
    const auto npc = Find(npcId, type);
    return npc && npc->LeaveFlg;
}

} // namespace Quor
