/*
 * Fires shots at dummies and checks bullet modifiers, chiefly by the hit points the dummies have
 * lost. A test places its targets by x and z, sets a modifier on the shot's info, fires it, lets
 * the arena run until quiet and compares the losses. An unmodified hit costs 100, and the
 * weakening values are thousandths of that, so 300 leaves 70. Losses add up over a whole test, so
 * a second shot is checked against the running total. A few tests take their modifiers from buffs
 * the agent holds instead.
 */
#include "battle/buffs/buff_manager.h"
#include "engine/render/world/renderer.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/weapons.h"
#include "protocol/shot_directions.h"
#include "rules/queries/skills.h"
#include "settings/options.h"
#include "tests/bullets/bullet_arena.h"

#include <set>

namespace Quor {
namespace {

using BulletModifiers = BulletArena;

TEST_F(BulletModifiers, HeldBuffsBecomeModifiers) {
    // Rows without an Id are numbered from 1 in the order given, which is why the ids 1 to 4 below
    // pick these buffs.
    TestTables::Use<MasterData::Buffs>({
        {{"Category", 1}, {"BuffEffectId", BuffEffectId::Ricochet}, {"ValueA", "3"}, {"ValueB", "200"}},
        {{"Category", 2},
         {"BuffEffectId", BuffEffectId::Homing},
         {"ValueA", "500"},
         {"ValueB", "90"},
         {"ValueC", "2000"}},
        {{"Category", 3}, {"BuffEffectId", BuffEffectId::MultiAttack}, {"ValueA", "250"}, {"ValueD", "3"}},
        {{"Category", 4}, {"BuffEffectId", BuffEffectId::DiagonalShot}, {"ValueB", "30"}},
    });
    for (const int buffId : {1, 2, 3, 4}) {
        Agent()->BuffManager->AddBuffInfo(buffId);
    }
    const BulletInfo shot(Agent(), Weapons({{}}), true);
    EXPECT_EQ(shot.SpringBuffInfo.Remaining, 3);
    // The limit of 180 stands in none of the row's values, so it is converted from them, while the
    // ricochet and attack counts of 3 arrive as written.
    EXPECT_EQ(shot.HomingBuffInfo.LimitDegPerSec, 180);
    EXPECT_EQ(shot.MultiAttackCount, 3);
    EXPECT_EQ(shot.GetBuff(BuffEffectId::DiagonalShot)->ValueBInt, 30);
    EXPECT_FALSE(shot.HasBuff(BuffEffectId::RearShot));
}

TEST_F(BulletModifiers, PlainShotStopsAtTheFirstTargetAndPierceWeakensWithEach) {
    const std::array row{Dummy(0, -1), Dummy(0, 1), Dummy(0, 3)};
    const auto weapon = Weapons({{}});
    Fire(ShotOf(Agent(), weapon), Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(row[0]), 100);
    EXPECT_EQ(Lost(row[1]), 0);

    const auto piercing = ShotOf(Agent(), weapon);
    // Each target passed takes another 300 thousandths off the base force, not off what is left:
    // 100, 70, 40 rather than 100, 70, 49.
    piercing->PierceBuffInfo = {.IsUnlimited = true, .DebuffAtk = 300};
    Fire(piercing, Vector3::Forward);
    Loop::RunFrames(45);
    Shot("pierce");
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(row[0]), 200);
    EXPECT_EQ(Lost(row[1]), 70);
    EXPECT_EQ(Lost(row[2]), 40);
}

TEST_F(BulletModifiers, AShotCanSpareWhomItStartsIn) {
    const auto around = Dummy(0, -2);
    const auto ahead = Dummy(0, 1);
    const auto weapon = Weapons({{}});
    // The spared pass has to come first. It goes through the dummy it starts in and costs the one
    // ahead 100; the second shot stops in the near dummy, so the total ahead is 100 in both
    // passes.
    for (const bool isSpared : {true, false}) {
        const auto bullet = Fire(ShotOf(Agent(), weapon), Vector3::Forward);
        bullet->GetNode()->SetPosition({0, ShotHeight, -2});
        if (isSpared) {
            bullet->SecondInitialize();
        }
        ASSERT_TRUE(RunUntilQuiet());
        EXPECT_EQ(Lost(around), isSpared ? 0 : 100);
        EXPECT_EQ(Lost(ahead), 100);
    }
}

TEST_F(BulletModifiers, RicochetVisitsEachNearestEnemyOnce) {
    // From (0, 0) the nearest is (2, 1). From there (0, 0) would be nearest again but has been
    // struck, so the choice is between (3, 5) at a squared distance of 17 and (-2, 3) at 20, and
    // (3, 5) wins.
    const std::array enemies{Dummy(0, 0), Dummy(2, 1), Dummy(-2, 3), Dummy(3, 5)};
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    // Two bounces mean three hits at 100, 75 and 50. The fourth enemy stays whole because the
    // bounces are used up by then.
    shot->SpringBuffInfo = {{.Remaining = 2, .DebuffAtk = 250}};
    Fire(shot, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(enemies[0]), 100);
    EXPECT_EQ(Lost(enemies[1]), 75);
    EXPECT_EQ(Lost(enemies[3]), 50);
    EXPECT_EQ(Lost(enemies[2]), 0);
}

TEST_F(BulletModifiers, WallBouncesAShotAndTurnsABoomerang) {
    const auto behind = Dummy(-2, PlayerSpot.z);
    const auto ahead = Dummy(0, 0);
    const auto weapon = Weapons({{}});
    const auto bouncing = ShotOf(Agent(), weapon);
    bouncing->BoundBuffInfo = {.Remaining = 1, .DebuffAtk = 500};
    Fire(bouncing, Vector3::Right);
    const auto boomerang = ShotOf(Agent(), weapon);
    // The two debuffs belong to the two ways of the flight: 100 thousandths off leaves 90 and 400
    // off leaves 60, so the dummy ahead is struck twice for 150 in all.
    boomerang->ReturnBuffInfo = {{.IsUnlimited = true, .DebuffAtk = 100, .DebuffAtk2 = 400}};
    Fire(boomerang, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(behind), 50);
    EXPECT_EQ(Lost(ahead), 90 + 60);
}

TEST_F(BulletModifiers, HomingFindsATargetOffTheLine) {
    const auto target = Dummy(3, 2);
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    shot->ToTransform = target->GetNode();
    shot->TargetCollider = target->Collider;
    shot->HomingBuffInfo = {{.IsUnlimited = true}, 360};
    Fire(shot, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(target), 100);
}

TEST_F(BulletModifiers, VoltChainsAndSpreadFiresSideways) {
    const auto struck = Dummy(0, 0);
    const auto near = Dummy(0, 1.5F);
    const auto beside = Dummy(3, 0);
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    Agent()->Weapon = shot->Weapon;
    Load("eff_buff_hit_sacred_02");
    shot->DamagingBuff = BuffData::Empty();
    // Reach is stored squared. The volt's 4 covers 2 units, enough for the dummy 1.5 away but not
    // for the one at 3, which the spread's 16, or 4 units, does cover. So losses of 40 and 30 tell
    // the two effects apart.
    shot->VoltBuffInfo = {.IsUnlimited = true, .SqrDistance = 4, .DebuffAtk = 600};
    shot->SpreadBuffInfo = {.Remaining = 1, .SqrDistance = 16, .AmmoSpeed = 8, .DebuffAtk = 700};
    Fire(shot, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(struck), 100);
    EXPECT_EQ(Lost(near), 40);
    EXPECT_NE(near->GetNode()->FindChild("characterModel")->LocalPosition(), Vector3::Zero) << "a hit jolts it";
    EXPECT_EQ(Lost(beside), 30);
}

TEST_F(BulletModifiers, LightningLeapsFromEachTargetAndLeavesTheShotItsForce) {
    const std::array row{Dummy(0, -2), Dummy(0, 2)};
    // Each side dummy is 1.5 from its own neighbour in the row and 4 from the other side dummy, so
    // with a reach of 2 only a leap from that neighbour can strike it.
    const std::array beside{Dummy(1.5F, -2), Dummy(1.5F, 2)};
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    shot->DamagingBuff = BuffData::Empty();
    shot->PierceBuffInfo = {.IsUnlimited = true};
    shot->VoltBuffInfo = {.IsUnlimited = true, .SqrDistance = 4, .DebuffAtk = 600};
    Fire(shot, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    for (const std::size_t place : {0U, 1U}) {
        EXPECT_EQ(Lost(row[place]), 100);
        EXPECT_EQ(Lost(beside[place]), 40);
    }
}

TEST_F(BulletModifiers, SplitPiecesAreWeakerAndDoNotSplitAgain) {
    const auto diagonal = Dummy(2, 1);
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    shot->SplitBuffInfo = {{.Remaining = 1, .Distance = 3, .DebuffAtk = 500}};
    shot->SplitBuffInfo.Prefab = shot->Weapon.AmmoModel();
    Fire(shot, Vector3::Forward);
    Loop::RunFrames(22);
    EXPECT_EQ(BulletCount(), 4);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(diagonal), 50);
}

TEST_F(BulletModifiers, ASideShotThatSplitsSparesWhomItStruck) {
    const auto struck = Dummy(0, 0);
    const auto diagonal = Dummy(2, 2);
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    // A distance of 99 is far more than the way to the first dummy, so here the hit causes the
    // split. A piece striking that dummy again would raise its loss to 150.
    shot->SplitBuffInfo = {{.Remaining = 1, .Distance = 99, .DebuffAtk = 500}};
    shot->SplitBuffInfo.Prefab = shot->Weapon.AmmoModel();
    Fire(shot, Vector3::Forward)->IsInvalidBoundShot = true;
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(struck), 100);
    EXPECT_EQ(Lost(diagonal), 50);
}

TEST_F(BulletModifiers, ShieldCircleStopsAShotButNotTheNextRentalOfItsObject) {
    const auto enemy = Dummy(0, 0);
    // The shield gets another model than the enemy's shots, so the two do not share objects and
    // the enemy's next shot can rent the very one that was stopped.
    const auto weapon = Weapons({{{"AmmoModel", "bullet_saw"}}, {{"AmmoModel", "bullet_orb"}}});
    TestTables::Use<MasterData::Buffs>({{{"BuffEffectId", BuffEffectId::ShieldCircle}}});
    const auto shield = Fire(ShotOf(Agent(), MasterUtility::GetWeapon(2)), Vector3::Forward);
    shield->Info()->InitCircleBuff(MasterUtility::GetBuff(1), Agent());
    shield->GetNode()->SetPosition({0, ShotHeight, -2});

    const auto stopped = Fire(ShotOf(enemy, weapon), Vector3::Back);
    ASSERT_TRUE(RunUntil([&] { return stopped->IsReturned(); }));
    EXPECT_EQ(PlayerHits, 0);

    const auto next = Fire(ShotOf(enemy, weapon), Vector3::Forward);
    ASSERT_EQ(next, stopped);
    next->SetSpeed(1);
    Loop::RunSeconds(1.5);
    EXPECT_FALSE(next->IsReturned());
}

TEST_F(BulletModifiers, OnlyAShotThatPiercesObstaclesGetsPastARock) {
    const auto behind = Dummy(0, 0);
    const Ref<Node> rock = Node::Create();
    rock->SetTag(std::string(BattleTags::Obstacle));
    rock->SetLayer(Layers::Index(BattleLayers::Obstacle));
    rock->SetPosition({0, ShotHeight, -2});
    rock->AddComponent<BoxCollider>();
    const auto weapon = Weapons({{}});
    for (const bool pierces : {false, true}) {
        const auto shot = ShotOf(Agent(), weapon);
        shot->PierceObstacleBuffInfo.IsUnlimited = pierces;
        Fire(shot, Vector3::Forward);
        ASSERT_TRUE(RunUntilQuiet());
        EXPECT_EQ(Lost(behind), pierces ? 100 : 0);
    }
}

TEST_F(BulletModifiers, AShieldTakesAShotsModifiersAway) {
    constexpr int Turtle = 1014;
    const auto turtle = SpawnEnemy(Turtle, {0, 0, -1});
    turtle->SetEnabled(false);
    turtle->GetNode()->SetRotation(Quaternion::LookRotation(Vector3::Back));
    const auto behind = Dummy(0, 1);
    const auto shot = ShotOf(Agent(), Weapons({{}}));
    shot->Atk = 1;
    shot->PierceBuffInfo.IsUnlimited = true;
    shot->SpringBuffInfo.Remaining = 1;
    // A reach of 3 takes in the dummy 2 units behind the turtle, so piercing, ricochet or volt
    // could each hurt it if the shield left them in place.
    shot->VoltBuffInfo = {.IsUnlimited = true, .SqrDistance = 9};
    shot->DebuffCondBuffList.push_back({MasterUtility::GetBuff(10170), 1000});
    Fire(shot, Vector3::Forward);
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(behind), 0);
    EXPECT_FALSE(turtle->BuffManager->IsFrozenCond());
}

TEST_F(BulletModifiers, AHeadShotFinishesOnlyTheWeakened) {
    const auto enemy = Dummy(0, 0);
    const auto weapon = Weapons({{}});
    TestTables::Use<MasterData::Buffs>(
        {{{"BuffEffectId", BuffEffectId::HeadShot}, {"ValueA", "300"}, {"ValueB", "1000"}}});
    Agent()->BuffManager->AddBuffInfo(1);
    // The limit of 300 thousandths includes 30 percent itself. The pass at 31 percent has to come
    // first, because the one after it kills the enemy.
    for (const int hpPercent : {31, 30}) {
        enemy->UnitStatus.Hp = DummyHp / 100 * hpPercent;
        Fire(MakeShared<BulletInfo>(Agent(), weapon, true), Vector3::Forward);
        ASSERT_TRUE(RunUntilQuiet());
        EXPECT_EQ(enemy->IsDead(), hpPercent == 30);
    }
}

TEST_F(BulletModifiers, AStrikeKnocksNobodyBack) {
    const auto enemy = Dummy(0, 0);
    const auto weapon = Weapons({{{"KnockbackProb", 1000}, {"KnockbackPower", 1000}}});
    for (const bool isStrike : {true, false}) {
        const auto shot = ShotOf(Agent(), weapon);
        if (isStrike) {
            shot->InitVoltStrike(BuffData::Empty());
        }
        Fire(shot, Vector3::Forward);
        ASSERT_TRUE(RunUntilQuiet());
        EXPECT_EQ(enemy->IsInKnockBack(), !isStrike);
    }
}

TEST_F(BulletModifiers, ResistanceShortensAKnockBackOrWardsItOff) {
    const std::array enemies{Dummy(-2, 0), Dummy(2, 0)};
    // The first row shortens the push: a power of 2000 stands for 2 units, and 750 thousandths off
    // leaves 0.5. The second wards it off outright, its 1000 being certainty.
    TestTables::Use<MasterData::Buffs>({{{"BuffEffectId", BuffEffectId::KnockBackResist}, {"ValueB", "750"}},
                                        {{"BuffEffectId", BuffEffectId::KnockBackResist}, {"ValueA", "1000"}}});
    const MasterData::Weapon club = Weapons({{{"KnockbackProb", 1000}, {"KnockbackPower", 2000}}});
    for (const int i : {0, 1}) {
        enemies.at(i)->BuffManager->AddBuffInfo(i + 1);
        enemies.at(i)->CheckKnockBack(club, nullptr, Vector3::Forward, false);
    }
    Loop::RunSeconds(1);
    for (const Ref<EnemyUnit>& enemy : enemies) {
        enemy->KnockBackInfo.Move(enemy->GetNode());
    }
    EXPECT_NEAR(enemies[0]->GetNode()->Position().z, 0.5F, 0.01F);
    EXPECT_NEAR(enemies[1]->GetNode()->Position().z, 0, 0.01F);
}

TEST_F(BulletModifiers, AShotEndsAtItsEndPointAndFiresItsChainFromThere) {
    const auto ahead = Dummy(0, 2);
    const auto beside = Dummy(3, -1);
    const auto onDestroy = static_cast<int>(WeaponConst::ChainToWeaponCondition::OnDestroy);
    const auto toTheRight = static_cast<int>(LocalGameConstants::AttackDirection::RightDirection);
    const auto weapon =
        Weapons({{{"ChainToWeapon", 2}, {"ChainToWeaponCondition", onDestroy}}, {{"AttackHeading", toTheRight}}});
    const auto bullet = Fire(ShotOf(Agent(), weapon), Vector3::Forward);
    // The end point lies short of the dummy at z 2, which must stay whole. The chained weapon
    // starts there and flies right along z -1, towards the dummy beside.
    bullet->SetEndPoint({0, ShotHeight, -1});
    bullet->MoveDistance = 3;
    ASSERT_TRUE(RunUntilQuiet());
    EXPECT_EQ(Lost(ahead), 0);
    EXPECT_GT(Lost(beside), 0);
}

TEST_F(BulletModifiers, AnEnemysDodgeAndBarrierAndTheFirersCriticalDecideAHit) {
    const std::array enemies{Dummy(-2, 0), Dummy(0, 0), Dummy(2, 0)};
    const auto weapon = Weapons({{}});
    TestTables::Use<MasterData::Buffs>(
        {{{"BuffEffectId", BuffEffectId::Dodge}, {"ValueA", "500"}}, {{"BuffEffectId", BuffEffectId::Barrier}}});
    enemies[0]->BuffManager->AddBuffInfo(1);
    enemies[1]->BuffManager->AddBuffInfo(2);
    const auto outcomes = [&](Ref<EnemyUnit> enemy) {
        std::set<int> dealt;
        // Sixty hits make it practically certain that both outcomes of an even chance turn up; the
        // set keeps each value once.
        for (int hit = 0; hit < 60; ++hit) {
            dealt.insert(enemy->Damage({.DamageValue = ShotAtk, .AttackerUnit = Agent(), .Weapon = weapon}));
        }
        return dealt;
    };
    EXPECT_EQ(outcomes(enemies[0]), (std::set{0, 100}));
    // Raised only after the dodge check, where a critical would add a third value to the set. Even
    // 1500 does not make all hits critical, since the last check wants the plain 100 as well.
    Agent()->BuffManager->CriticalBuffProbValue = 1500;
    EXPECT_EQ(outcomes(enemies[1]), (std::set{0}));
    EXPECT_EQ(outcomes(enemies[2]), (std::set{100, MasterUtility::GetConstInt("critical_inc") / 10}));
}

TEST_F(BulletModifiers, TheKindOfAttackTellsWhereAHitComesFrom) {
    const auto enemy = Dummy(2, -4);
    struct Case {
        int AttackType;
        Vector3 Direction;
    };
    // The places are chosen so that the answers differ: type 0 takes the bullet's own flight, type
    // 3 the way from the bullet in front of the agent to him, type 4 the way from the enemy at his
    // right.
    for (const Case& test : {Case{0, Vector3::Forward}, Case{3, Vector3::Back}, Case{4, Vector3::Left}}) {
        const auto bullet = Fire(ShotOf(enemy, Weapons({{{"AttackType", test.AttackType}}})), Vector3::Forward);
        bullet->GetNode()->SetPosition(Agent()->GetNode()->Position() + Vector3::Forward * 3);
        EXPECT_LT(Angle(bullet->GetAttackMoveDirection(Agent()), test.Direction), 1) << test.AttackType;
    }
}

TEST_F(BulletModifiers, ShotsAndSkillAttacksEachFadeByTheirOwnOption) {
    RunUntilDone(Options::Change([](LocalUserData::Values& options) {
        options.PlayerBulletAlpha = 0.75F;
        options.PlayerSkillAlpha = 0.25F;
    }));
    const Ref<UnitBulletBase> bullet = Fire(ShotOf(Agent(), Weapons({{}})), Vector3::Forward);
    // Both opacities are exact in binary, so plain equality holds for floats.
    EXPECT_EQ(bullet->GetComponent<Tint>()->Opacity, 0.75F);
    bullet->MarkAsBuffAttack();
    EXPECT_EQ(bullet->GetComponent<Tint>()->Opacity, 0.25F);
}

} // namespace
} // namespace Quor
