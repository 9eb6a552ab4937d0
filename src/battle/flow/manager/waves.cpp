/*
 * Runs the waves of a stage and what follows the last one. WaveInitialize spawns a wave; when its
 * last enemy goes, EnemyReduce calls CheckClearWave, which starts the next wave or hands over to
 * ClearStage. That pays the rewards, brings the stage's visitor and opens the way out. These
 * methods wait across frames while the stage may change, so they note the stage number first and
 * compare it afterwards.
 */
#include "battle/flow/battle_manager.h"

#include "app/tutorial_manager.h"
#include "battle/ai/enemy_unit.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/player.h"
#include "engine/render/world/camera.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/stages.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/waves.h"

namespace Quor {

namespace {

using TutorialType = TutorialManager::TutorialType;

// OpenExit waits this long before the wormhole opens, then ExitTravelDelay before the player is
// drawn in.
constexpr double ExitWormholeDelay = 0.5;
constexpr double ExitTravelDelay = 0.1;

/// The last enemy may go while the player falls, or is in the air for a special move.
bool IsFreeToLeave(const Player& player) {
    return player.RemainGetSkillCount < 1 && !player.IsDead && !player.IsSpecialAttackProcess;
}

} // namespace

// The token ends the wait with the manager, so no method resumes on a destroyed object.
TimedWait BattleManager::WaitConstMilliseconds(std::string_view key) const {
    return Delay(MasterUtility::GetConstRate(key), CancellationToken::WhenDestroyed(this));
}

Task<> BattleManager::WaveInitialize() {
    IsClearStage = false;
    StageWave = _stageWavesDataStore->GetStageWave(CurrentStage);
    // Waves count from 1 and the list from 0, so wave 1 reads index 0. A wave beyond the list
    // makes at() throw.
    const MasterData::Wave wave = MasterUtility::GetWave(StageWave->WaveIds.at(CurrentWave - 1));
    const bool hasWaves = _maxWave > 1;

    _battleUIView->InitializeWaveUI();
    // Must finish before the totals below, which are summed over the spawned enemies. Enemies from
    // the save are passed in here.
    co_await SpawnManager->SpawnEnemyInitialize(Stage, wave, hasWaves, DropItemDict, _localData->EnemyDataList);
    // The first of several waves is shown only once it appears.
    if (!hasWaves || !IsFirstWave()) {
        ShowWave();
    }
    ShowEnemyTotals();
    if (MasterUtility::GetWaveMode(wave) == MasterUtility::WaveMode::NPC) {
        BringNpc(wave.NpcId(), NpcAppearType::Wave, {});
    }
    DropManager::Instance()->SetHartDropItemIcon(Stage);
    SetReady();
}

void BattleManager::ShowWave() {
    _battleUIView->SetWaveUI(Stage, CurrentStage, CurrentWave, [this](int stageNumber, int waveNumber) {
        // The view may call back after the battle has moved on; a call for an older stage or wave
        // is ignored.
        if (stageNumber == CurrentStage && waveNumber == CurrentWave) {
            CheckClearWave(false);
        }
    });
}

// Sums the HP for the boss bar, adding the HP of respawns still to come to their root enemy. A
// living root at 40 of 100 with 60 to come gives 160 at most and 100 now. A saved child at 30 of
// 50 then takes off the 20 it has lost, leaving 80. Dead enemies add nothing of their own.
void BattleManager::ShowEnemyTotals() {
    _totalStageEnemyMaxHp = 0;
    _totalStageEnemyCurrentHp = 0;
    for (const Ref<EnemyUnit>& enemy : GetEnemyList()) {
        const UnitBase::Status& status = enemy->UnitStatus;
        const bool isRoot = SpawnManager->IsRespawnRoot(enemy);
        const int chainHp = isRoot ? SpawnManager->GetRespawnCount(enemy->Character, status.Grade, true) : 0;
        _totalStageEnemyMaxHp += (status.Hp > 0 ? status.MaxHp : 0) + chainHp;
        _totalStageEnemyCurrentHp += std::max(status.Hp, 0) + chainHp;
    }
    for (const LocalEnemyData& saved : _localData->EnemyDataList) {
        if (saved.ChildId > 0) {
            _totalStageEnemyCurrentHp += saved.Hp - saved.MaxHp;
        }
    }
    _battleUIView->SetBossUI(Stage, _totalStageEnemyMaxHp, _totalStageEnemyCurrentHp);
}

void BattleManager::SetReady() {
    if (IsFirstWave()) {
        IsReady = true;
        // A pending IsRespon holds the enemies back once and is used up by this call.
        IsEnemyReady = !std::exchange(IsRespon, false);
    }
}

void BattleManager::EnemyReduce(Ref<EnemyUnit> enemyUnit) {
    // Read before the enemy is removed, so the whole call is judged by the fight the enemy
    // belonged to. Gimmick enemies change neither the limit gauge nor the defeat count.
    const bool isGimmickFight = IsRunGimmick;
    SpawnManager->EnemyReduce(enemyUnit);
    if (isGimmickFight) {
        if (!IsEnemyRemaining()) {
            ClearGimmick();
        }
        return;
    }

    if (TutorialManager::Instance()->CheckReachedTutorial(TutorialType::BattleRageMode_1)) {
        _battleUIView->MaxLimitGauge(true);
    } else {
        _battleUIView->UpdateLimitGauge();
    }
    // Enemies spawned by other enemies are left out, so splitting ones do not raise the count.
    if (enemyUnit->IsCountDefeat && !enemyUnit->IsChildSpawned) {
        ++_defeatEnemyCount;
    }
    if (!IsEnemyRemaining()) {
        CheckClearWave(true);
    }
}

// Several events can report the same cleared wave. After the last wave, ClearStage has already set
// _lastClearStage, so a repeated call gets an empty task and pays no second reward.
Task<> BattleManager::CheckClearWave(bool canWait) {
    if (!IsLastWave()) {
        return StartNextWave();
    }
    IsClearRankMeasuring.Set(false);
    return IsStageCleared() ? Task<>() : ClearStage(canWait);
}

Task<> BattleManager::StartNextWave() {
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    if (tutorial->IsPlayTutorial()) {
        tutorial->OpenBattleTutorial(TutorialType::None);
        PlayerInstance->TranslateToStopPlayer();
        // In the tutorial the next wave holds off until the rage mode step has been passed.
        co_await WaitWhile([&] { return tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_2); });
        tutorial->OpenBattleTutorial(TutorialType::None);
    }
    ++CurrentWave;
    WaveInitialize();
}

// Follows the last wave to the opened exit. With canWait false, as when a wave was found empty,
// the pauses before the visitor and the exit are skipped.
Task<> BattleManager::ClearStage(bool canWait) {
    const int stageNumber = CurrentStage;
    // Set before the first wait, so calls that come in meanwhile see the stage as cleared.
    _lastClearStage = stageNumber;
    if (SpawnManager->StageEnemyCount() > 0) {
        // Enemies that were saved dead are gone before the resumed player, who earns the rewards, has been restored.
        co_await WaitWhile([this] { return IninitializingStage; });
    }
    CollectStageRewards();
    co_await WaitUntil([this] { return IsFreeToLeave(*PlayerInstance); });

    // Shared with the visitor's callback, which may run after this coroutine has ended. It starts
    // true, so a stage without a visitor waits for nobody.
    const auto isExitNpc = MakeShared<bool>(true);
    if (IsSpawnNPC()) {
        if (canWait) {
            co_await WaitConstMilliseconds("wait_spawn_npc");
        }
        // If the stage is being set up or has changed during the pause, the visitor and exit are
        // left to AgainClearCheck, which OpenStage calls.
        if (stageNumber != CurrentStage || IninitializingStage) {
            _isAgainClearCheck = true;
            co_return;
        }
        *isExitNpc = false;
        BringNpc(Stage.NpcId(), NpcAppearType::Stage, [isExitNpc] { *isExitNpc = true; });
    }
    if (FinalStage()) {
        ShowStageClearEffect();
    }
    if (canWait && !*isExitNpc) {
        co_await WaitConstMilliseconds("wait_spawn_warpzone");
    }

    if (FinalStage()) {
        // The final exit opens only after the visitor has gone; in other stages the wormhole opens
        // while the visitor may still be there.
        co_await WaitUntil([&] { return *isExitNpc; });
        co_await OpenExit();
    } else {
        MapManager::Instance()->OpenNextStageWormhole(1);
    }
    IsClearStage = true;
}

// Only free gold is paid here, and experience is given only if the stage had enemies. A stage
// without drops gets an empty list.
void BattleManager::CollectStageRewards() {
    DropManager::Instance()->BeginRecover();
    for (const Shared<Models::StageDropItem>& drop : DropItemDict[CurrentStage]) {
        if (drop->ItemId == LocalAppConst::ItemId::FreeGold) {
            VibrationCamera();
            SetAcquiredGold(drop->ItemCount, false);
        }
    }
    if (SpawnManager->StageEnemyCount() > 0) {
        AddPlayerExp();
    }
}

void BattleManager::AddPlayerExp() {
    if (const int exp = PlayerInstance->GetBuffedExp(Stage.CharExp()); exp > 0) {
        PlayerInstance->AddExp(exp);
    }
}

// A visitor recorded as gone is not spawned again, as after a resume. onExit then runs at once, so
// a ClearStage waiting for it is not held up.
void BattleManager::BringNpc(int npcId, NpcAppearType appearType, std::function<void()> onExit) {
    LocalNpcData->CreateIfNoData(npcId, appearType);
    if (!LocalNpcData->IsLeave(npcId, appearType)) {
        SpawnManager->SpawnNPC(MasterUtility::GetNpc(npcId), appearType, std::move(onExit));
    } else if (onExit) {
        onExit();
    }
}

void BattleManager::ShowStageClearEffect() {
    const Node& camera = *_mainCamera->GetNode();
    // Follows the view line down to height 0, so the camera must look downwards. From height 10
    // with a forward y of -0.5 the distance is 20, and 10 - 0.5 * 20 = 0.
    const float distanceToGround = camera.Position().y / -camera.Forward().y;
    EffectManager::Instance()->ShowEffect("eff_stage_clear", camera.Position() + camera.Forward() * distanceToGround);
    SetHanabiSE();
}

Task<> BattleManager::OpenExit() {
    const CancellationToken battleOver = CancellationToken::WhenDestroyed(this);
    co_await Delay(ExitWormholeDelay, battleOver);
    MapManager::Instance()->OpenFinalStageWormhole(PlayerInstance->CurrentUnit());
    // Stops the buff time, and LeaveStage waits for this flag to fall before it finishes the
    // battle.
    IsWormholeEvent = true;
    PlayerInstance->TranslateToStopPlayer();
    co_await Delay(ExitTravelDelay, battleOver);
    PlayerInstance->ClearStageToCharaEffectTween();
}

// Repeats the visitor and wormhole steps that ClearStage gave up, without paying the rewards
// again. It gives up too if the stage changes or is set up during the pause.
Task<> BattleManager::AgainClearCheck() {
    if (!IsLastWave() || !IsStageCleared()) {
        co_return;
    }
    if (IsSpawnNPC()) {
        const int stageNumber = CurrentStage;
        co_await WaitConstMilliseconds("wait_spawn_npc");
        if (stageNumber != CurrentStage || IninitializingStage) {
            co_return;
        }
        BringNpc(Stage.NpcId(), NpcAppearType::Stage, {});
    }
    co_await WaitConstMilliseconds("wait_spawn_warpzone");
    MapManager::Instance()->OpenNextStageWormhole(1);
}

} // namespace Quor
