/*
 * Answers questions about the battle's state for the rest of the game and keeps its two clocks,
 * the buff time and the clear time. Most answers are worked out on each call from CurrentStage,
 * _lastClearStage, the save, the presenter's state or the spawner, so they change as soon as those
 * do.
 */
#include "battle/flow/battle_manager.h"

#include "base/format.h"
#include "battle/flow/battle_presenter.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player_manager.h"
#include "engine/navigation/nav_surface.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "engine/render/world/sun.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/local_app_const.h"
#include "rules/clear_record.h"

namespace Quor {

REGISTER_COMPONENT(BattleManager);

// The records start out empty rather than null, so they can be read before StartBattle and
// StageInitialize put loaded ones in their place.
BattleManager::BattleManager()
    : LocalNpcData(MakeShared<LocalBattleNpcSaveData>()), _localData(MakeShared<LocalBattleSaveData>()),
      _localUserData(MakeShared<LocalBattleUserSaveData>()) {}

BattleManager::~BattleManager() = default;

void BattleManager::CountBuffTime() {
    if (CanCountBuffTime()) {
        BuffTime += Time::Delta();
    }
}

// Buff time stands still during stage setup, the ready phase, the wormhole and special moves, and
// while the player is not loaded or all units are dead.
bool BattleManager::CanCountBuffTime() const {
    if (IninitializingStage || IsReady || IsWormholeEvent) {
        return false;
    }
    const Ref<PlayerManager> players = PlayerManager::Instance();
    return players->IsInitialized && !players->IsAllDead() && !players->IsSpecialAttackProcess();
}

void BattleManager::MeasureClearTime() {
    // Time runs only while enemies remain in a stage not yet cleared, so walking to the exit does
    // not count. Setting the flag drives SetStopWatch through the subscription made in Initialize.
    IsClearRankMeasuring.Set(CurrentStage != _lastClearStage && IsEnemyRemaining());
}

void BattleManager::SetStopWatch(bool isMeasuring) {
    if (isMeasuring) {
        _stopwatch.Start();
    } else {
        _stopwatch.Stop();
    }
}

std::string BattleManager::GetClearTimeString() const {
    // After a resume the stopwatch has missed the earlier part of the battle, so a fixed time
    // stands in for it.
    return FormatClearTime(IsResume ? LocalAppConst::ResumeTime : GetClearTimeMilliSecond());
}

DateTime BattleManager::GetEnterStage() const {
    return _localData->QuestEnterDateTime;
}

bool BattleManager::IsStageCleared() const {
    // A gimmick fight that is running reopens a cleared stage until it is won.
    return CurrentStage == _lastClearStage && (!IsRunGimmick || _isClearGimmick);
}

int BattleManager::ClearedStages() const {
    // In stage 5 this gives 5 once that stage is cleared, and 4 before.
    return CurrentStage == _lastClearStage ? CurrentStage : CurrentStage - 1;
}

bool BattleManager::IsGameClear() const {
    return _presenter->GetBattleState() == APIBattleState::Win;
}

bool BattleManager::IsOutcomeMissing() const {
    // The battle's end was logged, yet the presenter's state has not gone past Starting. The
    // comparison relies on the order of the enum's values.
    return _localData->EndLog && _presenter->GetBattleState() <= APIBattleState::Starting;
}

bool BattleManager::IsRetreating() const {
    return _localData->IsRetreat;
}

bool BattleManager::IsRefused() const {
    return _presenter->GetBattleState() == APIBattleState::Error;
}

bool BattleManager::IsBossStage() const {
    return Stage.IsBoss() == LocalAppConst::On;
}

BossAppearEffectType BattleManager::GetBossAppearEffectType() const {
    return Stage.BossAppearEffectType();
}

bool BattleManager::IsEnemyRemaining() const {
    return SpawnManager->IsEnemyRemaining();
}

int BattleManager::GetEnemyRemaining() const {
    return SpawnManager->GetEnemyRemaining();
}

bool BattleManager::IsSpawnEnemy() const {
    return SpawnManager->IsSpawnEnemy();
}

bool BattleManager::IsShowEnemy() const {
    return SpawnManager->IsShowEnemy();
}

std::vector<Ref<EnemyUnit>> BattleManager::GetEnemyList() const {
    return SpawnManager->EnemyList();
}

void BattleManager::SetBattleScene(Ref<Node> node) const {
    node->SetParent(GetNode()->Scene());
}

} // namespace Quor
