#pragma once

#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/flow/pools/battle_pool_table.h"
#include "tests/support/battle_test.h"

#include <algorithm>

namespace Quor {

/// An open arena, with a player who stands still below its middle.
class AiTest : public BattleTest {
protected:
    using State = AIUnitBase::State;

    static constexpr Vector3 PlayerPlace{0, 0, -3};
    static constexpr int PlentyOfHp = 1'000'000;

    void StartOpenArena() {
        constexpr int OpenFloor = 111;
        UseFloor(OpenFloor);
        StartArena();
        PlacePlayer(PlayerPlace);
        ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint = PlentyOfHp;
    }

    /// The player then neither shoots nor moves.
    static void DisarmPlayer() { ThePlayer()->SetEnabled(false); }

    static Ref<EnemyUnit> SpawnSturdy(int characterId, Vector3 position) {
        const Ref<EnemyUnit> enemy = SpawnEnemy(characterId, position);
        enemy->UnitStatus.Hp = enemy->UnitStatus.MaxHp = PlentyOfHp;
        return enemy;
    }

    static bool Reaches(Ref<AIUnitBase> unit, State state, double seconds = 20) {
        return RunWithin(seconds, [&] { return unit->GetState() == state; });
    }

    static bool Leaves(Ref<AIUnitBase> unit, State state, double seconds = 20) {
        return RunWithin(seconds, [&] { return unit->GetState() != state; });
    }

    /// Holds the battle as a special move does, without its damage. Nobody may fire or summon until it is over.
    static void PlaySpecialMove() {
        const auto countOnField = [] {
            return Rented(PoolType::BulletModel).size() + Rented(PoolType::BulletTemplate).size() + Enemies().size();
        };
        ThePlayer()->IsSpecialAttackProcess = true;
        Loop::RunFrames(2);
        std::size_t count = countOnField();
        for (int frame = 0; frame < 60; ++frame) {
            Loop::RunFrames(1);
            EXPECT_LE(countOnField(), count) << "something left in frame " << frame;
            count = countOnField();
        }
        ThePlayer()->IsSpecialAttackProcess = false;
        Loop::RunFrames(2);
    }

    static std::vector<std::string> Rented(PoolType type) {
        std::vector<std::string> names;
        const Ref<Node> area = BattlePoolManager::Instance()->GetPoolTable(type)->Area(CacheArea::Temporary);
        for (const Node* object : area->Children()) {
            names.push_back(object->Name);
        }
        return names;
    }

    /// Defeats every enemy, and whatever comes out of it, and waits for all to be back in their pools.
    static void ExpectAllCanBeCleared() {
        constexpr double LongestFlight = 12;
        RunWithin(LongestFlight, [] {
            std::ranges::for_each(Enemies(), Defeat);
            return false;
        });
        const std::vector<std::string> none;
        EXPECT_EQ(Rented(PoolType::BulletModel), none);
        EXPECT_EQ(Rented(PoolType::BulletTemplate), none);
        EXPECT_EQ(Rented(PoolType::PhantomTemplates), none);
        EXPECT_EQ(Rented(PoolType::Enemy).size(), 1) << "only the one that keeps the arena open";
    }
};

} // namespace Quor
