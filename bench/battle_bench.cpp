#include "battle/ai/familiar_unit.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player_unit.h"
#include "framework/utility/math_utility.h"
#include "masterdata/schema/floors.h"
#include "tests/support/battle_test.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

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

/// Whole frames, without drawing. The argument is the number of live bullets.
void BattleFrame(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    CrowdedBattle battle(state.range());
    for (int frame = 0; frame < WarmUpFrames; ++frame) {
        battle.RunFrame();
    }

    std::vector<double> milliseconds;
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        battle.RunFrame();
        milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    std::ranges::sort(milliseconds);
    state.counters["median_ms"] = milliseconds.at(milliseconds.size() / 2);
    state.counters["p99_ms"] = milliseconds.at(milliseconds.size() * 99 / 100);
}
BENCHMARK(BattleFrame)
    ->Name("battle")
    ->Arg(BulletCount)
    ->Arg(4 * BulletCount)
    ->Iterations(MeasuredFrames)
    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Quor
