/*
 * Deals single hits to freshly spawned enemies and compares the returned damage, the hit points
 * and the effects that follow. The fixture opens an arena and disarms the player, so that the hits
 * counted are those the tests deal. MakeWeapon puts one row into the weapons table and looks it
 * up; the result goes into Hit, which packs it into the parameters for the enemy's Damage.
 * Spawning comes first, then the hit, and frames are run where an effect needs time to show.
 */
#include "battle/units/player_unit.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/weapons.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"
#include "sound/sound_player.h"
#include "tests/ai/ai_test.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr int Slime = 1001;
constexpr int Archer = 1002;
constexpr int Bat = 1003;
constexpr int Turtle = 1014;
constexpr int Plant = 1016;

class DamageTest : public AiTest {
protected:
    void SetUp() override {
        StartOpenArena();
        DisarmPlayer();
    }

    static MasterData::Weapon MakeWeapon(TestTables::RowCells row) {
        // The weapon is looked up below as number 1, so a row passed in should leave out the Id.
        row.insert({"Id", 1});
        TestTables::Use<MasterData::Weapons>({row});
        return MasterUtility::GetWeapon(1);
    }

    /// A hit of the agent's that is never critical, flying up the screen.
    static UnitDamageParameter Hit(int damage, const MasterData::Weapon& weapon = {}) {
        // Enemies here stand further up the screen than the player and turn towards it, so this
        // direction strikes their front. A test that wants the back overwrites it.
        return {.DamageValue = damage,
                .IsJudgeCritical = false,
                .AttackerUnit = ThePlayer()->CurrentUnit(),
                .Weapon = weapon,
                .AttackMoveDirection = Vector3::Forward};
    }
};

TEST_F(DamageTest, CorrectionsAndWeaknessAreExactAndRoundedOnce) {
    const Ref<EnemyUnit> walker = SpawnSturdy(Slime, {2, 0, 2});
    const Ref<EnemyUnit> flyer = SpawnSturdy(Bat, {-2, 0, 2});
    // The corrections are in thousandths: 1150 turns 10 into 11.5 for a walker, and 500 halves a
    // hit on a flyer.
    const MasterData::Weapon weapon = MakeWeapon({{"AttackCorrectionGround", 1150}, {"AttackCorrectionAir", 500}});
    // These rates are in percent. With attribute 1 the walker takes 10 * 1.15 * 1.5 = 17.25.
    TestTables::Use<MasterData::Chapters>({{{"Id", 1}, {"WeakDamageRate", 150}, {"HyperWeakDamageRate", 200}}});
    Battle()->ChapterMaster = MasterUtility::GetChapter(1);
    Battle()->StageWeakAttributeList = {1, 2};
    // Attribute 2 is in both lists, and the higher rate replaces the lower one: 10 * 1.15 * 2 =
    // 23, not 34.5.
    Battle()->StageHyperWeakAttributeList = {2};

    struct Case {
        Ref<EnemyUnit> Enemy;
        int Attribute;
        int Damage;
        int Expected;
    };
    const Case cases[] = {
        {walker, 0, 10, 12}, // 11.5
        {flyer, 0, 5, 3},    // 2.5
        {walker, 1, 10, 17}, // 17.25, where rounding twice would give 18
        {walker, 2, 10, 23}, // In both lists
        {flyer, 3, 100, 50},
    };
    for (const Case& test : cases) {
        // The attribute comes from the weapon the player has equipped, since the weapon in the hit
        // is the same for all cases.
        ThePlayer()->CurrentUnit()->UserEquipmentWeapon->Attribute = test.Attribute;
        // Both enemies are hit repeatedly, so the loss is measured from the hit points just before
        // this hit.
        const int hitPoints = test.Enemy->UnitStatus.Hp;
        EXPECT_EQ(test.Enemy->Damage(Hit(test.Damage, weapon)), test.Expected);
        EXPECT_EQ(test.Enemy->UnitStatus.Hp, hitPoints - test.Expected);
    }
}

TEST_F(DamageTest, AShieldGuardsTheFrontUntilItBreaks) {
    // Its shield holds 266 points, and lets a fifth through.
    const Ref<EnemyUnit> turtle = SpawnEnemy(Turtle, {0, 0, 2});
    const float shieldedSpeed = turtle->MoveSpeed;
    UnitDamageParameter fromBehind = Hit(50);
    fromBehind.AttackMoveDirection = Vector3::Back;

    // A hit from behind does full damage and leaves the shield untouched. Had it cost 50 points,
    // the next hit of 264 would break the shield.
    EXPECT_EQ(turtle->Damage(fromBehind), 50);
    // A fifth of 264 is 52.8, which is cut to 52. The shield loses the full 264 and keeps 2
    // points, so it still guards.
    EXPECT_EQ(turtle->Damage(Hit(264)), 52);
    EXPECT_TRUE(turtle->CanGuardByShield());
    // These 10 points exceed the 2 that are left, yet the hit that breaks the shield is still
    // reduced to a fifth.
    EXPECT_EQ(turtle->Damage(Hit(10)), 2);
    EXPECT_FALSE(turtle->IsShield());
    EXPECT_GT(turtle->MoveSpeed, shieldedSpeed);
    EXPECT_EQ(turtle->Damage(Hit(10)), 10);
    Loop::RunSeconds(0.15);
    Shot("Shield_break");

    ASSERT_TRUE(Reaches(turtle, State::Attack));
    EXPECT_TRUE(Leaves(turtle, State::Attack));
}

TEST_F(DamageTest, KnockBackSparesTheRootedAndThoseWhoAim) {
    const Ref<EnemyUnit> archer = SpawnSturdy(Archer, {2, 0, 0});
    // The archer must already be aiming when it is hit, so it is spawned and waited for before the
    // others.
    ASSERT_TRUE(RunUntil([&] { return archer->IsProcessBeforeAttack(); }));
    const Ref<EnemyUnit> slime = SpawnSturdy(Slime, {0, 0, 2});
    const Ref<EnemyUnit> plant = SpawnSturdy(Plant, {-2, 0, 2});
    // A KnockbackProb of 1000 makes the push certain, and a power of 1500 is 1.5 units: the slime
    // goes from z 2 to 3.5.
    const MasterData::Weapon weapon = MakeWeapon({{"KnockbackProb", 1000}, {"KnockbackPower", 1500}});

    for (const Ref<EnemyUnit>& enemy : {archer, plant, slime}) {
        enemy->Damage(Hit(1, weapon));
        EXPECT_EQ(enemy->IsInKnockBack(), enemy == slime);
    }
    Loop::RunSeconds(0.25);
    EXPECT_NEAR(slime->GetNode()->Position().z, 3.5, 0.01);
}

TEST_F(DamageTest, EveryHitSoundsUnlessACrowdsWouldDrownOtherSounds) {
    const Ref<EnemyUnit> slime = SpawnSturdy(Slime, {0, 0, 2});
    const Ref<SoundPlayer> effects = SoundManager::Instance()->SE()->Player();
    Loop::RunSeconds(1);
    // No frame runs between the hits or before the count, so the queue can't drain and a second
    // call adds to what the first left.
    const auto waitingAfter = [&](int hits) {
        for (int count = 0; count < hits; ++count) {
            UnitDamageParameter hit = Hit(1);
            slime->Damage(hit);
        }
        return effects->WaitingCount();
    };
    EXPECT_EQ(waitingAfter(4), 3) << "the first sounds at once";
    // Three waiting and eight more would make 11, but this sound stops queueing at 5. The
    // different sound below still gets a place.
    EXPECT_EQ(waitingAfter(8), 5);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatCoinGet);
    EXPECT_EQ(effects->WaitingCount(), 6);
}

TEST_F(DamageTest, AUnitFromThePoolStartsAfresh) {
    const Ref<EnemyUnit> first = SpawnEnemy(Turtle, {0, 0, 2});
    Defeat(first);
    RunUntilDone(first->OnReturnEnemy().ToTask());

    Ref<EnemyUnit> again;
    // The pool may hand out another turtle first, so a few are spawned until the returned one
    // comes up. Holding on to the first keeps the comparison meaningful.
    for (int tries = 0; tries < 8 && again != first; ++tries) {
        again = SpawnEnemy(Turtle, {0, 0, 2});
    }
    ASSERT_EQ(again, first);
    EXPECT_FALSE(again->IsDead());
    EXPECT_TRUE(again->CanGuardByShield());
    EXPECT_EQ(again->GetNode()->LocalScale(), Vector3::One);
    EXPECT_TRUE(Reaches(again, State::Attack));
}

TEST_F(DamageTest, AVanishWeaponFiresAtDeath) {
    constexpr int SporePlant = 1019;
    Defeat(SpawnEnemy(SporePlant, {0, 0, 2}));
    // The result isn't checked here: if no bullet appears, the count below is 0 and fails.
    RunUntil([] { return !Rented(PoolType::BulletModel).empty(); });
    EXPECT_EQ(std::ranges::count(Rented(PoolType::BulletModel), "bullet_thorn"), 8);
}

} // namespace
} // namespace Quor
