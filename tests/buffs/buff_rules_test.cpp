/*
 * Checks the arithmetic and bookkeeping of `BuffManager` on invented table rows, with no battle
 * unit behind it. `Row` and `Stacked` build buff rows; `Hold` installs them as the buff table and
 * adds them to a fresh manager, whose queries the tests then compare with worked-out numbers. The
 * tables are shared state that buffs are looked up in by id, so rows must be installed before
 * their buffs are added. The fixture's limits are low enough for the cases to run into them. Rates
 * are in thousandths, so 250 is a quarter.
 */
#include "battle/buffs/buff_manager.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/buffs.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/skills.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

using namespace BuffEffectId;
using TestTables::RowCells;

/// A buff row: its effect, its values from A on, and any other cells.
RowCells Row(int effect, const std::vector<int>& values, RowCells cells = {}) {
    // Five values at most: `Columns.at` throws on a sixth. An empty list leaves the value columns
    // to `cells`, which is how the immunity test gets text into ValueA.
    static constexpr std::array Columns{"ValueA", "ValueB", "ValueC", "ValueD", "ValueE"};
    cells["BuffEffectId"] = effect;
    for (std::size_t i = 0; i < values.size(); ++i) {
        cells[Columns.at(i)] = std::to_string(values[i]);
    }
    return cells;
}

// Rows made here share category 7, so they compete for the same `stackCount` places, and a higher
// `priority` wins.
RowCells Stacked(int attack, int priority, int stackCount) {
    return Row(AttackIncrease, {attack}, {{"Category", 7}, {"Priority", priority}, {"StackCount", stackCount}});
}

/// A buff set without a unit, under limits of its own.
class BuffRules : public EngineTest {
protected:
    // The test's own constants and growth rows go in after the packed tables. With these limits an
    // attack gain stops at 2000 and a loss at 900, which keeps the attack rate between 0.1 and 3.
    BuffRules() {
        TestTables::UsePacked();
        std::vector<RowCells> constants;
        for (const auto& [key, value] : std::map<std::string, int>{{"buff_limit_atk_min", 900},
                                                                   {"buff_limit_atk_max", 2000},
                                                                   {"buff_limit_atkinterval_min", 700},
                                                                   {"buff_limit_atkinterval_max", 1000},
                                                                   {"buff_limit_ammo_speed_min", 600},
                                                                   {"buff_limit_heal", 1000},
                                                                   {"buff_limit_exp", 500},
                                                                   {"buff_limit_dodge_prob", 600},
                                                                   {"buff_limit_damage_reduce", 1200},
                                                                   {"buff_damage_inc_limit_permil", 1000},
                                                                   {"buff_damage_inc_limit_value", 50},
                                                                   {"critical_prob", 50},
                                                                   {"critical_prob_min", 20},
                                                                   {"critical_prob_max", 800},
                                                                   {"critical_inc", 1500},
                                                                   {"critical_inc_min", 1000},
                                                                   {"critical_inc_max", 3000}}) {
            constants.push_back({{"TextKey", key}, {"Value", std::to_string(value)}});
        }
        TestTables::Use<MasterData::GameConstants>(constants);
        // The level 5 row multiplies by 1500 thousandths, so a buff of 100 becomes 150. The level
        // 1 row has another type: where it applies, its 33 takes the place of the buff's own
        // value.
        TestTables::Use<MasterData::Growths>({{{"GroupId", 1}, {"Level", 1}, {"Type", 1}, {"Value", 33}},
                                              {{"GroupId", 1}, {"Level", 5}, {"Type", 0}, {"Value", 1500}}});
    }

    /// A fresh set with one of each row. The rows' ids count from 1.
    void Hold(const std::vector<RowCells>& rows, int level = 1) {
        // The table must be in place before the first add, since the manager is given bare ids.
        TestTables::Use<MasterData::Buffs>(rows);
        Buffs = New<BuffManager>();
        // Rows are offered in id order and the result of each add is dropped, so a refused row
        // passes silently. The stack test depends on both.
        for (int id = 1; id <= std::ssize(rows); ++id) {
            Buffs->AddBuffInfo(id, {.Level = level});
        }
    }

    // Member initialisers run before the constructor body, so this first set is made before the
    // fixture's tables are installed. Only a test that skips `Hold` uses it.
    Owned<BuffManager> Buffs = New<BuffManager>();
};

TEST_F(BuffRules, StatsFollowTheirFormulas) {
    using Query = std::function<double(const BuffManager&)>;
    // 101 is chosen to show the rounding: gains of 250 and 100 give 136.35 and so 137, while
    // losses of 250, 100 and 50 give 60.6 and so 60.
    const Query attack = [](auto& buffs) { return buffs.GetBuffedAttackValue(101); };
    const Query melee = [](auto& buffs) { return buffs.GetAttackBuffRate(100, 30, true); };
    // Gains shorten the interval and losses lengthen it: 1 - 0.4 + 0.15 is 0.75, and of 2 seconds
    // that leaves 1.5. A gain of 950 is cut to 700, which leaves 0.6.
    const Query interval = [](auto& buffs) { return buffs.CalcAttackSpeedBuff(2); };
    const Query heal = [](auto& buffs) { return buffs.GetBuffedHealValue(100, false); };
    // The flag adds the level-up bonus to the ordinary one before the limit: 100 and 500 heal 160,
    // but 800 and 500 stop at 1000 and heal 200.
    const Query levelUpHeal = [](auto& buffs) { return buffs.GetBuffedHealValue(100, true); };
    // Starts from the constant 50: adding 100 gives 0.15, and taking 500 away stops at the minimum
    // of 20, or 0.02.
    const Query criticalChance = [](auto& buffs) { return buffs.GetCriticalProbRate({}); };
    // Starts from a factor of 1500: with 300 more, 33 becomes 59.4 and rounds up to 60. The
    // maximum of 3000 gives 99.
    const Query criticalDamage = [](auto& buffs) { return buffs.CalcCriticalDamage(33, {}); };
    const struct {
        const char* Name;
        std::vector<RowCells> Rows;
        Query Ask;
        double Expected;
        // Matters only to rows with a growth group.
        int Level = 1;
    } cases[] = {
        {"nothing held", {}, attack, 101},
        {"a gain rounds up", {Row(AttackIncrease, {250}), Row(AttackIncrease, {100})}, attack, 137},
        {"a loss rounds down", {Row(FrontShot, {250}), Row(MultiAttack, {9, 100}), Row(SideShot, {50})}, attack, 60},
        {"highest attack", {Row(AttackIncrease, {9000})}, attack, 303},
        {"lowest attack", {Row(DiagonalShot, {9000})}, attack, 10},
        {"a familiar's buffs", {Row(FamiliarAttackIncrease, {500}), Row(FamiliarFrontShot, {200})}, attack, 101},
        {"rage mode is off", {Row(RageModeAttack, {500})}, attack, 101},
        {"level 1 is not grown", {Row(AttackIncrease, {100}, {{"ValueAGrowthGroupId", 1}})}, attack, 112},
        {"level 5 is", {Row(AttackIncrease, {100}, {{"ValueAGrowthGroupId", 1}})}, attack, 117, 5},
        {"melee", {Row(AttackIncrease, {200}, {{"CloseAttack", 1}}), Row(FrontShot, {250})}, melee, 1.27},
        {"interval", {Row(AttackSpeedIncrease, {400}), Row(MultiAttack, {9, 9, 150})}, interval, 1.5},
        {"shortest interval", {Row(AttackSpeedIncrease, {950})}, interval, 0.6},
        {"healing", {Row(HealIncrease, {100}), Row(LevelUpHealIncrease, {500})}, heal, 110},
        {"level-up healing", {Row(HealIncrease, {100}), Row(LevelUpHealIncrease, {500})}, levelUpHeal, 160},
        {"most healing", {Row(HealIncrease, {800}), Row(LevelUpHealIncrease, {500})}, levelUpHeal, 200},
        {"critical chance", {Row(CriticalIncrease, {100, 300})}, criticalChance, 0.15},
        {"least critical chance", {Row(CriticalIncrease, {-500})}, criticalChance, 0.02},
        {"critical damage", {Row(CriticalIncrease, {100, 300})}, criticalDamage, 60},
        {"most critical damage", {Row(CriticalIncrease, {0, 5000})}, criticalDamage, 99},
        {"hearts", {Row(HealIncrease, {9, 200}), Row(DropHealIncrease, {3000})}, &BuffManager::GetDropHealRate, 4.2},
        {"most experience", {Row(ExpIncrease, {900})}, &BuffManager::GetExpBuffRate, 1.5},
        {"slowest bullets", {Row(AmmoSpeedDecrease, {900})}, &BuffManager::AmmoSpeedBuffRate, 0.4},
        {"most dodging", {Row(Dodge, {400}), Row(Dodge, {400})}, &BuffManager::GetAvoidanceProbRate, 0.6},
        {"health", {Row(HpIncrease, {100})}, [](auto& buffs) { return buffs.GetBuffedHpValue(100); }, 110},
        {"hand-over", {Row(AttackHandOver, {250})}, [](auto& buffs) { return buffs.GetAttackHandOver(101); }, 26},
    };
    // `Hold` makes a new manager for each case, so no buff carries over to the next.
    for (const auto& test : cases) {
        Hold(test.Rows, test.Level);
        EXPECT_NEAR(test.Ask(*Buffs), test.Expected, 1e-5) << test.Name;
    }
}

// A first value of 0 marks a share of the damage and 1 a flat amount. 101 with 155 thousandths and
// a flat 7 gives 101 + 15.655 + 7 = 123.655.
TEST_F(BuffRules, DamageIncreasesAddUpExactlyAndUnrounded) {
    // The second case meets both limits: 1500 is cut to 1000 and adds 101, 70 is cut to 50, and
    // the sum is 252. In the last case neither row counts: one has kind 2, the other a third value
    // of 14.
    const std::pair<std::vector<RowCells>, const char*> cases[] = {
        {{Row(DamageIncrease, {0, 155}), Row(DamageIncrease, {1, 7})}, "123.655"},
        {{Row(DamageIncrease, {0, 1500}), Row(DamageIncrease, {1, 70})}, "252"},
        {{Row(DamageIncrease, {1, 7}, {{"ValueBGrowthGroupId", 1}})}, "134"},
        {{Row(DamageIncrease, {2, 500}), Row(DamageIncrease, {0, 500, 14})}, "101"},
    };
    for (const auto& [rows, expected] : cases) {
        Hold(rows);
        // Compared as text, because a floating-point comparison could hide a small error in the
        // decimal sum.
        EXPECT_EQ(Buffs->CalcDamageIncrease(101, nullptr, false).ToString(), expected);
    }
}

TEST_F(BuffRules, DamageReductionsAddUpAndRoundDown) {
    TestTables::Use<MasterData::Weapons>({{{"AttackType", 0}}});
    const MasterData::Weapon gun = MasterUtility::GetWeapon(1);
    // The damage of 100.5 has a fraction so that an untouched result can be told from a rounded
    // one.
    const auto reduced = [&](bool isStop, bool isCrash, const MasterData::Weapon& weapon, bool isFixed = false) {
        return Buffs->CalcReducedDamageBuff(Decimal::Parse("100.5"), isStop, isCrash, weapon, nullptr, false, isFixed)
            .ToString();
    };

    // The 500 row has a second value of 0 and never counts. The others add up: 100 leaves 90.45,
    // with standing 75.375, with a crash as well 50.25, each rounded down.
    Hold({Row(StandingDamageReduce, {150}), Row(CrashDamageReduce, {250}), Row(DamageReduce, {100, 1000}),
          Row(DamageReduce, {500, 0})});
    EXPECT_EQ(reduced(false, false, gun), "90");
    EXPECT_EQ(reduced(true, false, gun), "75");
    EXPECT_EQ(reduced(true, true, gun), "50");
    // With an empty weapon, or for fixed damage, the amount comes back untouched and unrounded.
    EXPECT_EQ(reduced(false, false, {}), "100.5");
    EXPECT_EQ(reduced(true, true, gun, true), "100.5");

    // The limit of 1200 exceeds the whole damage, so the result must also stop at zero instead of
    // going negative.
    Hold({Row(StandingDamageReduce, {5000})});
    EXPECT_EQ(reduced(true, false, gun), "0");
}

TEST_F(BuffRules, AStackTakesOnlyStrongerBuffsAndCountsItsStrongest) {
    // Two places: 10 and 20 fill them, 40 has no higher priority and is refused, and 80 gets in by
    // its priority.
    Hold({Stacked(10, 1, 2), Stacked(20, 1, 2), Stacked(40, 1, 2), Stacked(80, 2, 2)});
    EXPECT_FALSE(Buffs->HasBuff(3));
    // 80 and 10 count, giving 1.09. The 20 is held but idle, and counts again once 80 is gone:
    // 1.03.
    EXPECT_FLOAT_EQ(Buffs->AttackBuffRate, 1.09F);

    // This list is a copy, so it still begins with buff 4 after the removal. Code that walks it
    // may remove buffs meanwhile.
    const auto walked = Buffs->GetBuffInfoList(AttackIncrease);
    Buffs->RemoveBuffInfo(4);
    EXPECT_FLOAT_EQ(Buffs->AttackBuffRate, 1.03F);
    EXPECT_EQ(walked.front()->Buff->Id, 4);

    Buffs->ClearBuffInfoList();
    // Two adds of one buff under the same parent must still leave room for buff 2.
    Buffs->AddBuffInfo(1, {.ParentBuffId = 9});
    Buffs->AddBuffInfo(1, {.ParentBuffId = 9});
    EXPECT_TRUE(Buffs->AddBuffInfo(2));
}

TEST_F(BuffRules, AStrongerSkillPushesOutTheWeakerAndAFullStackIsRefused) {
    TestTables::Use<MasterData::Buffs>({Stacked(10, 1, 2), Stacked(80, 2, 2)});
    TestTables::Use<MasterData::Skills>({{{"BuffId", 1}}, {{"BuffId", 2}}});
    EXPECT_TRUE(Buffs->AddSkillInfo(1));
    EXPECT_EQ(Buffs->GetBuffsCount(1), 1);
    EXPECT_TRUE(Buffs->AddSkillInfo(1));
    EXPECT_FALSE(Buffs->CanAddSkillInfo(1));
    EXPECT_FALSE(Buffs->AddSkillInfo(1));
    EXPECT_TRUE(Buffs->AddSkillInfo(2));

    std::vector<bool> isValid;
    for (const auto& skill : Buffs->SkillInfoList) {
        isValid.push_back(skill->IsValidBuff);
    }
    // Four entries for four calls of `AddSkillInfo`: the refused one is recorded too, as not
    // valid. Two are valid, as many as the stack holds.
    EXPECT_EQ(isValid, (std::vector{false, true, false, true}));
}

TEST_F(BuffRules, AConditionEndsOnlyWithItsOwnBuff) {
    // Both rows grant the same condition, so removing one must not end it while the other is held.
    Hold({Row(WallWalker, {1}), Row(WallWalker, {})});
    Buffs->RemoveBuffInfo(2);
    EXPECT_TRUE(Buffs->IsWallWalkerCond("SpecialObstacleSaw"));
    EXPECT_FALSE(Buffs->IsWallWalkerCond("SpecialObstacleFloor"));
    Buffs->RemoveBuffInfo(1);
    EXPECT_FALSE(Buffs->IsWallWalkerCond());
}

TEST_F(BuffRules, StrikesAreSpreadOverTheirSpan) {
    TestTables::Use<MasterData::GameConstants>({{{"TextKey", "strike_buff_interval"}, {"Value", "2000"}}});
    const auto strike = [](int category) { return Row(DebuffStrike, {3000}, {{"Category", category}}); };
    // Three categories and the volt strike share the span of 2 seconds, so they start 0.5 apart
    // from 3 seconds on. The two rows of category 8 take one slot, and the volt strike comes last,
    // at 4.5.
    Hold({Row(VoltStrike, {9000}), strike(7), strike(8), strike(8), strike(9)});
    EXPECT_EQ(Buffs->GetNextStrikeBuffTimeDict(), (BuffManager::Timetable{{7, 3}, {8, 3.5F}, {9, 4}}));
    EXPECT_EQ(Buffs->GetVoltStrikeBuffTime(), 4.5F);
}

TEST_F(BuffRules, ATemporaryBuffIsNeitherStackedNorRenewed) {
    // The first row grants buff 2 for 1000 ms. `Hold` also adds buff 2 directly, so that copy is
    // removed before the measuring starts.
    Hold({Row(BuffOnRecovery, {2, 1000}), Row(AttackIncrease, {500})});
    Buffs->RemoveBuffInfo(2);
    Buffs->AddTempBuffByRecovery();
    Loop::RunFrames(40);
    // Comes while the first grant still runs. Stacking would give a rate of 2, and renewal would
    // keep the buff alive at the last check, only 25 frames later.
    Buffs->AddTempBuffByRecovery();
    EXPECT_FLOAT_EQ(Buffs->AttackBuffRate, 1.5F);
    Loop::RunFrames(25);
    EXPECT_FLOAT_EQ(Buffs->AttackBuffRate, 1);
}

TEST_F(BuffRules, ACureTakesEveryDebuffAndNothingElse) {
    constexpr int Debuff = 2;
    // The debuff mark decides, not the effect: `FrontShot` goes only because its row carries it.
    // Had it stayed, the rate would be 1.25.
    Hold({Row(Frozen, {}, {{"EnchantType", Debuff}}), Row(AttackIncrease, {500}),
          Row(FrontShot, {250}, {{"EnchantType", Debuff}})});
    Buffs->RemoveAllDeBuffInfo();
    EXPECT_FALSE(Buffs->IsFrozenCond());
    EXPECT_FLOAT_EQ(Buffs->AttackBuffRate, 1.5F);
}

TEST_F(BuffRules, ImmunityWardsOffTheListedEffects) {
    // The unreadable entry `x` must not spoil the rest of the list. The second ward names `Frozen`
    // but has a second value of 0, so it never works.
    Hold({Row(DebuffImmunity, {}, {{"ValueA", "1016;x;1018"}, {"ValueB", "1000"}}), Row(DebuffImmunity, {Frozen, 0}),
          Row(Poisoned, {}), Row(Frozen, {})});
    EXPECT_TRUE(Buffs->IsImmuneDebuff(MasterUtility::GetBuff(3)));
    EXPECT_FALSE(Buffs->IsImmuneDebuff(MasterUtility::GetBuff(4)));
}

TEST(BuffUtility, DirectionMasksCountFromTheRight) {
    // The rightmost digit is 345 degrees and each step left takes off 15, so the 24th digit is 0.
    // Digits beyond that are ignored, and a digit other than 0 or 1 voids the whole mask.
    const std::pair<const char*, std::vector<int>> cases[] = {{"100000000000000000000001", {0, 345}},
                                                              {"1", {345}},
                                                              {"11010000000000000000000000", {15}},
                                                              {"102", {}},
                                                              {"", {}}};
    for (const auto& [mask, angles] : cases) {
        EXPECT_EQ(BuffUtility::GetDirectionAngles(mask).value_or(std::vector<int>()), angles) << mask;
    }
}

} // namespace
} // namespace Quor
