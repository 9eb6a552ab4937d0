#pragma once

#include "battle/buffs/buff_manager.h"
#include "battle/units/player_unit.h"
#include "tests/support/battle_test.h"

namespace Quor {

/// A firing range: an open field where the agent attacks only when told to, and the targets never do.
class RangeTest : public BattleTest {
protected:
    static constexpr int Atk = 1000;
    static constexpr int PlentyOfHp = 1'000'000;
    static constexpr Vector3 PlayerSpot{0, 0, -3};

    void StartRange() {
        constexpr int OpenFloor = 111;
        UseFloor(OpenFloor);
        StartArena();
        PlacePlayer(PlayerSpot);
        HoldFire(Agent());
    }

    static Ref<PlayerUnit> Agent() { return ThePlayer()->CurrentUnit(); }
    static Ref<BuffManager> Buffs() { return Agent()->BuffManager; }

    static void HoldFire(Ref<UnitBase> unit) {
        constexpr float Never = 1e6F;
        unit->UnitStatus.DefaultBulletFireInterval = unit->UnitStatus.BulletFireInterval = Never;
    }

    /// A rooted enemy, at that offset from the player.
    static Ref<EnemyUnit> AddTarget(Vector2 offset) {
        constexpr int Plant = 1016;
        const Ref<EnemyUnit> enemy = SpawnEnemy(Plant, PlayerSpot + Vector3{offset.x, 0, offset.y});
        enemy->UnitStatus.Hp = enemy->UnitStatus.MaxHp = PlentyOfHp;
        HoldFire(enemy);
        return enemy;
    }

    static int Lost(Ref<EnemyUnit> enemy) { return PlentyOfHp - enemy->UnitStatus.Hp; }

    /// Runs without critical hits, until the condition holds or the time is up.
    static bool Play(double seconds, const std::function<bool()>& isDone = {}) {
        return RunWithin(seconds, [&] {
            Buffs()->CriticalBuffProbValue = -PlentyOfHp;
            return isDone && isDone();
        });
    }

    static void AttackOnce() {
        Agent()->UnitStatus.BulletFireInterval = 0;
        Loop::RunFrames(1);
        HoldFire(Agent());
    }
};

} // namespace Quor
