/*
 * Puts one agent after another on the test range, reads which of its three skills each unit holds,
 * and checks that its weapon and special move do harm. Party, Grade and the account's items are
 * filled before StartRange where a test needs them, and the units are looked at afterwards. Two
 * more tests use the plain range fixture to check the rate of fire at two frame rates and a series
 * that a freeze interrupts.
 */
#include "battle/bullets/kinds/unit_bullet.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/agents.h"
#include "protocol/schema/veyras.h"
#include "tests/support/range_test.h"

namespace Quor {
namespace {

constexpr int Kaelis = 8;
constexpr int Pellis = 9;
constexpr int ThirdSkillGrade = 6;

class AgentInPlay : public RangeTest, public testing::WithParamInterface<int> {
protected:
    /// For each of the agent's three skills, "x" when the unit holds its buff.
    static std::string SkillsHeldBy(Ref<PlayerUnit> unit) {
        // The agent of the parameter is looked up, whoever the unit is, so another unit's string
        // shows what it got from that agent.
        const MasterData::Veyra agent = MasterUtility::GetVeyra(GetParam());
        std::string held;
        for (const int skillId : {agent.Skill1(), agent.Skill2(), agent.Skill3()}) {
            held += unit->BuffManager->HasBuff(skillId) ? 'x' : '-';
        }
        return held;
    }

    static int Companion() { return GetParam() == Kaelis ? Pellis : Kaelis; }
};

TEST_P(AgentInPlay, StartsWithOneSkillAndFightsWithWeaponAndMove) {
    Party = {GetParam()};
    StartRange();
    EXPECT_EQ(SkillsHeldBy(Agent()), "x--");
    EXPECT_TRUE(Agent()->IsSpecialEquipment());

    const Ref<EnemyUnit> target = AddTarget({0, 3.5F});
    AttackOnce();
    Play(2.5);
    const int lostToWeapon = Lost(target);
    EXPECT_GE(lostToWeapon, Agent()->UnitStatus.Atk);

    ThePlayer()->RemainSpecialSkillCount = 1;
    ASSERT_TRUE(ThePlayer()->OnSpecialAttackButton());
    // The wait below ends as soon as the flag is down, so the move first gets two frames to raise
    // it.
    Loop::RunFrames(2);
    EXPECT_TRUE(Play(8, [] { return !ThePlayer()->IsSpecialAttackProcess; }));
    EXPECT_GE(Lost(target) - lostToWeapon, 2 * Agent()->UnitStatus.Atk);
}

TEST_P(AgentInPlay, SharesOnlyItsThirdSkillWithTheParty) {
    Party = {GetParam(), Companion()};
    Grade = ThirdSkillGrade;
    StartRange();
    EXPECT_EQ(SkillsHeldBy(Agent()), "xxx");
    EXPECT_EQ(SkillsHeldBy(ThePlayer()->ReserveUnit()), "--x");
}

TEST_P(AgentInPlay, LendsItsThirdSkillFromHome) {
    constexpr int FirstAgentItemId = 600000;
    Scenario.Account.Items = EmptyList;
    Scenario.Account.Items.push_back({.ItemId = FirstAgentItemId + GetParam(), .ItemCount = 1});
    Party = {Companion()};
    Grade = ThirdSkillGrade;
    StartRange();
    EXPECT_EQ(SkillsHeldBy(Agent()), "--x");
}

TEST_F(RangeTest, AnAgentFiresAsOftenAtHalfTheFrameRate) {
    StartRange();
    const auto damageAt = [](int framesPerSecond) {
        Time::SetFrameRate(framesPerSecond);
        const Ref<EnemyUnit> target = AddTarget({0, 5});
        // An interval of 0.31 is 18.6 frames at 60 per second and 9.3 at 30. Rounding each up to
        // whole frames would give 19/60 = 0.317 and 10/30 = 0.333, about 5 percent apart, while
        // the check allows 2.
        Agent()->UnitStatus.DefaultBulletFireInterval = 0.31F;
        Agent()->RecalcBuff();
        Play(20);
        // Shots in flight still get a second to land before the loss is read.
        HoldFire(Agent());
        Play(1);
        const int damage = Lost(target);
        Defeat(target);
        return damage;
    };
    const int damage = damageAt(60);
    EXPECT_NEAR(damageAt(30), damage, damage / 50);
}

TEST_F(RangeTest, WhatIsLeftOfAFrozenAgentsSeriesWaits) {
    constexpr int DoubleTap = 10080;
    constexpr int Freeze = 10170;
    StartRange();
    GrantSkill(DoubleTap);
    const Ref<EnemyUnit> target = AddTarget({0, 4});
    AttackOnce();
    ASSERT_TRUE(Play(1, [] { return !FindComponents<UnitBullet>().empty(); }));
    // The first bullet is already out, so the freeze falls inside the series: one loss is counted
    // now and an equal one must follow.
    Buffs()->AddBuffInfo(Freeze);
    Play(1);
    const int damage = Lost(target);
    EXPECT_GT(damage, 0);
    Play(1.5);
    EXPECT_EQ(Lost(target), 2 * damage);
}

INSTANTIATE_TEST_SUITE_P(EveryAgent, AgentInPlay, testing::Values(1, 2, 3, 4, 6, 8, 9, 10));

} // namespace
} // namespace Quor
