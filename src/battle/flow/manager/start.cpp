/*
 * Starts or resumes a battle and wires its parts together before the first stage. StartBattle must
 * succeed before Initialize runs, because it sets the chapter, the save and the wave and drop
 * stores that Initialize reads. Initialize then prepares pools, chapter values, the lottery seed,
 * the player, the views and the spawner's events, and ends by calling StartStage. Resumed and new
 * battles differ mainly in where the data comes from: the save, or the stores filled when the
 * presenter starts the battle. Abandon is the way out when the player or a stage cannot be set up.
 */
#include "battle/flow/battle_manager.h"

#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "battle/bullets/damage/damage_manager.h"
#include "battle/flow/battle_attribution.h"
#include "battle/flow/battle_plan.h"
#include "battle/flow/battle_presenter.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/story/battle_notices.h"
#include "battle/flow/story/battle_story.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/attacks/bullet_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/gauges/hp_gauge_manager.h"
#include "battle/units/models/weapon_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/player_unit_info.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/sun.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/save_keys.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "sound/sound_manager.h"
#include "widgets/characters/model_controller.h"

namespace Quor {

namespace {

/// The bullets that buffs fire without first loading them.
constexpr const char* BuffBulletModels[] = {
    "eff_buff_hit_sacred_02",
    "eff_buff_Shuriken_strike_flame_01",
    "eff_buff_Shuriken_strike_ice_01",
    "eff_buff_Shuriken_strike_poison_01",
    "eff_buff_Shuriken_strike_thunder_01",
    "eff_buff_bumb_flame_01",
    "eff_buff_bumb_ice_01",
};

// Loads the models into the pool ahead of use, which needs the BulletModel loader that MakePool
// registers.
void InitializeLoadTemplate() {
    for (const char* model : BuffBulletModels) {
        BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, model);
    }
}

void RegisterTemplateLoaders(BattlePoolManager& pools) {
    pools.RegisterLoadFunc(PoolType::Enemy, ModelController::ResourceLoadEnemyModel);
    pools.RegisterLoadFunc(PoolType::Npc, ModelController::ResourceLoadNPCModel);
    pools.RegisterLoadFunc(PoolType::BulletTemplate, ModelController::LoadBulletTemplate);
    pools.RegisterLoadFunc(PoolType::BulletModel, ModelController::LoadBulletModel);
    pools.RegisterLoadFunc(PoolType::MuzzleEffectModel, ModelController::LoadBulletMuzzleEfefctModel);
    pools.RegisterLoadFunc(PoolType::BuffEffect, ModelController::LoadBuffEffectTemplate);
    pools.RegisterLoadFunc(PoolType::Ougi, ModelController::ResourceLoadOugi);
    pools.RegisterLoadFunc(PoolType::Familiar, ModelController::ResourceLoadFamiliarModel);
}

// Both audio types get their volume from a single load of the stored settings.
void RefreshCachedVolumes() {
    const SoundVolumeScaleData volumes = SoundManager::LoadVolumeScale();
    SoundManager::Instance()->SetCashVolume(SoundManager::AudioType::SE, volumes);
    SoundManager::Instance()->SetCashVolume(SoundManager::AudioType::Voice, volumes);
}

} // namespace

// Returns false when no battle can be played. A running save is resumed; otherwise an empty save
// replaces it before the presenter is asked for a new battle. Either way the plan is checked
// before the caller goes on.
Task<bool> BattleManager::StartBattle() {
    ChapterId = QuorSaveUtility::LoadOrDefault<int>(SaveKeys::BattleChapterId);
    _localData = LocalBattleSaveData::LoadResumeData();
    if (_localData->IsRunning()) {
        ResumeBattle();
    } else {
        // The old save is held until the start succeeds, because a failed start must put it back
        // unchanged.
        const auto former = std::exchange(_localData, MakeShared<LocalBattleSaveData>());
        if (!co_await _presenter->StartBattle()) {
            _localData = former; // Its outcome may still be owed.
            co_return false;
        }
        RecordNewBattle();
    }

    if (const auto fault = FindPlanFault(*_stageWavesDataStore, ChapterId)) {
        Log::Error("The battle's plan cannot be played: " + *fault);
        // Without this, the next attempt would load the same save and resume the same unplayable
        // plan.
        DeleteResumeData();
        co_await _presenter->ShowStartError();
        co_return false;
    }
    co_return true;
}

// Rebuilds the state that RecordNewBattle would otherwise set. The stores are created here and
// filled from the save, rather than taken from the shared ones, so the battle goes on with the
// waves and drops it began with.
void BattleManager::ResumeBattle() {
    _presenter->SetTransactionId(_localData->TransactionId);
    _stageWavesDataStore = New<StageWavesDataStore>();
    _stageWavesDataStore->Set(_localData->GetWaveData());
    _stageDropItemsDataStore = New<StageDropItemsDataStore>();
    _stageDropItemsDataStore->Set(_localData->GetDropItemData());
    CurrentStage = _localData->CurrentStage;
    _defeatEnemyCount = _localData->DefeatEnemyCount;
    HitCount = _localData->HitCount;
    _isReturned = true;
    // From here on, GetClearTimeString gives the fixed resume time instead of the stopwatch's.
    IsResume = true;
}

// Must follow the presenter's successful start, which provides the transaction id. The waves and
// drops are copied into the save so that a later resume needs nothing else to rebuild the plan.
void BattleManager::RecordNewBattle() {
    _stageWavesDataStore = GetDataStore<StageWavesDataStore>();
    _stageDropItemsDataStore = GetDataStore<StageDropItemsDataStore>();
    CurrentStage = FirstStage;

    _localData->TransactionId = _presenter->GetTransactionId();
    _localData->SetWaveData(_stageWavesDataStore->List);
    _localData->SetDropItemData(_stageDropItemsDataStore->List);
    _localData->CurrentStage = CurrentStage;
    _localData->QuestEnterDateTime = ServerClock().Now();
    // Written last, so the stored record holds all the values set above.
    _localData->SaveResumeData();
}

// The order matters: pools before anything is loaded from them, the chapter before the stage count
// is shown, the player before the view that takes it, and the spawner's listeners before the first
// stage spawns a wave.
void BattleManager::Initialize(Ref<BattleScene> scene) {
    _story = New<BattleStory>(scene, _battleLight, ChapterId);
    _notices = New<BattleNotices>(ChapterId);
    RefreshCachedVolumes();
    MakePool();
    SetInputGuard(false);
    _battleUIView->SetActiveTouchPenetrate(false);
    DropManager::Instance()->Initialize();
    EffectManager::Instance()->BattleStartInitialize();

    InitializeChapter();
    InitializeSeedAndRevivals();
    InitializePlayer();
    ChangeOugiSEVolume();
    _battleUIView->Initialize(PlayerInstance);
    // Watches the plain CurrentStage value, so LeaveStage can raise it without telling the view
    // itself.
    Streams::ValueChanges([this] { return CurrentStage; }).Subscribe(this, [this](int stage) {
        _battleUIView->InitStageCount(stage, _maxStage);
    });

    if (!TutorialManager::Instance()->IsPlayTutorial()) {
        InitializeLoadTemplate();
    }
    BattlePoolManager::Instance()->StartPreloadIngame(ChapterId, _stageWavesDataStore);
    MapManager::Instance()->Initialize();
    // A battle resumed at a later stage skips this check.
    if (CurrentStage == FirstStage) {
        PlayerInstance->CheckInitSkillSelect();
    }
    InitializeCamera();
    ListenToSpawner();
    DropManager::Instance()->SetDropItemIcons(*_stageDropItemsDataStore);
    // Ties the stopwatch to the flag, so MeasureClearTime and CheckClearWave start and stop it
    // just by setting the flag.
    IsClearRankMeasuring.Subscribe(this, [this](bool isMeasuring) { SetStopWatch(isMeasuring); });
    StartStage(true);
}

// The loaders are registered first, since loading by PoolType depends on them.
void BattleManager::MakePool() {
    RegisterTemplateLoaders(*BattlePoolManager::Instance());
    HpGaugeManager::Instance()->MakePool();
    DamageManager::Instance()->MakePool();
    DropManager::Instance()->MakePool();
    WeaponManager::Instance()->MakePool();
    EffectManager::Instance()->MakePool();
    BulletManager::Instance()->MakePool();
}

void BattleManager::InitializeChapter() {
    ChapterMaster = MasterUtility::GetChapter(ChapterId);
    FloorDamage = ChapterMaster.FloorDamage();
    SawDamage = ChapterMaster.SawDamage();
    // A speed of 0 in the chapter means that none is set, and the general constant applies.
    SawSpeed = ChapterMaster.SawSpeed() != 0 ? ChapterMaster.SawSpeed() : MasterUtility::GetConstInt("saw_speed");
    _maxStage = MasterUtility::GetMaxStage(ChapterId);
    _resurrectionEnable = ChapterMaster.ResurrectionEnable() == LocalAppConst::On;
    for (const Shared<Models::StageDropItem>& drop : _stageDropItemsDataStore->List) {
        // Groups the drops by stage for CollectStageRewards and the spawner. Entries are appended,
        // so running this twice on one manager would double them.
        DropItemDict[drop->StageNumber].push_back(drop);
    }
    GameManager::SetChapterIdClearedInLatest(ChapterId, false);
}

// With save data the old base seed is set again, so the lottery goes on from the same seed.
// Otherwise a seed and the revival count are made and put into the record, and a visitor record
// left from an earlier battle is deleted. Needs ChapterMaster for the start tracking.
void BattleManager::InitializeSeedAndRevivals() {
    if (_localData->HasSaveData()) {
        SeedLottery.SetBaseSeed(_localData->LotterySeed);
    } else {
        _localData->LotterySeed = SeedLottery.CreateBaseSeed();
        _localData->ResurrectionTimes = MasterUtility::GetConstInt("resurrection_times");
        LocalBattleNpcSaveData::Delete();
        BattleAttribution::TrackStart(ChapterMaster);
    }
    ResurrectionTimes = _localData->ResurrectionTimes;
}

void BattleManager::InitializePlayer() {
    const Ref<PlayerManager> players = PlayerManager::Instance();
    // Subscribed before Initialize is called, so a result that arrives at once is not missed.
    // StageInitialize waits for the flag, and a failure abandons the battle.
    players->OnInitialized().Subscribe(this, [this](bool isInitialized) {
        _isPlayerInitialize = isInitialized;
        if (!isInitialized) {
            Abandon();
        }
    });
    players->Initialize(_localData->PlayerIndex);
    PlayerInstance = players->GetPlayer();

    // The sun is off while the special move's timeline plays and comes back when it ends.
    PlayerInstance->StartOugiTimelineObserble().Subscribe(this, [this] { _directionalLight->SetEnabled(false); });
    PlayerInstance->EndOugiTimelineObserble().Subscribe(this, [this] { _directionalLight->SetEnabled(true); });
    // The damage is dealt only after the whole timeline is over and its state has been closed.
    PlayerInstance->EndOugiAllTimelineObserble().Subscribe(this, [this] {
        EndSpecialAttackTimeline();
        PlayerInstance->CurrentVeyra()->OugiInfo->Manager->OugiDamage();
    });
    PlayerInstance->FinishDeadAnimationObserble().Subscribe(this, [this] { PlayerDeadSequence(CurrentStage); });
    // Any hit counts, whatever its amount. StageInitialize raises the flag again for the next
    // stage.
    PlayerInstance->OnTakeDamage = [this](int) { _isNoDamageAtStage = false; };
}

Task<> BattleManager::Abandon() {
    // Stops the setup and leaving routines first, so none of them goes on behind the error dialog
    // or during the scene change.
    StopAllRoutines();
    co_await _presenter->ShowStartError();
    GameManager::ChangeScene(SceneName::Title);
}

// The first of several waves is shown through the first event. The second covers a wave that has
// no enemy left as soon as it is set up, for which no defeat would ever come to end it; false
// skips the pauses meant for a fight just won.
void BattleManager::ListenToSpawner() {
    SpawnManager->OnWaveSpawnEenemy().Subscribe(this, [this] { ShowWave(); });
    SpawnManager->OnEnemyInitialize().Subscribe(this, [this] {
        if (!IsEnemyRemaining()) {
            CheckClearWave(false);
        }
    });
}

} // namespace Quor
