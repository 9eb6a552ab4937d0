/*
 * Sets up a battle's stages and leads the player from one to the next. StartStage runs
 * StageInitialize, which removes the old map, reads the stage's master data, builds the new map,
 * spawns the first wave and then opens the stage for play. EndStage starts LeaveStage, which
 * settles the visitor's result and then either finishes the battle or raises CurrentStage and
 * calls StartStage again. The steps share Stage, CurrentStage, the resume save in _localData and
 * IninitializingStage, which is set while leaving and stays set until OpenStage clears it.
 */
#include "battle/flow/battle_manager.h"

#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "base/text.h"
#include "battle/flow/battle_presenter.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/story/battle_notices.h"
#include "battle/flow/story/battle_story.h"
#include "battle/map/gimmicks/gimmick_object.h"
#include "battle/map/load_lighting.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/navigation/nav_surface.h"
#include "engine/render/world/camera_rig.h"
#include "engine/render/world/sun.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/master_const.h"
#include "protocol/schema/floor_groups.h"
#include "protocol/schema/floors.h"
#include "protocol/schema/walls.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

namespace {

/// Between two maps the player waits short of the middle, since crossing it brings the first wave.
constexpr Vector3 PositionBetweenStages{0, 0, -1};

// An empty floor group makes at() throw, which ends up in StartStage's handler. The upper bound
// passed is the list's size, so three floors give the bounds 0 and 3 for the indexes 0 to 2.
int DrawFloorId(const MasterData::Stage& stage) {
    const std::vector<int> floorIds =
        FloorGroupsExtensions::GetFloorId(MasterUtility::GetTable<MasterData::FloorGroups>(), stage.FloorGroupId());
    return floorIds.at(Random::Range(0, static_cast<int>(floorIds.size())));
}

void LoadFloor(const MasterData::Floor& floor) {
    using enum MasterConst::MapWallAttribute;
    // The walls go into named strings first, so the lookups run in this order; as arguments of one
    // call, C++ would leave their order open.
    const auto drawWall = [&](auto side) { return MasterUtility::GetWall(floor.Id(), side).BinaryIdentifier(); };
    const std::string left = drawWall(LeftWall);
    const std::string right = drawWall(RightWall);
    const std::string top = drawWall(TopWall);
    const std::string bottom = drawWall(BottomWall);
    MapManager::Instance()->LoadMap(floor.BinaryIdentifier(), left, right, top, bottom);
}

// Falls back to map type 0 when the map has no parameters or its key is not a number. Without
// lighting data for the type and time zone, the sun keeps its present settings.
void LightFloor(const MasterData::Floor& floor, MasterConst::MasterTimeZone timeZone, Sun& sun) {
    const auto map = MapManager::Instance()->GetMapParametersSOData(floor.BinaryIdentifier());
    const int mapType = map ? TryParseInt(map->MapTypeKey).value_or(0) : 0;
    if (const auto lighting = LoadLighting::GetLightingData(mapType, timeZone)) {
        lighting->Apply(sun);
    }
}

} // namespace

// Exceptions from the setup routine surface at the co_await. C++ forbids co_await inside a
// handler, so Abandon is only started here and runs on by itself.
Task<> BattleManager::StartStage(bool isFirst) {
    try {
        co_await StartRoutine(StageInitialize(isFirst));
    } catch (const std::exception& error) {
        Log::Error(std::string("The stage could not be set up: ") + error.what());
        Abandon();
    }
}

Routine BattleManager::StageInitialize(bool isFirst) {
    // Only the first stage after entering the battle can come from a save; later stages are always
    // built anew.
    const bool isResumed = isFirst && _localData->HasSaveData();
    IsRespon = false;
    IninitializingStage = true;
    _isNoDamageAtStage = true;
    MapManager::Instance()->DestroyMap();
    // Damping is off while the player is moved to the spawn point, so the camera does not trail
    // behind. The base value comes back after the story scene.
    SetCameraRigDamping(Vector3::Zero);
    LoadStage();

    // A failed preload is logged, and only costs time later.
    const Task<> preload = BattlePoolManager::Instance()->PreloadStage(CurrentStage);
    co_await NextFrame(); // The old map is gone when its frame ends.
    // The player may finish loading after the preload does, and the later steps need both.
    // InitializePlayer's subscription sets the flag.
    co_await WaitUntil([&] { return preload.IsDone() && _isPlayerInitialize; });
    BuildMap(isResumed);

    ResetWaves();
    LocalNpcData = LocalBattleNpcSaveData::Load(); // Before the first wave, whose visitor writes to it.
    co_await WaveInitialize();
    PlacePlayer();
    co_await _story->PlayAdvPreBattle(Stage);

    SetCameraRigDamping(_baseCameraRigDamping);
    StartStageMusic();
    ResetGimmick();
    RecordStageStart(isResumed);
    OpenStage();
}

void BattleManager::LoadStage() {
    Stage = MasterUtility::GetStageByStageNumber(ChapterId, CurrentStage);
    StageHyperWeakAttributeList = BattleNotices::ParseAttributes(Stage.HyperWeakAttribute());
    StageWeakAttributeList = BattleNotices::ParseAttributes(Stage.WeakAttribute());
    StageHyperResistAttributeList = BattleNotices::ParseAttributes(Stage.HyperResistAttribute());
    StageResistAttributeList = BattleNotices::ParseAttributes(Stage.ResistAttribute());
}

// A resumed stage takes its floor from the save, so the player returns to the same map; otherwise
// one is drawn from Stage, which LoadStage must have filled. An unknown floor throws and ends in
// StartStage's handler.
void BattleManager::BuildMap(bool isResumed) {
    _useFloorId = isResumed ? _localData->UseFloorId : DrawFloorId(Stage);
    const MasterData::Floor floor = MasterUtility::GetFloor(_useFloorId);
    if (!floor.IsValid()) {
        throw std::out_of_range("there is no floor " + std::to_string(_useFloorId));
    }
    LoadFloor(floor);
    LightFloor(floor, Stage.TimeZone(), *_directionalLight);

    const MapEdges edges = GetMapSizePosition();
    // The area is given as corner and size, so the edges must be read after the map is loaded.
    // Left -5, right 5, bottom -8 and top 12 become {-5, -8, 10, 20}.
    _navMeshSurface->Build({edges.Left, edges.Bottom, edges.Right - edges.Left, edges.Top - edges.Bottom});
    FitCameraToMap();
}

// Ends the drop recovery that CollectStageRewards began and counts waves from 1 again. The defeat
// count goes into the save here, and ResumeBattle reads it back.
void BattleManager::ResetWaves() {
    DropManager::Instance()->EndRecover();
    SpawnManager->StageInitialize();
    CurrentWave = 1;
    _maxWave = Stage.WaveTimes();
    _localData->DefeatEnemyCount = _defeatEnemyCount;
}

// Needs the new map, which supplies the spawn position. The camera snaps last, once the player
// stands in the final place.
void BattleManager::PlacePlayer() {
    PlayerInstance->GetNode()->SetPosition(MapManager::Instance()->PlayerSpawnPosition());
    PlayerInstance->GetNode()->SetRotation({});
    PlayerInstance->ResetWhenChangeStage();
    ResetTemporarySummon();
    _virtualCamera->Snap();
}

void BattleManager::StartStageMusic() {
    const Ref<BGMPlayer> music = SoundManager::Instance()->BGM();
    if (Stage.BgmId() != 0) {
        music->PlayToMasterId(Stage.BgmId());
    } else {
        music->Stop();
    }
}

void BattleManager::ResetGimmick() {
    // The result must be kept before _isClearGimmick is cleared below. Once true, the saved flag
    // stays true through later stages.
    _localData->IsKillHiddenBoss = _localData->IsKillHiddenBoss || _isClearGimmick;
    IsRunGimmick = false;
    _isClearGimmick = false;
    GimmickNumber = 0;
    GimmickObject::Reset();
}

void BattleManager::OpenStage() {
    TutorialManager::Instance()->OpenBattleTutorial(TutorialManager::TutorialType::None);
    // Cleared before AgainClearCheck starts, since that method gives up if the flag is set after
    // its wait. ClearStage may also be waiting for this moment.
    IninitializingStage = false;
    if (_isAgainClearCheck) {
        AgainClearCheck();
    }
    CanPause = true;
    // A battle saved with the player at 0 HP, or with the revival rejected, goes straight to the
    // death here.
    if (_localData->PlayerHp == 0 || _localUserData->RejectRevive) {
        PlayerInstance->DieNow();
    }
    if (GetBossAppearEffectType() == BossAppearEffectType::UseEffectOnly) {
        EffectManager::Instance()->StartBossWarningEffect();
    }
    if (!PlayerInstance->IsDead) { // Otherwise a revival is offered first.
        _notices->AnnounceWeakAttributes(Stage, PlayerInstance);
    }
    SetReady();
}

// The exchange lets only the first call start the routine. The flag is lowered again before the
// next stage starts, but stays up after the final one, so the battle cannot be finished twice this
// way.
void BattleManager::EndStage() {
    if (!std::exchange(_isLeavingStage, true)) {
        StartRoutine(LeaveStage());
    }
}

Routine BattleManager::LeaveStage() {
    co_await WaitWhile([] { return PlayerManager::Instance()->IsInAddExp(); });
    co_await WaitWhile(QuorDialogUtility::IsOpen);
    if (_isCallNpcApi) {
        if (!co_await ReportNpcResult() && GameManager::IsChangingScene()) {
            co_return;
        }
        GameManager::CheckItemStackLimitOverDialog();
    }

    // These records belong to the stage being left; StageInitialize loads the visitor's record
    // anew for the next one.
    LocalBattleNpcSaveData::Delete();
    LocalBattleUserSaveData::Delete();
    TutorialManager::Instance()->CloseCurrentTutorial();
    PlayerInstance->TranslateToStopPlayer();
    CanPause = false;
    IninitializingStage = true;

    if (FinalStage()) {
        co_await WaitWhile([this] { return IsWormholeEvent; });
        FinishProcess(CurrentStage);
        co_return;
    }
    co_await WaitWhile([this] { return PlayerInstance->IsAddSkillDirection; });
    co_await FadeManager::Instance()->FadeOut();
    BattlePoolManager::Instance()->ReturnTemporay();
    // WaveInitialize hands this list to the spawner, so enemies left in it would carry over into
    // the next stage.
    _localData->EnemyDataList.clear();
    PlayerInstance->GetNode()->SetPosition(PositionBetweenStages);
    PlayerInstance->ResetFamiliarPotition();
    // Must precede StartStage, which loads the stage by this number. It also makes IsStageCleared
    // false again, since _lastClearStage still holds the old one.
    ++CurrentStage;
    _isLeavingStage = false;
    StartStage(false);
}

Task<bool> BattleManager::ReportNpcResult() {
    // Lowered before the request, so the same result is not reported again.
    _isCallNpcApi = false;
    const bool isAccepted = co_await _presenter->FinishNpc(CurrentStage, _waveRouletteType, _stageRouletteType);
    // Taking and zeroing in one step keeps a prize from being counted twice. With 10 crystals
    // saved and 5 won, an accepted report gives 15; a refused one leaves 10 and drops the 5.
    const int crystals = std::exchange(HitCrystalValue, 0);
    const int gold = std::exchange(HitRouletteGoldValue, 0);
    const int coins = std::exchange(HitRouletteCoinValue, 0);
    if (isAccepted) {
        _localData->CrystalValue += crystals;
        _localData->RouletteGoldValue += gold;
        _localData->RouletteCoinValue += coins;
    } else if (gold != 0) {
        SetAcquiredGold(0, false);
    }
    co_return isAccepted;
}

} // namespace Quor
