// For looking at content while it is made.

#include "base/enum_names.h"
#include "base/files.h"
#include "battle/ai/enemy_unit.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/load_lighting.h"
#include "battle/map/map_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/render/frame.h"
#include "engine/render/world/sun.h"
#include "engine/scene/lookup.h"
#include "programs/driver/driver.h"

#include <functional>
#include <set>
#include <sstream>

namespace Quor {
namespace {

constexpr int PlentyOfHp = 1'000'000;
constexpr Vector3 PlayerPlace{0, 0, -3};
constexpr Vector3 EnemyPlace{0, 0, 2};
constexpr double WarningSeconds = 0.45;
constexpr double LongestFlight = 2;
/// Until what the hit inflicts shows, too.
constexpr double ImpactSeconds = 0.2;
/// An enemy that has shown nothing new in so many attacks has no more to show.
constexpr int MostRepeats = 6;

/// A field with one enemy that cannot fall, before a player who cannot either, and who does nothing.
class Range {
public:
    explicit Range(int characterId) {
        const Ref<BattleManager> battle = BattleManager::Instance();
        if (!battle || !battle->CanPause) {
            throw std::runtime_error("start a battle first");
        }
        for (const Ref<EnemyUnit>& other : battle->GetEnemyList()) {
            other->SetActive(false); // Not gone, or the stage would end.
        }
        battle->PlayerInstance->GetNode()->SetPosition(PlayerPlace);
        battle->PlayerInstance->HitPoint = battle->PlayerInstance->MaxHitPoint = PlentyOfHp;
        battle->PlayerInstance->SetEnabled(false);

        const Task<Ref<EnemyUnit>> spawned = battle->SpawnManager->SpawnChild(characterId, EnemyPlace);
        while (!spawned.IsDone()) {
            Loop::RunFrames(1);
        }
        _enemy = spawned.Result();
        if (!_enemy) {
            throw std::runtime_error("there is no such enemy");
        }
        battle->SpawnManager->ShowInField(_enemy);
    }

    /// Takes pictures of each attack that the enemy uses at that health, per mille.
    void ShowAttacks(int health, const std::string& folder) {
        _enemy->UnitStatus.MaxHp = PlentyOfHp;
        _enemy->UnitStatus.Hp = PlentyOfHp / 1000 * health;
        for (int repeats = 0; repeats < MostRepeats && RunUntilAttacking(true); ++repeats) {
            const int weapon = _enemy->Weapon.Id();
            if (_shown.insert(weapon).second) {
                repeats = 0;
                Loop::RunSeconds(WarningSeconds);
                Shoot(folder, weapon, "warning");
                RunUntilHit();
                Shoot(folder, weapon, "hit");
            }
            RunUntilAttacking(false);
        }
    }

private:
    bool RunUntilAttacking(bool isAttacking) const {
        constexpr double Patience = 15;
        return RunUntil(Patience, [&] { return (_enemy->GetState() == AIUnitBase::State::Attack) == isAttacking; });
    }

    /// An attack that misses has its picture taken all the same.
    static void RunUntilHit() {
        const Ref<Player> player = BattleManager::Instance()->PlayerInstance;
        RunUntil(LongestFlight, [player, health = player->HitPoint] { return player->HitPoint != health; });
        Loop::RunSeconds(ImpactSeconds);
    }

    static bool RunUntil(double patience, const std::function<bool()>& isSo) {
        for (const double end = Time::Now() + patience; !isSo() && Time::Now() < end;) {
            Loop::RunFrames(1);
        }
        return isSo();
    }

    static void Shoot(const std::string& folder, int weapon, const std::string& moment) {
        Files::Write(folder + "/" + std::to_string(weapon) + "_" + moment + ".png", CaptureFrame().EncodePng());
    }

    Ref<EnemyUnit> _enemy;
    std::set<int> _shown;
};

/// "range ID FOLDER", in a battle: pictures of an enemy's attacks, at full health and near its end.
const Driver::Command ShowRange("range", [](const std::string& arguments, Driver::Reply&) {
    int characterId = 0;
    std::string folder;
    if (!(std::istringstream(arguments) >> characterId >> folder)) {
        throw std::invalid_argument("expected an id and a folder");
    }
    Range range(characterId);
    for (const int health : {900, 300}) {
        range.ShowAttacks(health, folder);
    }
});

/// "map NAME [Noon|Evening|Night]", in the scene MapViewer: a floor in the light that battles give it.
const Driver::Command ShowMap("map", [](const std::string& arguments, Driver::Reply&) {
    std::string name;
    std::string time = "Noon";
    std::istringstream(arguments) >> name >> time;
    const Ref<MapManager> maps = MapManager::Instance();
    const auto map = maps->GetMapParametersSOData(name);
    const auto zone = ParseEnum<MasterConst::MasterTimeZone>(time);
    const int type = map ? std::stoi(map->MapTypeKey) : 0;
    const auto light = LoadLighting::GetLightingData(type, zone.value_or(MasterConst::MasterTimeZone::Noon));
    if (!zone || !light) {
        throw std::invalid_argument("expected a floor, and Noon, Evening or Night");
    }
    const std::string walls = "wall_" + LoadRecord<MapTypeSO>("maps/SO/MapTypeSO.xml")->GetMapName(type).value();
    Loop::RunFrames(1); // The scene begins with a map of its own.
    maps->DestroyMap();
    maps->LoadMap(name, walls + "_left", walls + "_right", walls + "_top", walls + "_bottom");
    light->Apply(*FindComponent<Sun>());
});

} // namespace
} // namespace Quor
