/*
 * Checks how a roulette wheel is filled from table rows and how the devil's price is worked out.
 * The fixture writes a row for each gift type into a test table, reads them back as group 1 and
 * arranges six slots with its own lottery, so the tests assert only what must hold whatever is
 * drawn.
 */
#include "battle/flow/lottery_random.h"
#include "battle/hud/encounters/npc.h"
#include "battle/hud/encounters/roulette/roulette_wheel.h"
#include "masterdata/queries/stages.h"
#include "tests/support/game_test.h"

#include <algorithm>

namespace Quor {
namespace {

using LocalAppConst::GiftType;
using MasterData::Roulette;

constexpr int SlotCount = 6;

class RouletteWheelTest : public GameTest {
protected:
    /// Rows are numbered from 1, and skills are of no use.
    RouletteWheel Arrange(const std::vector<GiftType>& giftTypes, int prizeId) {
        std::vector<TestTables::RowCells> rows;
        for (const GiftType giftType : giftTypes) {
            // The size is read before the row is added, so prizeId 3 means the third gift type in
            // the list.
            rows.push_back(
                {{"Id", static_cast<int>(rows.size()) + 1}, {"GroupId", 1}, {"GiftType", static_cast<int>(giftType)}});
        }
        TestTables::Use<MasterData::Roulettes>(rows);
        const auto isOfUse = [](const Roulette& row) { return row.GiftType() != GiftType::Skill; };
        return RouletteWheel::Arrange(MasterUtility::GetRouletteList(1), prizeId, SlotCount, isOfUse, _lottery);
    }

private:
    LotteryRandom _lottery;
};

TEST_F(RouletteWheelTest, ThePrizeHasASlotWhateverTheNumberOfRows) {
    for (const int rowCount : {1, 3, 6, 20}) {
        // Each row takes its turn as the prize: one row has to fill six slots, while 20 rows
        // cannot all fit.
        for (int prizeId = 1; prizeId <= rowCount; ++prizeId) {
            const RouletteWheel wheel = Arrange(std::vector(rowCount, GiftType::Item), prizeId);
            EXPECT_EQ(std::ssize(wheel.Slots), SlotCount);
            EXPECT_EQ(wheel.Hit().Id(), prizeId);
        }
    }
}

TEST_F(RouletteWheelTest, AUselessPrizeGivesWayToOneThatTheServerNeedNotPay) {
    // Row 3 is a Skill, which isOfUse rejects. The hit moves to the RecoveryHp row, although three
    // Item rows are of use as well.
    const RouletteWheel wheel = Arrange(
        {GiftType::Item, GiftType::Item, GiftType::Skill, GiftType::Item, GiftType::RecoveryHp, GiftType::Skill}, 3);
    EXPECT_EQ(wheel.Hit().GiftType(), GiftType::RecoveryHp);
    EXPECT_EQ(std::ranges::count(wheel.Slots, GiftType::Skill, &Roulette::GiftType), 0);

    EXPECT_FALSE(Arrange({GiftType::Item, GiftType::Skill}, 2).IsServersHit);
    // When no row is of use, row 1 fills all six slots, even with row 2 as the prize.
    EXPECT_EQ(std::ranges::count(Arrange({GiftType::Skill, GiftType::Skill}, 2).Slots, 1, &Roulette::Id), SlotCount);
}

TEST(DevilPriceTest, RoundsUpAndLeavesAPoint) {
    // 300 thousandths of 1001 are 300.3, rounded up to 301. The full 500 is cut to 499, and from 1
    // nothing can be taken.
    EXPECT_EQ(NPC::GetDevilPrice(1001, 300), 301);
    EXPECT_EQ(NPC::GetDevilPrice(500, 1000), 499);
    EXPECT_EQ(NPC::GetDevilPrice(1, 1200), 0);
}

} // namespace
} // namespace Quor
