/*
 * Checks decimal arithmetic on values where binary floats go astray, and conversions to integers
 * at the edges of their range. Decimals throw when a result does not fit; the integer conversions
 * tested here return a defined value instead.
 */
#include "base/decimal.h"
#include "base/numeric.h"

#include <cmath>
#include <gtest/gtest.h>

namespace Quor {
namespace {

TEST(Decimal, IsExactWhereFloatsAreNot) {
    // A float is taken at seven digits. 1.1F is really slightly more than 1.1, and a hundred times
    // that would round up to 111 instead of 110.
    const std::vector<std::pair<Decimal, std::string>> cases{
        {(100 * Decimal(1.1F)).Ceiling(), "110"},
        {Decimal(0.1) + Decimal(0.2), "0.3"},
        {Decimal(1.2345678F), "1.234568"},
        {Decimal(1000000.5F), "1000000"},
        {Decimal(999.999999999999), "999.999999999999"},
        {Decimal(2.5e20F), "250000000000000000000"},
        {Decimal(1e-40), "0"},
        {Decimal(2) / 3, "0.6666666666666666666666666667"},
        {Decimal(-100) / 3, "-33.333333333333333333333333333"},
        {Decimal(1) / Decimal(-0.008), "-125"},
        {Decimal(-2.1).Floor(), "-3"},
        {Decimal(-2.9).Ceiling(), "-2"},
        {Decimal(-2.5).RoundAwayFromZero(), "-3"},
        {Decimal(2.5).RoundHalfToEven(), "2"},
        {Decimal::Parse("-0.050"), "-0.05"},
    };
    for (const auto& [value, expected] : cases) {
        EXPECT_EQ(value.ToString(), expected);
    }
    EXPECT_EQ(Decimal(1.5) * 2, 3);
    EXPECT_LT(Decimal(-1.25), Decimal(-1.2));
}

TEST(Decimal, RefusesWhatItCannotHold) {
    EXPECT_THROW(Decimal(INT64_MAX) * INT64_MAX, std::overflow_error);
    EXPECT_THROW(Decimal(INT64_MAX).ToInt(), std::overflow_error);
    EXPECT_THROW(Decimal(std::nanf("")), std::overflow_error);
    EXPECT_THROW(Decimal(1) / 0, std::domain_error);
    EXPECT_FALSE(Decimal::TryParse("1.2.3"));
}

TEST(Numeric, IsDefinedAtTheEdges) {
    // Halves go to the even neighbour: 2.5 to 2 and -3.5 to -4.
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(RoundToInt(-3.5), -4);
    EXPECT_EQ(TruncateToInt(std::nan("")), 0);
    // A value too large for the type stops at its maximum, while WrappingAdd goes round to the
    // minimum.
    EXPECT_EQ(CeilToInt(1e20), INT32_MAX);
    EXPECT_EQ(WrappingAdd(INT32_MAX, 1), INT32_MIN);
}

} // namespace
} // namespace Quor
