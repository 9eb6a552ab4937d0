/*
 * Checks the two kinds of helpers that fight beside the player: those worn as equipment and those
 * summoned for a limited time. Wear builds an equipment entry and a holder that brings its
 * familiar along, while Summon rents a model from the battle pool and sets it up by hand. Both are
 * activated after their initialization, and then judged by the hit points of a sturdy plant, which
 * stays where it is.
 */
#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/units/player_unit.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "tests/ai/ai_test.h"

namespace Quor {
namespace {

constexpr int Plant = 1016;

class FamiliarTest : public AiTest {
protected:
    void SetUp() override {
        StartOpenArena();
        DisarmPlayer();
    }

    static Ref<Familiar> Wear(int equipmentId, int slotNumber) {
        const auto equipment = MakeShared<Server::Models::UserEquipment>();
        equipment->EquipmentId = equipmentId;
        equipment->SlotNumber = slotNumber;
        equipment->Level = 1;
        const auto holder = Node::Create()->AddComponent<Familiar>();
        // Initialization is asynchronous and must be finished before the holder is activated and
        // its familiars are counted.
        RunUntilDone(holder->Initialize(ThePlayer()->CurrentUnit(), equipment, nullptr));
        holder->SetActive(true);
        return holder;
    }

    static Ref<TemporaryFamiliarUnit> Summon(int characterId, Vector3 position, float lifetime) {
        const std::string model = MasterUtility::GetCharacter(characterId).ClonePrefab();
        const Ref<Node> object = RunUntilDone(BattlePoolManager::Instance()->RentAsync(PoolType::Familiar, model));
        const auto summon = object->GetComponent<TemporaryFamiliarUnit>();
        // The lifetime and place are set while the object is still inactive, so it doesn't act
        // from wherever the pool left it.
        summon->Initialize(characterId, lifetime, true);
        object->SetPosition(position);
        object->SetActive(true);
        return summon;
    }

    static bool IsHurtWithin(double seconds, Ref<EnemyUnit> enemy) {
        // Hit points are read at the call, so damage done earlier doesn't count.
        const int hitPoints = enemy->UnitStatus.Hp;
        return RunWithin(seconds, [&] { return enemy->UnitStatus.Hp < hitPoints; });
    }
};

TEST_F(FamiliarTest, WornOnesFollowThePlayerAndFight) {
    for (const int equipmentId : {330011, 330021, 330031}) {
        SCOPED_TRACE(equipmentId);
        const Ref<Familiar> holder = Wear(equipmentId, 2);
        ASSERT_EQ(holder->GetFamiliarCount(), 1);
        // Positions are listed by slot, counted from 0: slot 2 fills index 1, and index 0 stays
        // empty.
        EXPECT_FALSE(holder->GetPositions().at(0));
        const auto gap = [&] { return Distance(*holder->GetPositions().at(1), PlayerPosition()); };

        PlacePlayer({3, 0, 5});
        EXPECT_TRUE(RunWithin(6, [&] { return gap() < 3; }));

        PlacePlayer(PlayerPlace);
        const Ref<EnemyUnit> enemy = SpawnSturdy(Plant, {-2, 0, 2});
        EXPECT_TRUE(RunWithin(10, [&] { return gap() < 3; }));
        EXPECT_TRUE(IsHurtWithin(8, enemy));
        Shot("Familiar_" + std::to_string(equipmentId));
        Defeat(enemy);
        // The holder is switched off so that the next familiar has to hurt its enemy by itself.
        holder->SetActive(false);
    }
}

TEST_F(FamiliarTest, ASummonStandsShootsAndExpires) {
    constexpr int Totem = 511;
    constexpr int Kaelis = 8;
    const Ref<EnemyUnit> enemy = SpawnSturdy(Plant, {0, 0, 3});
    for (const int characterId : {Totem, Kaelis}) {
        const Ref<TemporaryFamiliarUnit> summon = Summon(characterId, {2, 0, -1}, 4);
        // The totem has to do damage with what Initialize gave it; the other character is handed a
        // weapon first.
        if (characterId == Kaelis) {
            summon->SetWeapon(MasterUtility::GetWeapon(801));
        }
        EXPECT_TRUE(IsHurtWithin(3, enemy)) << characterId;
        Shot("Summon_" + std::to_string(characterId));
        EXPECT_EQ(summon->GetNode()->Position(), Vector3(2, 0, -1));
        // This wait begins after the first hit, so 4 seconds are enough for what remains of the
        // lifetime of 4.
        EXPECT_TRUE(RunWithin(4, [] { return Battle()->CurrentTemporaryFamiliarCount() == 0; }));
        // Gives the model time to return to the pool, which the check after the loop depends on.
        Loop::RunSeconds(1);
    }
    EXPECT_TRUE(Rented(PoolType::Familiar).empty());
}

TEST_F(FamiliarTest, ASummonThatIsTouchedHurtsOnceAndVanishes) {
    const Ref<EnemyUnit> enemy = SpawnSturdy(Plant, {0, 0, 3});
    // The summon stands half a unit from the plant. Its lifetime of 10 is far longer than the 2.5
    // seconds run below, so it must vanish through the touch, and a loss of exactly 77 means one
    // hit.
    Summon(511, {0.5F, 0, 3}, 10)->SetAttack(77);
    Loop::RunSeconds(2.5);
    EXPECT_EQ(enemy->UnitStatus.Hp, PlentyOfHp - 77);
    EXPECT_EQ(Battle()->CurrentTemporaryFamiliarCount(), 0);
}

} // namespace
} // namespace Quor
