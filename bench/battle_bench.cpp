#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/map/gimmicks/change_map.h"
#include "battle/units/player_unit.h"
#include "bench/frame_meter.h"
#include "engine/loop/time.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/floors.h"
#include "tests/support/battle_test.h"
#include "tests/support/live_window.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>
#include <set>

namespace Quor {
namespace {

constexpr int EnemyCount = 48;
constexpr int AllyCount = 8;
constexpr int BulletCount = 1000;
constexpr int WarmUpFrames = 300;
constexpr int MeasuredFrames = 1200;

constexpr std::array EnemyIds{1001, 1002};
constexpr std::array AllyIds{501, 503};
/// A late run's: attack, speed, critical, ricochet, multishot, pierce, bounce, two more directions, blaze, venom, chain
/// lightning, two circles and three conditional bonuses.
constexpr std::array SkillIds{10010, 10010, 10020, 10030, 10070, 10080, 10090, 10100, 10110,
                              10120, 10150, 10152, 10190, 10230, 10240, 11002, 11010, 11011};
constexpr int HostileWeaponId = 10021;
constexpr int EndlessHp = 1'000'000'000;
constexpr float FieldReach = 11;
constexpr float BulletHeight = 0.6F;
constexpr float BulletSpeed = 6;

/// The real battle on a 25 x 25 field where nobody falls, and every bullet that stops is replaced at once.
class CrowdedBattle final : public BattleTest {
public:
    explicit CrowdedBattle(std::size_t bulletCount) : _slots(bulletCount) {
        TestTables::Use<MasterData::Floors>({{{"BinaryIdentifier", "benchmark_01"}, {"WallGroupId", 1}}});
        UseFloor(1);
        StartArena();
        for (int i = 0; i < EnemyCount; ++i) {
            const Ref<EnemyUnit> enemy = SpawnEnemy(EnemyIds.at(i % EnemyIds.size()), RandomSpot());
            enemy->UnitStatus.MaxHp = enemy->UnitStatus.Hp = EndlessHp;
            _enemy = enemy;
        }
        for (int i = 0; i < AllyCount; ++i) {
            AddAlly(AllyIds.at(i % AllyIds.size()));
        }
        std::ranges::for_each(SkillIds, GrantSkill);
        ThePlayer()->MaxHitPoint = EndlessHp;
        RunUntilDone(BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, _hostileWeapon.AmmoModel()));
    }

    ~CrowdedBattle() override {
        for (Slot& slot : _slots) {
            slot.Watch.Dispose();
        }
    }

    void RunFrame() {
        Heal();
        for (std::size_t index = 0; index < _slots.size(); ++index) {
            if (!_slots[index].IsFlying) {
                Refill(index);
            }
            _slots[index].Before = _slots[index].Bullet->GetNode()->Position();
        }
        Loop::RunFrames();
    }

    /// What the last frame was made of, so that a figure cannot be good for lack of work.
    void Count(benchmark::State& state) const {
        std::set<int> moved;
        for (const Slot& slot : _slots) {
            if (slot.Bullet->GetNode()->Position() != slot.Before) {
                moved.insert(slot.Bullet->InstanceId());
            }
        }
        const auto isDebuffed = [](Ref<EnemyUnit> enemy) {
            return enemy->BuffManager->HasBuffEffect(BuffEffectId::Burned) ||
                   enemy->BuffManager->HasBuffEffect(BuffEffectId::Poisoned);
        };
        const auto hasMoved = [](const auto& ally) { return ally.first->Position() != ally.second; };
        state.counters["moving"] = static_cast<double>(moved.size());
        state.counters["debuffed"] = static_cast<double>(std::ranges::count_if(Enemies(), isDebuffed));
        state.counters["allies_moved"] = static_cast<double>(std::ranges::count_if(_allyStarts, hasMoved));
    }

private:
    struct Slot {
        Ref<UnitBulletBase> Bullet;
        /// A bullet that has hit something lingers for its sparks, and may then be rented by anybody.
        bool IsFlying = false;
        Subscription Watch;
        /// Where it was before the frame.
        Vector3 Before;
    };

    void TestBody() override {}

    void Refill(std::size_t index) {
        Slot& slot = _slots[index];
        slot.Watch.Dispose();
        slot.Bullet = index % 2 == 0 ? Fire(_enemy, _hostileWeapon) : Fire(Agent(), Agent()->Weapon);
        slot.IsFlying = true;
        slot.Watch = slot.Bullet->OnPostProcEvent().Subscribe(Battle(), [&slot] { slot.IsFlying = false; });
    }

    static Ref<UnitBase> Agent() { return ThePlayer()->CurrentUnit(); }
    static Vector3 RandomSpot() {
        return {Random::Range(-FieldReach, FieldReach), 0, Random::Range(-FieldReach, FieldReach)};
    }

    void AddAlly(int characterId) {
        const std::string model = MasterUtility::GetCharacter(characterId).Model();
        const auto ally =
            RunUntilDone(BattlePoolManager::Instance()->RentAsync<FamiliarUnit>(PoolType::Familiar, model));
        ally->SetParentUnit(ThePlayer()->CurrentUnit());
        ally->Initialize(characterId);
        ally->GetNode()->SetPosition(RandomSpot());
        ally->GetNode()->SetActive(true);
        _allyStarts.emplace_back(ally->GetNode(), ally->GetNode()->Position());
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
    std::vector<Slot> _slots;
    std::vector<std::pair<Ref<Node>, Vector3>> _allyStarts;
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
    battle.Count(state);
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

/// Workers run beside the frames, as they do in the game, and not between them.
class WorkersAside {
public:
    WorkersAside() { Time::SetVirtual(false); }
    ~WorkersAside() { Time::SetVirtual(true); }
};

/// Every frame from the first stage to the end of the last, the changes between them included.
void ChapterInWindow(benchmark::State& state) {
    if (!HasDisplay(state)) {
        return;
    }
    const LiveWindow window;
    const WorkersAside workersAside;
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
