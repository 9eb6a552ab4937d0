#pragma once

#include "base/shared.h"
#include "base/shared_list.h"
#include "battle/flow/battle_types.h"
#include "battle/flow/lottery_random.h"
#include "engine/loop/time.h"
#include "engine/physics/physics.h"
#include "engine/reactive/stream.h"
#include "framework/core/singleton.h"
#include "protocol/battle_outcome.h"
#include "protocol/master_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/fwd.h"
#include "protocol/schema/stages.h"

#include <cstdint>
#include <map>
#include <optional>
#include <span>

namespace Quor {

class AIUnitBase;
class BattleNotices;
class BattlePresenter;
class BattleScene;
class BattleStory;
class BattleUIView;
class BulletInfo;
class Camera;
class CameraRig;
class CameraVolume;
class CapsuleColliderInfo;
class DateTime;
class EnemyUnit;
class NavSurface;
class Player;
class PlayerUnit;
class SpawnManager;
class StageDropItemsDataStore;
class StageWavesDataStore;
class Sun;
class TemporaryFamiliarUnit;
class TimedWait;
class UnitBase;
class UnitBuffBlast;
class UnitBulletBase;
class UnitExplosion;
class UnitRemoteBulletBase;
enum class NpcAppearType;
struct LocalBattleNpcSaveData;
struct LocalBattleSaveData;
struct LocalBattleUserSaveData;

/// The drops of a battle, by stage number.
using StageDropItemDict = std::map<int, std::vector<Shared<Server::Models::StageDropItem>>>;

/// Runs one battle from its start to its result, and answers what units, bullets, buffs and the display ask about it.
/// The bodies are in `manager/`, one file to a section of this class.
class BattleManager final : public SingletonComponent<BattleManager> {
public:
    using GimmickType = MasterConst::GimmickType;

    static constexpr int FirstStage = 1;

    BattleManager();
    ~BattleManager() override;

    // Start

    /// Resumes the saved battle, or else starts one on the server. False when there is no battle to run.
    Task<bool> StartBattle();
    void Initialize(Ref<BattleScene> scene);

    // State and clocks

    bool CanCountBuffTime() const;
    void IncreaseHitCount() { ++HitCount; }
    int GetClearHitCount() const { return HitCount; }
    /// Lets the clear time run while enemies are left of a stage that is not cleared.
    void MeasureClearTime();
    void SetStopWatch(bool isMeasuring);
    void SetClearStopWatch() { SetStopWatch(false); }
    std::int64_t GetClearTimeMilliSecond() const { return _stopwatch.Milliseconds(); }
    std::string GetClearTimeString() const;
    DateTime GetEnterStage() const;

    bool IsFirstWave() const { return CurrentWave == 1; }
    bool IsLastWave() const { return CurrentWave == _maxWave; }
    bool FinalStage() const { return CurrentStage >= _maxStage; }
    bool IsStageCleared() const;
    /// The stages whose rewards the player has, whatever may follow in the last of them.
    int ClearedStages() const;
    bool IsGameClear() const;
    /// The battle is over, and the server has not said how it ended.
    bool IsOutcomeMissing() const;
    /// Its latest end was a retreat.
    bool IsRetreating() const;
    /// The server has refused its end for good.
    bool IsRefused() const;
    bool IsBossStage() const;
    BossAppearEffectType GetBossAppearEffectType() const;

    bool IsEnemyRemaining() const;
    int GetEnemyRemaining() const;
    bool IsSpawnEnemy() const;
    bool IsShowEnemy() const;
    std::vector<Ref<EnemyUnit>> GetEnemyList() const;

    /// Moves a node to the top of the battle's scene.
    void SetBattleScene(Ref<Node> node) const;

    // Stages and waves

    /// Tells the player, and goes to the title. The record is kept, so that the battle can be tried again.
    Task<> Abandon();
    void EnemyReduce(Ref<EnemyUnit> enemyUnit);
    /// Goes on to the next wave, or clears the stage after the last one. `canWait` allows the pauses for effect.
    Task<> CheckClearWave(bool canWait);
    /// The player has touched a wormhole. It runs on the manager, since it outlasts the map.
    void EndStage();

    // Death, finish and return

    Task<> PlayerDeadSequence(int stageNumber);
    /// On true the run is settled, and `GoToHome` is the caller's to start.
    Task<bool> RetreatBattle();
    Task<> GoToHome();
    void DeleteResumeData();
    void Dispose();

    // Targets and obstacles

    static int GetLayer(std::string_view layerName);
    static const std::vector<int>& GetUnitLayerList(UnitType unitType);
    static std::string_view GetTargetTag(UnitType targetType);
    /// What stops a moving unit.
    static LayerMask GetObstacleLayerMask(bool isFly);
    /// An override of 0 stands for the unit's own mask.
    static LayerMask GetObstacleLayerMask(const CapsuleColliderInfo& colInfo, LayerMask overrideLayerMask,
                                          const std::vector<int>& addLayerList = {});

    /// Leaves out `passInstanceIds` and whatever stands on the start point.
    static Ref<Node> GetNearestTarget(UnitType targetType, Vector3 startPoint,
                                      std::span<const int> passInstanceIds = {});
    /// Nearest first, without what stands on the start point. A range of 0 is no limit.
    static std::vector<Ref<Node>> GetNearOrderTargets(UnitType targetType, Vector3 startPoint, float activeRange = 0);
    /// The units that a swing towards `targetObj` covers.
    static std::vector<Ref<UnitBase>> GetMeleeAttackTargetList(Ref<PlayerUnit> attacker, Ref<Node> targetObj);
    static bool HasMeleeAttackTarget(Ref<PlayerUnit> attacker, Ref<Node> targetObj);

    static std::vector<Ref<Collider>> GetOverlapObstacleColliders(Vector3 pos, const CapsuleColliderInfo& colInfo,
                                                                  const std::vector<int>& addLayerList = {});
    static bool IsOverlapObstacle(Vector3 pos, const CapsuleColliderInfo& colInfo,
                                  const std::vector<int>& addLayerList = {});
    static bool IsHitObstacle(Vector3 from, Vector3 to, const CapsuleColliderInfo& colInfo, CastHit& hit,
                              LayerMask overrideLayerMask = 0, const std::vector<int>& addLayerList = {});
    /// How far a unit gets on its way. With `canRecursive` it slides along a wall that it already touches.
    static Vector3 GetObstacleCheckedPosition(Vector3 from, Vector3 to, const CapsuleColliderInfo& colInfo,
                                              bool canRecursive = true, LayerMask overrideLayerMask = 0,
                                              const std::vector<int>& addLayerList = {});
    /// What lies within the unit's radius in that direction. Tests false, with a zero normal, when nothing does.
    static CastHit CheckInvadeObstaclePosition(Vector3 from, Vector3 direction, const CapsuleColliderInfo& colInfo,
                                               LayerMask overrideLayerMask = 0);
    static MapEdges GetMapSizePosition();

    // Bullets

    static Ref<UnitBulletBase> MakeBullet(const std::string& templateName, Vector3 position, Vector3 moveDirection,
                                          Ref<UnitBase> shooter, Shared<BulletInfo> info);
    static Ref<UnitBulletBase> MakeBullet(const std::string& templateName, Vector3 position, Vector3 moveDirection,
                                          Ref<UnitBase> shooter, const MasterData::Weapon& weapon,
                                          Shared<BulletInfo> info);
    /// Empty when there is no target.
    static Ref<UnitBulletBase> MakeBulletToNearestTarget(const std::string& templateName, Vector3 position,
                                                         Ref<UnitBase> shooter, Shared<BulletInfo> info);
    static Ref<UnitExplosion> MakeExplosion(const std::string& templateName, Vector3 position, Ref<UnitBase> shooter,
                                            const MasterData::Weapon& weapon, Shared<BulletInfo> info, float radius);
    static Ref<UnitBuffBlast> MakeBuffBlast(const std::string& templateName, Vector3 position, Ref<UnitBase> shooter,
                                            const MasterData::Weapon& weapon, Shared<BulletInfo> info, float radius);
    /// The caller gives the meteor its target and shoots it.
    static Task<Ref<UnitRemoteBulletBase>> LoadMeteorBullet(Ref<UnitBase> shooter, MasterData::Weapon weapon);
    static void SetBulletLayer(UnitType shooterType, Ref<Node> bullet);

    // Summons, field characters and gimmicks

    void AddTemporarySummon(Ref<TemporaryFamiliarUnit> unit);
    void ReduceTemporarySummon(Ref<TemporaryFamiliarUnit> unit);
    void ResetTemporarySummon() { _currentTemporaryFamiliarUnits.clear(); }
    int CurrentTemporaryFamiliarCount() const { return static_cast<int>(_currentTemporaryFamiliarUnits.size()); }
    bool IsLimitSummon() const { return GetRemainingSummonCount() <= 0; }
    int GetRemainingSummonCount() const;
    /// Of the summons below the threshold, those with the least time left go first.
    void DestroyLowPriorityTemporarySummon(int destroyCount, int survivalPriorityThreshold);
    void SetFamiliar(int familiarCount) { CurrentFamiliarCount = familiarCount; }

    void CheckDirectSummon(Ref<AIUnitBase> unit, Vector3 position);
    void CheckWeaponChild(Shared<BulletInfo> bulletInfo, Vector3 position);

    /// Notes what the end of the stage has to report to the server.
    void ClosedNPCDialog(bool isCallNpcApi, std::optional<int> waveRouletteType = {},
                         std::optional<int> stageRouletteType = {});
    /// The last gimmick object of the floor was hit.
    Task<> RunGimmick();

    // Shops

    Task<bool> GetShopPackList();
    Task<bool> PurchaseNpcItem(int shopPackId);
    Task<bool> BuyCrystalShop(Shared<Server::Models::ShopPack> shopPack);
    Task<bool> BuyGoldShop(Shared<Server::Models::ShopPack> shopPack);
    Task<bool> PurchaseGold(Shared<Server::Models::ShopPack> shopPack);

    // Rewards and the display

    /// Counts the gold display up to the run's total. A roulette's `value` is not in the resume record yet.
    void SetAcquiredGold(int value, bool isRoulette);
    int GetTotalGoldToCurrentStage(int currentStage) const;
    int GetAcquiredGoldValue() const;
    int GetAcquiredCrystalValue() const;
    int GetAcquiredRouletteCoinValue() const;
    bool IsGetCrystal() const { return GetAcquiredCrystalValue() > 0; }
    bool IsGetRouletteCoin() const { return GetAcquiredRouletteCoinValue() > 0; }

    void EnemyDamage(int decreasedHp);
    void ChangeCharacter(bool isFirst);
    void LimitGaugeMax();
    void TutorialSetLimitGaugeMax();
    void StartRageMode();
    void FinishRageMode();
    void ChangeSEVolume() { ChangeOugiSEVolume(); }
    void ChangeOugiSEVolume();
    void SetInputGuard(bool isActive);
    bool IsActiveInputGuard() const;
    bool CanShowPauseDialog() const;

    // Camera

    /// A short shake that ends by itself.
    void VibrationCamera();
    /// Shakes until `EndVibrationCamera`.
    void VibrationCamera(float strength);
    void EndVibrationCamera() { VibrationCamera(0); }
    void SetCameraRigDamping(Vector3 damping);
    void FieldOfViewTween(float zoom, float seconds, std::function<void()> onComplete = {});
    float GetDefaultFieldOfView() const { return _defaultFieldOfView; }
    /// Gives the camera more room while a special move plays.
    void SetActiveOugiCameraCollider(bool isActive, float seconds);
    /// Lets the camera follow at once, anywhere, while the player comes back from a special move.
    void SetActiveOugiReturnCameraCollider(bool isActive);

    // What the battle is. Only the manager writes these.

    int ChapterId = 0;
    MasterData::Chapter ChapterMaster;
    int FloorDamage = 0;
    int SawDamage = 0;
    int SawSpeed = 0;
    StageDropItemDict DropItemDict;
    Ref<Player> PlayerInstance;
    Ref<Quor::SpawnManager> SpawnManager;
    LotteryRandom SeedLottery;

    int CurrentStage = 0;
    int CurrentWave = 0;
    MasterData::Stage Stage;
    Shared<Server::Models::StageWave> StageWave;
    std::vector<std::int64_t> StageHyperWeakAttributeList;
    std::vector<std::int64_t> StageWeakAttributeList;
    std::vector<std::int64_t> StageHyperResistAttributeList;
    std::vector<std::int64_t> StageResistAttributeList;

    /// The seconds of actual play, which all timed buffs go by.
    float BuffTime = 0;
    int CurrentFamiliarCount = 0;
    /// The hits that the player has taken.
    int HitCount = 0;

    /// Between stages.
    bool IninitializingStage = false;
    bool IsClearStage = false;
    bool IsRunGimmick = false;
    bool IsInRevive = false;
    /// The player fell and was not revived.
    bool IsFinishBattle = false;
    bool IsResume = false;

    // Shared with the rest of the battle.

    /// The stage waits for the player's first input.
    bool IsReady = false;
    /// The enemies still hold still.
    bool IsEnemyReady = false;
    /// Enemies were respawned, so the next ready phase does not hold them.
    bool IsRespon = false;
    /// The player is on the way through the final wormhole.
    bool IsWormholeEvent = false;
    bool CanPause = false;
    bool IsNPCEvent = false;
    bool IsSpiningReel = false;
    /// The clear time runs while this is true.
    Property<bool> IsClearRankMeasuring;
    /// The revivals that are left.
    int ResurrectionTimes = 0;
    /// The gimmick objects of this stage.
    int GimmickNumber = 0;

    /// Won from this stage's field characters, and not yet reported.
    int HitCrystalValue = 0;
    int HitRouletteGoldValue = 0;
    int HitRouletteCoinValue = 0;

    /// The server's verdict.
    APIBattleState BattleState = APIBattleState::Any;
    float ResultStageClearRate = 0;
    int ReceiveClearRank = 0;
    SharedList<Shared<Server::Models::ItemObject>> ReceiveItems;
    SharedList<Shared<Server::Models::ItemObject>> ReceiveClearRankBonusItems;

    /// The field characters met in this stage.
    Shared<LocalBattleNpcSaveData> LocalNpcData;

private:
    void Update() override { CountBuffTime(); }
    void CountBuffTime();

    void ResumeBattle();
    void RecordNewBattle();
    void MakePool();
    void InitializeChapter();
    void InitializeSeedAndRevivals();
    void InitializePlayer();
    void ListenToSpawner();

    Task<> StartStage(bool isFirst);
    Routine StageInitialize(bool isFirst);
    void LoadStage();
    void BuildMap(bool isResumed);
    void ResetWaves();
    void PlacePlayer();
    void StartStageMusic();
    void ResetGimmick();
    void OpenStage();
    Routine LeaveStage();
    /// Credits the stage's winnings if the server accepts them.
    Task<bool> ReportNpcResult();

    void RecordStageStart(bool isResumed);
    void RestorePlayer();
    void RecordPlayer();
    void RecordLostHp();
    void RecordFall();
    void RecordRevival();

    Task<> WaveInitialize();
    void ShowWave();
    void ShowEnemyTotals();
    void SetReady();
    Task<> StartNextWave();
    Task<> ClearStage(bool canWait);
    void CollectStageRewards();
    void AddPlayerExp();
    bool IsSpawnNPC();
    /// `onExit` also runs, at once, for a character who does not come. It may be empty.
    void BringNpc(int npcId, NpcAppearType appearType, std::function<void()> onExit);
    void ShowStageClearEffect();
    Task<> OpenExit();
    /// Finishes a clear that began while the stage was still being set up.
    Task<> AgainClearCheck();
    void ClearGimmick();
    TimedWait WaitConstMilliseconds(std::string_view key) const;

    Task<bool> GameReviveDialog();
    void PlayerRevive();
    Task<> FinishProcess(int stageNumber);
    Shared<Server::Models::BattleLog> CreateBattleLog() const;
    /// Until the record is deleted, the home screen asks the server for the outcome.
    Shared<Server::Models::BattleLog> RecordEnd(bool isRetreat);
    Task<> ShowVictory();
    Task<> ShowDefeat();
    Task<> GameResultDialog();

    void EndSpecialAttackTimeline();
    Task<> SetHanabiSE();
    void InitializeCamera();
    void FitCameraToScreen(Vector2Int screen);
    void FitCameraToMap();
    void SetDimEffectRendererPos(float cameraHeight);

    Ref<BattleUIView> _battleUIView;
    Ref<BattlePresenter> _presenter;
    Ref<Node> _ougiParentObject1;
    Ref<Node> _ougiParentObject2;
    Ref<Camera> _mainCamera;
    Ref<CameraRig> _virtualCamera;
    /// The camera's room in normal play, during a special move, and on the way back from one.
    std::vector<Ref<CameraVolume>> _cameraColliders;
    Ref<Node> _dimEffectRenderer;
    Ref<NavSurface> _navMeshSurface;
    Ref<Node> _battleLight;
    Ref<Sun> _directionalLight;
    FIELDS(SpawnManager, _battleUIView, _presenter, _ougiParentObject1, _ougiParentObject2, _mainCamera, _virtualCamera,
           _cameraColliders, _dimEffectRenderer, _navMeshSurface, _battleLight, _directionalLight)

    Owned<BattleStory> _story;
    Owned<BattleNotices> _notices;
    Owned<StageWavesDataStore> _stageWavesDataStore;
    Owned<StageDropItemsDataStore> _stageDropItemsDataStore;
    Shared<LocalBattleSaveData> _localData;
    Shared<LocalBattleUserSaveData> _localUserData;
    Subscription _playerHPSaveDispose;
    Stopwatch _stopwatch;
    std::vector<Ref<TemporaryFamiliarUnit>> _currentTemporaryFamiliarUnits;

    int _maxStage = 0;
    int _maxWave = 0;
    int _lastClearStage = -1;
    int _useFloorId = 0;
    int _totalStageEnemyMaxHp = 0;
    int _totalStageEnemyCurrentHp = 0;
    int _defeatEnemyCount = 0;
    int _waveRouletteType = 0;
    int _stageRouletteType = 0;

    bool _resurrectionEnable = false;
    bool _isPlayerInitialize = false;
    bool _isNoDamageAtStage = true;
    bool _isLeavingStage = false;
    bool _isAgainClearCheck = false;
    /// No field character comes at the first clear after a resume.
    bool _isReturned = false;
    bool _isCallNpcApi = false;
    bool _isClearGimmick = false;

    float _sceneFieldOfView = 0;
    float _defaultFieldOfView = 0;
    Vector3 _baseCameraRigDamping;
    Vector3 _ougiColliderDefaultSize;
};

} // namespace Quor
