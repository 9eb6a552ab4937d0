#include "battle/ai/familiar_unit.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/map/gimmicks/change_map.h"
#include "battle/units/player_unit.h"
#include "bench/frame_meter.h"
#include "framework/utility/math_utility.h"
#include "protocol/schema/floors.h"
#include "tests/support/battle_test.h"
#include "tests/support/live_window.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int EnemyCount = 48;
constexpr int AllyCount = 8;
constexpr int BulletCount = 1000;
constexpr int WarmUpFrames = 300;
constexpr int MeasuredFrames = 1200;

constexpr std::array EnemyIds{1001, 1002};
constexpr int AllyId = 511;
constexpr int HostileWeaponId = 10021;
constexpr int EndlessHp = 1'000'000'000;
constexpr float EndlessTime = 1e6F;
constexpr float FieldReach = 11;
constexpr float BulletHeight = 0.6F;
constexpr float BulletSpeed = 6;

/// The real battle on a 25 x 25 field where nobody falls, and every bullet that ends is fired anew.
class CrowdedBattle final : public BattleTest {
public:
    explicit CrowdedBattle(std::size_t bulletCount) : _bullets(bulletCount) {
        TestTables::Use<MasterData::Floors>({{{"BinaryIdentifier", "benchmark_01"}, {"WallGroupId", 1}}});
        UseFloor(1);
        StartArena();
        for (int i = 0; i < EnemyCount; ++i) {
            const Ref<EnemyUnit> enemy = SpawnEnemy(EnemyIds.at(i % EnemyIds.size()), RandomSpot());
            enemy->UnitStatus.MaxHp = enemy->UnitStatus.Hp = EndlessHp;
            _enemy = enemy;
        }
        for (int i = 0; i < AllyCount; ++i) {
            SummonAlly();
        }
        ThePlayer()->MaxHitPoint = EndlessHp;
        RunUntilDone(BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, _hostileWeapon.AmmoModel()));
    }

    void RunFrame() {
        Heal();
        for (std::size_t i = 0; i < _bullets.size(); ++i) {
            if (!_bullets[i] || _bullets[i]->IsReturned()) {
                _bullets[i] = i % 2 == 0 ? Fire(_enemy, _hostileWeapon) : Fire(Agent(), Agent()->Weapon);
            }
        }
        Loop::RunFrames();
    }

private:
    void TestBody() override {}

    static Ref<UnitBase> Agent() { return ThePlayer()->CurrentUnit(); }
    static Vector3 RandomSpot() {
        return {Random::Range(-FieldReach, FieldReach), 0, Random::Range(-FieldReach, FieldReach)};
    }

    static void SummonAlly() {
        const std::string model = MasterUtility::GetCharacter(AllyId).ClonePrefab();
        const auto ally =
            RunUntilDone(BattlePoolManager::Instance()->RentAsync<TemporaryFamiliarUnit>(PoolType::Familiar, model));
        ally->SetStatus(/*equipmentLevel=*/1);
        ally->Initialize(AllyId, EndlessTime, /*isCollisionDestroy=*/false);
        ally->GetNode()->SetPosition(RandomSpot());
        ally->GetNode()->SetActive(true);
    }

    static Ref<UnitBulletBase> Fire(Ref<UnitBase> unit, const MasterData::Weapon& weapon) {
        const auto bullet = BattleManager::MakeBullet(weapon.AmmoModel(), RandomSpot().WithY(BulletHeight),
                                                      MathUtility::RandomDirectionVector(), unit, weapon,
                                                      MakeShared<BulletInfo>(unit, weapon, true));
        bullet->SetSpeed(BulletSpeed);
        return bullet;
    }

    MasterData::Weapon _hostileWeapon = MasterUtility::GetWeapon(HostileWeaponId);
    Ref<UnitBase> _enemy;
    std::vector<Ref<UnitBulletBase>> _bullets;
};

/// The first chapter as it is, with a player who is kept alive and takes every skill offered.
class PlayedChapter final : public BattleTest {
public:
    PlayedChapter() {
        StartBattle();
        Wake();
    }

    /// Runs to and fro and shoots in between, and defeats by hand whoever is left in the end.
    void Fight() {
        constexpr int Rounds = 4;
        constexpr double RunningSeconds = 0.4;
        constexpr double ShootingSeconds = 1.5;
        constexpr double PatienceSeconds = 120;
        PlacePlayer(PastTheCentreLine);
        for (int round = 0; round < Rounds && !Battle()->IsClearStage; ++round) {
            Steer(round % 2 == 0 ? Vector2::Left : Vector2::Right);
            RunWithin(RunningSeconds, KeepGoing);
            LetGo();
            RunWithin(ShootingSeconds, KeepGoing);
        }
        RunWithin(PatienceSeconds, [] {
            std::ranges::for_each(Enemies(), Defeat);
            return KeepGoing();
        });
    }

    void ChangeStage() {
        const int stage = Battle()->CurrentStage;
        PlacePlayer(FindComponent<ChangeMap>()->GetNode()->Position());
        if (!RunUntil([&] { return Battle()->CurrentStage > stage && Battle()->CanPause; })) {
            throw std::runtime_error("the next stage did not begin");
        }
        Wake();
    }

    static bool IsInLastStage() { return Battle()->FinalStage(); }

private:
    static constexpr Vector3 PastTheCentreLine{0, 0, 0.5F};

    void TestBody() override {}

    /// True once the stage is cleared.
    static bool KeepGoing() {
        Heal();
        if (QuorDialogUtility::IsOpen() && Inspection::Find("skill1").value_or(Inspection::VisibleObject()).TapPoint) {
            Tap("skill1");
        }
        return Battle()->IsClearStage;
    }
};

void RunCrowdedBattle(benchmark::State& state, FrameMeter::Clock clock) {
    CrowdedBattle battle(state.range());
    for (int frame = 0; frame < WarmUpFrames; ++frame) {
        battle.RunFrame();
    }
    const FrameMeter meter(state, clock);
    for (auto _ : state) {
        battle.RunFrame();
    }
}

/// Whole frames, without drawing. The argument is the number of live bullets.
void BattleFrame(benchmark::State& state) {
    RunCrowdedBattle(state, FrameMeter::Clock::Thread);
}
BENCHMARK(BattleFrame)
    ->Name("battle")
    ->Arg(BulletCount)
    ->Arg(4 * BulletCount)
    ->Iterations(MeasuredFrames)
    ->Unit(benchmark::kMillisecond);

void BattleInWindow(benchmark::State& state) {
    if (HasDisplay(state)) {
        const LiveWindow window;
        RunCrowdedBattle(state, FrameMeter::Clock::Wall);
    }
}
BENCHMARK(BattleInWindow)->Name("window/battle")->Arg(BulletCount)->Iterations(MeasuredFrames)->Apply(InWindow);

/// Every frame from the first stage to the end of the last, the changes between them included.
void ChapterInWindow(benchmark::State& state) {
    if (!HasDisplay(state)) {
        return;
    }
    const LiveWindow window;
    PlayedChapter chapter;
    const FrameMeter meter(state);
    for (auto _ : state) {
        for (chapter.Fight(); !PlayedChapter::IsInLastStage(); chapter.Fight()) {
            chapter.ChangeStage();
        }
    }
}
BENCHMARK(ChapterInWindow)->Name("window/chapter")->Iterations(1)->Apply(InWindow);

} // namespace
} // namespace Quor
