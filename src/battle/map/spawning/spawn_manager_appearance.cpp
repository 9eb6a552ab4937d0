// Letting placed enemies appear.

#include "app/tutorial_manager.h"
#include "battle/ai/enemy_unit.h"
#include "battle/flow/effects/effect_object.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/async/wait.h"
#include "engine/physics/collider.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"

namespace Quor {
namespace {

constexpr std::string_view LongMarker = "EffEnAppearTemplate";
constexpr std::string_view ShortMarker = "EffEnAppearTemplate_short";
constexpr std::string_view NoMarker = "EffEnAppearTemplate_noMarker";

/// An appear effect that plays where an enemy stands. Without the effect, both of its steps do nothing.
class Marker {
public:
    Marker(std::string_view name, Ref<EnemyUnit> enemy)
        : _effect(BattlePoolManager::Instance()->Rent<EffectObject>(PoolType::CommonEffect, name)) {
        if (_effect) {
            const float radius = enemy->Collider ? enemy->Collider->Radius() : 1;
            _effect->Initialize();
            Played = _effect->Play(enemy->GetNode()->Position(), enemy->GetNode()->LocalScale() * radius);
        }
    }

    void TurnToSmoke() const {
        if (_effect) {
            _effect->SmokePlay(true);
        }
    }

    Task<> Played;

private:
    Ref<EffectObject> _effect;
};

bool IsTutorialOpening() {
    using enum TutorialManager::TutorialType;
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    return tutorial->CheckReachedTutorial(BattleMove) || tutorial->CheckReachedTutorial(BattleAttack);
}

} // namespace

void SpawnManager::Update() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    // While a stage is set up, the player still stands at the last wormhole.
    if (_isSpawnEnemy || !battle || !battle->IsFirstWave() || battle->IninitializingStage) {
        return;
    }
    if (battle->PlayerInstance->GetNode()->LocalPosition().z >= 0) {
        SpawnEnemy();
        _waveSpawnEenemySubject.Send();
    }
}

bool SpawnManager::IsLaterWave() const {
    return _isWave && !BattleManager::Instance()->IsFirstWave();
}

Task<> SpawnManager::SpawnEnemy() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    _isSpawnEnemy = true;
    if (IsTutorialOpening()) {
        battle->IsReady = true;
    }

    // A copy, since an enemy that was saved dead may end the wave and have the next one placed.
    const std::vector<Ref<EnemyUnit>> enemies = _currentWaveEnemyList;
    std::optional<float> leastSpawnTime;
    for (const Ref<EnemyUnit>& enemy : enemies) {
        leastSpawnTime = std::min(enemy->SpawnTime(), leastSpawnTime.value_or(enemy->SpawnTime()));
        ShowSpawn(enemy);
    }
    const float turnaround = MasterUtility::GetConstFloat("enemy_spawn_turnaround_time");
    co_await WaitDelayEnemySpawnTime(turnaround + leastSpawnTime.value_or(0));

    battle->MeasureClearTime();
    battle->IsEnemyReady = false;
    _isShowEnemy = true;
}

void SpawnManager::ShowSpawn(Ref<EnemyUnit> enemy) {
    if (enemy->UnitStatus.Hp < 1) {
        ++_currentStageEnemyCount;
        enemy->IsCountDefeat = true;
        BattleManager::Instance()->EnemyReduce(enemy);
        return;
    }
    if (IsFieldFull()) {
        _enemyQueue.push_back(enemy);
        return;
    }
    ++_currentStageEnemyCount;
    if (enemy->SpawnTime() != 0) {
        SponeEffect(enemy);
    } else {
        NoTimeSponeEffect(enemy);
    }
}

bool SpawnManager::IsFieldFull() const {
    return _currentStageEnemyCount >= MasterUtility::GetConstInt("limit_enemy_count");
}

Task<> SpawnManager::SponeEffect(Ref<EnemyUnit> enemy) {
    const Marker marker(IsLaterWave() ? LongMarker : ShortMarker, enemy);
    co_await marker.Played;
    co_await WaitDelayEnemySpawnTime(enemy->SpawnTime());
    co_await PlayerManager::Instance()->WaitSpecialAttackProces();
    marker.TurnToSmoke();
    enemy->SetActive(true);
}

void SpawnManager::NoTimeSponeEffect(Ref<EnemyUnit> enemy) {
    if (_isWave) {
        const Marker puff(NoMarker, enemy);
    }
    enemy->SetActive(true);
}

/// Counts from the end of the ready phase, and takes longer in a later wave.
Task<> SpawnManager::WaitDelayEnemySpawnTime(float seconds) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    // The end of the set-up begins the ready phase anew, and nothing would release the enemies a second time.
    co_await WaitWhile([&] { return battle->IninitializingStage; });
    co_await WaitUntil([&] { return !battle->IsReady || TutorialManager::Instance()->IsPlayTutorial(); });
    const float extra = IsLaterWave() ? MasterUtility::GetConstFloat("wave_spawntime_interval") : 0;
    co_await Delay(seconds + extra, CancellationToken::WhenDestroyed(this));
}

/// Shows an enemy that comes in the middle of a stage, after a warning.
Task<> SpawnManager::AnnounceArrival(Ref<EnemyUnit> enemy) {
    const Marker marker(LongMarker, enemy);
    co_await marker.Played;
    co_await Delay(MasterUtility::GetConstFloat("enemy_spawn_time"), CancellationToken::WhenDestroyed(this));
    co_await PlayerManager::Instance()->WaitSpecialAttackProces();
    marker.TurnToSmoke();
    ShowInField(enemy);
    BattleManager::Instance()->IsEnemyReady = false;
    _isShowEnemy = true;
}

void SpawnManager::ShowInField(Ref<EnemyUnit> enemy) {
    ++_currentStageEnemyCount;
    enemy->SetActive(true);
}

} // namespace Quor
