/*
 * Pins the results of the framework's small helpers: lotteries, angles and sectors, rounding,
 * dates, texts, lists, tables and CSV. The tests share no state and mostly call a helper directly
 * with values at an edge, where a changed comparison or rounding would show. Lotteries are run
 * both with fixed tickets, to trace single draws, and with a seeded generator, to check what holds
 * over many rounds.
 */
#include "framework/utility/utility.h"

#include "framework/extensions/collection_extensions.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/string_extensions.h"
#include "framework/utility/create_table.h"
#include "framework/utility/csv_utils.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/enum_attributes.h"
#include "framework/utility/math_utility.h"
#include "framework/utility/utils.h"

#include <gmock/gmock.h>

#include <set>

namespace Quor {
namespace {

using testing::ElementsAre;

// Replaces the random source with a list of tickets, used from the front, one per draw. The bounds
// that the lottery asks for are ignored, so a ticket must fit the weight that is left.
std::vector<int> DrawWithTickets(const OrderedMap<int, int>& weights, std::vector<int> tickets) {
    std::vector<int> drawn;
    Utility::Lottery(weights, drawn, static_cast<int>(tickets.size()),
                     [&](int, int) { return CollectionExtension::Dequeue(tickets); });
    return drawn;
}

TEST(Lottery, DrawsByRunningWeightWithoutReplacement) {
    const OrderedMap<int, int> weights{{7, 2}, {3, 0}, {5, 3}};
    // Weights are summed in the order listed, not by key: ticket 2 is within the first 2, so it
    // draws 7. Only 5 has weight left, and ticket 1 draws it. Then the total is 0 and the third
    // ticket yields nothing.
    EXPECT_THAT(DrawWithTickets(weights, {2, 1, 1}), ElementsAre(7, 5));
    // Ticket 3 lies past the 2 of key 7, and key 3 adds nothing, so it falls to 5.
    EXPECT_THAT(DrawWithTickets(weights, {3, 2}), ElementsAre(5, 7));
    // The first ticket lands on key -1, which ends the draw with an empty result although 2 still
    // has weight.
    EXPECT_THAT(DrawWithTickets({{-1, 1}, {2, 1}}, {1, 1}), ElementsAre());

    RandomGenerator seeded(1);
    std::set<int> numbers;
    for (int round = 0; round < 2000; ++round) {
        std::vector<int> drawn;
        Utility::Lottery(weights, drawn, 3, seeded);
        ASSERT_THAT(drawn, testing::UnorderedElementsAre(5, 7));
        ASSERT_TRUE(Utility::Draw(100) && Utility::LotteryByThousandthRate(1000));
        ASSERT_FALSE(Utility::Draw(0) || Utility::LotteryByThousandthRate(0));
        // Both bounds are included. With 2000 rounds, missing one of three numbers is practically
        // impossible.
        numbers.insert(Utils::Random(1, 3));
    }
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3));
}

TEST(MathUtility, SectorsHitWhatTheyTouch) {
    struct Case {
        float Front, Fan, TargetDeg, Distance;
        bool IsHit;
    };
    // The radius is 3 and the target's own radius 0.3. A fan of 90 reaches 45 degrees to each
    // side: at 50 degrees and distance 2 the target's centre is about 0.17 from the edge and
    // touches it, at 60 degrees about 0.52 and misses. Along the radius the limit is 3.3, between
    // 3.25 and 3.4.
    for (const Case& test : std::vector<Case>{
             {170, 90, -170, 2, true}, // across the seam at 180 degrees
             {-170, 90, 170, 2, true},
             {0, 90, 50, 2, true}, // only an edge touches
             {0, 90, 60, 2, false},
             {0, 90, 180, 0.25F, true}, // overlaps the tip
             {0, 360, 180, 3.25F, true},
             {0, 360, 180, 3.4F, false},
         }) {
        const Vector3 origin{1, 0, 1};
        const Vector3 target = MathUtility::GetPositionByXZ(origin, test.TargetDeg, test.Distance);
        EXPECT_EQ(MathUtility::IsInSectorByXZ(test.Front, origin, 3, test.Fan, target, 0.3F), test.IsHit)
            << test.Front << " to " << test.TargetDeg << " at " << test.Distance;
    }
}

TEST(MathUtils, AFanIgnoresHeightAndDistance) {
    const auto isInside = [](Vector3 target) {
        return MathUtils::IsInsideOfSector(target, {1, 0, 1}, Vector3::Forward, 90);
    };
    // Seen from the origin this is 99 to the side and 100 ahead, about 44.7 degrees and just
    // within half the fan. The next one swaps the two and lies at about 45.3.
    EXPECT_TRUE(isInside({100, 50, 101}));
    EXPECT_FALSE(isInside({101, 0, 100}));
    EXPECT_FALSE(isInside({1, 0, 0}));
}

TEST(MathUtility, WrapsAngles) {
    using namespace MathUtility;
    EXPECT_EQ(GetDeg(-90), 270);
    EXPECT_EQ(GetDegWithin180Range(190), -170);
    EXPECT_EQ(GetDegDiff(350, 10), 20);
    // The 40 is the whole width, so 20 degrees to either side still count and 21 do not. The last
    // argument also accepts the opposite direction.
    EXPECT_TRUE(IsFacingDirection(350, 10, 40));
    EXPECT_FALSE(IsFacingDirection(349, 10, 40));
    EXPECT_TRUE(IsFacingDirection(0, 180, 40, true));
    // The same direction reached by turning the other way round: 90 - 360 and -90 + 360.
    EXPECT_EQ(InvertDeg(90), -270);
    EXPECT_EQ(InvertDeg(-90), 270);
    // Offsets of 0.3 and 0.2 give no normal. Otherwise the larger part decides, and the tie at 0.5
    // goes to the z axis.
    EXPECT_EQ(GetSurfaceNormal({0.3F, 0, 0.2F}), Vector3::Zero);
    EXPECT_EQ(GetSurfaceNormal({-0.8F, 0.1F, 0.5F}), Vector3::Left);
    EXPECT_EQ(GetSurfaceNormal({0.5F, 0, 0.5F}), Vector3::Forward);
}

TEST(MathUtility, RoundsAsThePlayerExpects) {
    // 66.67 is cut, not rounded. The last argument caps the result at the whole, so 5 of 2 is 250
    // percent without it but 1000 per mille with it.
    EXPECT_EQ(MathUtility::CalcPercentage(2, 3, false), 66);
    EXPECT_EQ(MathUtility::CalcPercentage(5, 2, false), 250);
    EXPECT_EQ(MathUtility::CalcPerMille(5, 2, true), 1000);
    EXPECT_EQ(MathUtility::CalcPercentage(1, 0, true), 0);
    // As a float, 2.675 is stored slightly below its written value, so rounding the stored value
    // directly would give 2.67.
    EXPECT_EQ(MathUtility::CalculateRoundHalfUp(2.675F, 2), 2.68F);
    // Products keep six significant digits, whatever their size. One too small for a float, such
    // as 1e-60, becomes 0.
    EXPECT_EQ(Multiplication(-1.2345678F, 1), -1.23457F);
    EXPECT_EQ(Multiplication(0.0123456789F, 1), 0.0123457F);
    EXPECT_EQ(Multiplication(1e-30F, 1e-30F), 0);
    // The nearest float is still below 3, so a plain floor would give 2.
    EXPECT_EQ(Utils::FloorToInt(2.9999998F), 3);
    // The second argument is the end value, not the change: 2 + 2 * (1 - 0.5^5) = 3.9375.
    EXPECT_EQ(Utils::EaseOutQuint(2, 4, 0.5F), 3.9375F);
    EXPECT_EQ(MathUtility::GetPerMilleCalcValue(3, 250), Decimal::Parse("0.75"));
    EXPECT_EQ(Utility::GetPerMillePercentageText(7), "0.7");
    EXPECT_EQ(Utility::GetPerMillePercentageText(1000), "100");
}

TEST(DateTimeUtility, CountsRecoveringPoints) {
    const DateTime now(2024, 5, 1);
    // All 5 points are back in 25 minutes at 10 minutes each, so 3 are still missing, the third
    // only in part.
    EXPECT_EQ(DateTimeUtility::GetCurrentPoint(now, now.AddMinutes(25), 10, 5), 2);
    EXPECT_EQ(DateTimeUtility::GetCurrentPoint(now, now, 10, 5), 5);
    // Here the interval is in seconds. Of the 25 minutes, two whole intervals belong to later
    // points, which leaves 5 for the next.
    EXPECT_EQ(DateTimeUtility::GetRecoveryTime(now, now.AddMinutes(25), 600, 5), TimeSpan::FromMinutes(5));
    EXPECT_TRUE(DateTimeExtension::ValidateExpire(now, std::nullopt, now));
    // The moment of expiry already counts as expired, while no expiry at all means that it does
    // not end.
    EXPECT_FALSE(DateTimeExtension::ValidateExpire(now, now, now));
    EXPECT_TRUE(DateTimeExtension::IsEndExpire(now, now));
    EXPECT_FALSE(DateTimeExtension::IsEndExpire(now, std::nullopt));
}

TEST(DateTimeUtility, NamesTheLargestUnits) {
    // The test loads no texts, so a lookup answers with the key it was asked for, which shows the
    // chosen format.
    const auto key = [](const std::string& name) { return "NotCorrectKey(" + name + ")"; };
    const DateTime start(2024, 5, 1);
    for (const auto& [span, name] : std::vector<std::pair<TimeSpan, std::string>>{
             {{-5, 0, 0}, "minute_ago_format"},
             {{0, 59, 59}, "minute_ago_format"},
             {{1, 0, 0}, "hour_ago_format"},
             {{24, 0, 0}, "day_ago_format"},
             {TimeSpan::FromDays(30), "over_month_ago"},
         }) {
        EXPECT_EQ(DateTimeUtility::GetElapsedTimeText(start, start + span), key(name));
    }
    const std::string hours = key("daily_quest_hour_ago_format");
    EXPECT_EQ(DateTimeUtility::GetRemainingTextForTime({48, 0, 0}), key("daily_quest_day_ago_format") + hours);
    EXPECT_EQ(DateTimeUtility::GetRemainingTextForTime({3, 0, 0}, true), hours + "\n");
}

TEST(Extensions, ReshapeTextsAndLists) {
    EXPECT_EQ(Utils::SecToHHmmssString(Utils::HHmmssToSec(1, 2, 5)), "01:02:05");
    EXPECT_EQ(Utils::DateTimeToPeriod({2024, 5, 1, 9, 5, 0}, {2024, 5, 1, 17, 30, 0}), "09:05～17:30");
    // Counts characters, not bytes, and the last piece may be shorter.
    EXPECT_THAT(StringExtension::SubstringAtCount("あいうえおかき", 3), ElementsAre("あいう", "えおか", "き"));
    // Removes a written backslash and n as well as a real line break.
    EXPECT_EQ(StringExtension::ToIgnoreNewLine("a\\nb\nc"), "abc");
    EXPECT_EQ(StringExtension::ToAddValue("1a", 5), "1a");

    std::string letters = "xyz";
    // Takes the item out and puts it in at the target index, so those between move up by one.
    ListExtension::ChangeOrder(letters, 0, 2);
    EXPECT_EQ(letters, "yzx");
    ListExtension::ChangeOrder(letters, 2, 1);
    EXPECT_EQ(letters, "yxz");
    EXPECT_THROW(ListExtension::ChangeOrder(letters, 0, 3), std::out_of_range);

    using Row = std::pair<int, char>;
    const std::vector<Row> rows{{5, 'b'}, {2, 'a'}};
    // Entry n holds the value of the row with the greatest key not above n: 'a' from 2 and 'b'
    // from 5, whatever the order of the rows. Entries below the least key take its value, or the
    // initial one if given.
    EXPECT_THAT(Utility::CreateTable(rows, &Row::first, &Row::second), ElementsAre('a', 'a', 'a', 'a', 'a', 'b'));
    EXPECT_THAT(Utility::CreateTable('i', rows, &Row::first, &Row::second), ElementsAre('i', 'i', 'a', 'a', 'a', 'b'));
}

TEST(CSVUtils, SkipsCommentsAndKeepsEmptyCells) {
    EXPECT_EQ(CSVUtils::ParseCellsList("# floor\r\n1,0,,2\n3\n"), (CSVUtils::CellsList{{"1", "0", "", "2"}, {"3"}}));
}

enum class Tune { Silence, Home };

EnumAttributes AttributesOf(Tune tune) {
    return tune == Tune::Home ? EnumAttributes{.Label = "home"} : EnumAttributes{};
}

TEST(EnumAttributes, NameWhatIsMissing) {
    EXPECT_EQ(StringAttributeExtensions::GetLabel(Tune::Home), "home");
    // The message must name the attribute, the type and the value, so that the missing entry can
    // be found.
    EXPECT_THAT([] { StringAttributeExtensions::GetLabel(Tune::Silence); },
                testing::ThrowsMessage<std::invalid_argument>(testing::ContainsRegex("LabelAttribute.*Tune.*Silence")));
}

} // namespace
} // namespace Quor
