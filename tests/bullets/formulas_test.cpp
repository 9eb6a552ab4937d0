/*
 * Checks the rules behind bullets as plain calculations: attack modifiers, shields, knock-back,
 * homing, fan-shaped hits and the spread of meteor spots. The fixture starts from the packed
 * tables, and its helpers swap in a table with one row and build the object under test from row 1.
 * Expected values sit just on either side of a limit where there is one. Rates are in thousandths,
 * so 300 means 30 percent. Only the knock-back test advances time.
 */
#include "battle/bullets/attacks/multi_bullet_shot_manager.h"
#include "battle/bullets/damage/knock_back_info.h"
#include "battle/bullets/damage/shield_info.h"
#include "battle/bullets/kinds/unit_bless.h"
#include "battle/bullets/kinds/unit_melee_bullet_base.h"
#include "battle/units/capsule_collider_info.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/agents.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/game_constants.h"
#include "rules/queries/skills.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

class BulletFormulas : public EngineTest {
protected:
    BulletFormulas() { TestTables::UsePacked(); }

    // Replaces the whole buff table, so the new row is number 1 on each call.
    static Shared<const BuffData> Buff(TestTables::RowCells cells) {
        TestTables::Use<MasterData::Buffs>({std::move(cells)});
        return MasterUtility::GetBuff(1);
    }

    // The shield's hit points are hpRate thousandths of maxHp, negation is the share of damage it
    // takes away in thousandths, and arc is the guarded angle in degrees.
    static ShieldInfo Shield(int hpRate, int negation, int arc, int maxHp = 100) {
        TestTables::Use<MasterData::Characters>({{{"ValC", hpRate}, {"ValD", negation}, {"ValE", arc}}});
        ShieldInfo shield;
        shield.Initialize(MasterUtility::GetCharacter(1), maxHp);
        return shield;
    }

    /// A point at that yaw and distance from the origin.
    static Vector3 At(float yaw, float distance) { return MathUtility::GetVectorXZByAngle(yaw) * distance; }
};

TEST_F(BulletFormulas, ModifiersAddAndTakeAttackPoints) {
    constexpr int Sword = 1;
    constexpr int Grenade = 10;
    // Added and Taken are the attack points, in thousandths, expected from GetBuffAtk and
    // GetDebuffAtk.
    struct Case {
        const char* Name;
        std::function<void(BulletInfo&)> SetUp;
        int Added;
        int Taken;
        int Category = Sword;
    };
    // Each enemy already pierced costs 100, so three make 300. A grenade pays nothing for the same
    // state.
    const auto piercedThree = [](BulletInfo& shot) { shot.PierceBuffInfo = {.RunCount = 3, .DebuffAtk = 100}; };
    const auto boomerang = [](BulletInfo& shot) {
        // The first penalty counts on the way out. ChangeReturn switches to the second one for the
        // way home.
        shot.ReturnBuffInfo = {{.IsUnlimited = true, .DebuffAtk = 100, .DebuffAtk2 = 400}};
    };
    // The bonus of 500 holds until the first discharge. After CountRun it is gone and a penalty of
    // 250 takes its place.
    const auto voltStrike = [](BulletInfo& shot) { shot.InitVoltStrike(Buff({{"ValueC", "500"}, {"ValueD", "250"}})); };
    // Nova's value is the share that remains: 300 takes 1000 - 300 = 700, while 1500 would give
    // -500 and takes 0 instead. A bullet that is still to split pays nothing, but a piece with
    // RunCount 1 pays the 600.
    const std::vector<Case> cases{
        {"blank", [](BulletInfo&) {}, 0, 0},
        {"pierce", piercedThree, 0, 300},
        {"a grenade's pierce", piercedThree, 0, 0, Grenade},
        {"bounces stay after a shield",
         [](BulletInfo& shot) {
             shot.BoundBuffInfo = {.Remaining = 3, .DebuffAtk = 150};
             shot.BoundBuffInfo.CountRun();
             shot.BoundBuffInfo.CountRun();
             // Disable stops further bounces but must not refund the two already made, 2 * 150 =
             // 300.
             shot.BoundBuffInfo.Disable();
         },
         0, 300},
        {"outward", boomerang, 0, 100},
        {"homeward",
         [&](BulletInfo& shot) {
             boomerang(shot);
             shot.ReturnBuffInfo.ChangeReturn();
         },
         0, 400},
        {"volt strike", voltStrike, 500, 0},
        {"volt strike discharging",
         [&](BulletInfo& shot) {
             voltStrike(shot);
             shot.VoltBuffInfo.CountRun();
         },
         0, 250},
        {"the bullet that spreads", [](BulletInfo& shot) { shot.SpreadBuffInfo = {.RunCount = 1, .DebuffAtk = 600}; },
         0, 0},
        {"the bullet that splits", [](BulletInfo& shot) { shot.SplitBuffInfo = {{.Remaining = 1, .DebuffAtk = 600}}; },
         0, 0},
        {"a piece", [](BulletInfo& shot) { shot.SplitBuffInfo = {{.RunCount = 1, .DebuffAtk = 600}}; }, 0, 600},
        {"nova", [](BulletInfo& shot) { shot.InitDeathNova(Buff({{"ValueC", "300"}})); }, 0, 700},
        {"strong nova", [](BulletInfo& shot) { shot.InitDeathNova(Buff({{"ValueC", "1500"}})); }, 0, 0},
        {"bomb", [](BulletInfo& shot) { shot.InitDeathBomb(Buff({{"ValueB", "800"}})); }, 800, 0},
    };
    for (const Case& test : cases) {
        // A fresh shot for each case keeps run counts from leaking into the next one.
        BulletInfo shot;
        test.SetUp(shot);
        EXPECT_EQ(shot.GetBuffAtk(), test.Added) << test.Name;
        EXPECT_EQ(shot.GetDebuffAtk(test.Category), test.Taken) << test.Name;
    }
}

TEST_F(BulletFormulas, CopyWithoutBuffsKeepsOnlyWhatMarksABuffAttack) {
    BulletInfo shot;
    shot.Atk = 40;
    shot.MultiAttackCount = 3;
    shot.PierceBuffInfo.IsUnlimited = true;
    shot.InitDeathBomb(Buff({{"ValueB", "800"}}));

    // With false the copy drops the buffs, so the attack count falls from 3 back to 1 and pierce
    // is gone. The bomb's bonus survives because it marks the shot as a buff's own attack.
    const BulletInfo bare(shot, false);
    EXPECT_EQ(bare.Atk, 40);
    EXPECT_EQ(bare.MultiAttackCount, 1);
    EXPECT_FALSE(bare.PierceBuffInfo.CanRun());
    EXPECT_EQ(bare.GetBuffAtk(), 800);
    EXPECT_TRUE(BulletInfo(shot, true).PierceBuffInfo.CanRun());
}

TEST_F(BulletFormulas, ShieldTakesItsShareInExactDecimals) {
    // What is left is damage * (1000 - negation) / 1000 with the fraction cut off: 99 at 500 gives
    // 49.5 and so 49. A negation of 1200 ends at 0 and not below it.
    for (const auto [negation, damage, left] : {std::array{300, 100, 70}, {500, 99, 49}, {100, 10, 9}, {1200, 50, 0}}) {
        EXPECT_EQ(Shield(1000, negation, 90).CalcReducedDamageByShield(damage).ToInt(), left) << negation;
    }
}

TEST_F(BulletFormulas, ShieldBreaksAtItsHitPointsOrByASpecialMove) {
    // 500 thousandths of 1001 are 500.5 hit points, so 500 damage falls just short and 501 breaks
    // the shield.
    ShieldInfo shield = Shield(500, 0, 90, 1001);
    EXPECT_FALSE(shield.WillCrashShield(500, false));
    EXPECT_TRUE(shield.WillCrashShield(501, false));
    EXPECT_TRUE(shield.WillCrashShield(1, true));
    shield.Damage(500, false);
    EXPECT_FALSE(shield.IsCrashedShield());
    shield.Damage(1, false);
    EXPECT_TRUE(shield.IsCrashedShield());
    // A broken shield can't break again, so the break is reported once even for a special move.
    EXPECT_FALSE(shield.WillCrashShield(1, true));
}

TEST_F(BulletFormulas, ShieldGuardsItsFront) {
    const Ref<Node> bearer = Node::Create();
    // The bearer faces yaw 90, so a shot travelling at yaw 270 meets the shield head-on.
    bearer->LookAt(Vector3::Right);
    struct Case {
        int Arc;
        float TravelYaw;
        bool IsGuarded;
    };
    // An arc of 90 guards 45 degrees to either side of 270: 226 is 44 away and is stopped, 224 is
    // 46 away and gets through. An arc above 360 guards the back as well.
    for (const Case test : {Case{90, 270, true}, {90, 226, true}, {90, 224, false}, {90, 90, false}, {400, 90, true}}) {
        EXPECT_EQ(Shield(1000, 0, test.Arc).IsGuard(bearer, At(test.TravelYaw, 1), false), test.IsGuarded)
            << test.TravelYaw;
    }
    // The last argument overrides the angle, since this shot comes from behind.
    EXPECT_TRUE(Shield(1000, 0, 90).IsGuard(bearer, Vector3::Right, true));
    // A shot going straight down has no heading on the ground, so even a full arc doesn't guard
    // against it.
    EXPECT_FALSE(Shield(1000, 0, 400).IsGuard(bearer, Vector3::Down, false));
}

TEST_F(BulletFormulas, KnockBackTravelsItsDistanceAndThenBlocksTheNext) {
    TestTables::Use<MasterData::GameConstants>(
        {{{"TextKey", "knockback_time"}, {"Value", "200"}}, {{"TextKey", "knockback_interval"}, {"Value", "500"}}});
    const Ref<Node> unit = Node::Create();
    KnockBackInfo knockBack;
    // A direction without a horizontal part starts neither the push nor the interval.
    knockBack.SetInfo({}, 2, Vector3::Down, false);
    EXPECT_FALSE(knockBack.IsInKnockBack());
    EXPECT_FALSE(knockBack.InInKnockBackInterval());

    // The height in the direction is dropped and the rest is normalized, so the unit travels 2
    // along x whatever the length of the vector.
    knockBack.SetInfo({}, 2, {3, 7, 0}, false);
    // At 60 frames a second, 6 frames are 0.1 s, half of the 200 ms push, so half of the distance
    // is done.
    Loop::RunFrames(6);
    knockBack.Move(unit);
    EXPECT_NEAR(unit->Position().x, 1, 0.001);
    // 24 frames in total are 0.4 s: the push is over and stops at exactly 2, but the 500 ms
    // interval still runs.
    Loop::RunFrames(18);
    knockBack.Move(unit);
    EXPECT_TRUE(Approximately(unit->Position(), {2, 0, 0}));
    EXPECT_FALSE(knockBack.IsInKnockBack());
    EXPECT_TRUE(knockBack.InInKnockBackInterval());
    // 31 frames are about 0.52 s. The interval therefore counts from the start of the push, not
    // from its end.
    Loop::RunFrames(7);
    EXPECT_FALSE(knockBack.InInKnockBackInterval());
}

TEST_F(BulletFormulas, HomingTurnsTheShortWayUpToItsLimit) {
    // From 0 to 270 the short way is left, so a limit of 30 gives 330. From 80 to 100 the limit of
    // 360 must not overshoot, and from 350 to 20 the turn passes through 0 and ends at 5.
    for (const auto [heading, target, limit, expected] :
         {std::array{0.F, 90.F, 30.F, 30.F}, {0, 270, 30, 330}, {80, 100, 360, 100}, {350, 20, 15, 5}}) {
        const Vector3 turned = UnitBulletBase::GetMoveDirection({}, At(target, 4), At(heading, 1), limit);
        EXPECT_LT(Distance(turned, At(expected, 1)), 0.001) << heading << " to " << target;
    }
}

TEST_F(BulletFormulas, FansHitBodiesThatReachIntoThem) {
    constexpr float Radius = 0.5F;
    constexpr float Fan = 60;
    constexpr float Range = 4;
    struct Case {
        float Yaw;
        float Distance;
        bool IsHit;
    };
    // At a distance of 2 the body spans a little over 14 degrees.
    for (const Case test : {Case{0, 2, true}, {-44, 2, true}, {46, 2, false}, {180, 0.4F, true}, {205, 2, false}}) {
        const Vector3 offset = At(test.Yaw, test.Distance);
        EXPECT_EQ(UnitBless::IsInFan(offset, Radius, Vector3::Forward, Fan, Range), test.IsHit) << test.Yaw;
        EXPECT_EQ(UnitMeleeBulletBase::DamageFanCheck(offset, Vector3::Forward, Fan, Radius), test.IsHit) << test.Yaw;
    }
    // The body's radius extends the range too: 4 + 0.5 = 4.5, so 4.4 is hit and 4.6 is not.
    EXPECT_TRUE(UnitBless::IsInFan(At(0, 4.4F), Radius, Vector3::Forward, Fan, Range));
    EXPECT_FALSE(UnitBless::IsInFan(At(0, 4.6F), Radius, Vector3::Forward, Fan, Range));
}

TEST_F(BulletFormulas, MeteorSpotsKeepTheirDistance) {
    const auto rhombus = MultiBulletShotManager::GetRhombusShotPositon({1, 0, 0}, 2);
    // Stops here on a wrong count, before the indexing below could run past the end.
    ASSERT_EQ(rhombus.size(), 9);
    // This spot is 1.5556 from the centre on both axes, which makes it 2.2 away and keeps it clear
    // of the asked distance of 2.
    EXPECT_LT(Distance(rhombus[2], {2.5556F, 0, -1.5556F}), 0.001);
    EXPECT_LT(Distance(rhombus[7], {1, 0, 3.1113F}), 0.001);
    EXPECT_EQ(MultiBulletShotManager::GetRandomLandingPosition(5, 1, {20, 20}).size(), 5);
    // No second spot in this area can be 50 away from the first, so fewer spots come back than
    // were asked for.
    EXPECT_EQ(MultiBulletShotManager::GetRandomLandingPosition(5, 50, {20, 20}).size(), 1);
}

} // namespace
} // namespace Quor
