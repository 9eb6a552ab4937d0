/*
 * Checks the text helpers, the formatter and the insertion-ordered map against exact results, many
 * of them for edge cases: empty pieces, malformed bytes, halves in rounding, erased keys.
 */
#include "base/text.h"

#include "base/decimal.h"
#include "base/format.h"
#include "base/ordered_map.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

using Texts = std::vector<std::string>;

TEST(Text, SplitsAndTrims) {
    EXPECT_EQ(Split("1,0,,2,", ','), (Texts{"1", "0", "", "2", ""}));
    EXPECT_EQ(Split("", ';'), Texts{""});
    EXPECT_EQ(Split(";a;;b", ';', EmptyPieces::Remove), (Texts{"a", "b"}));
    // A pair of \r\n, a lone \r and a lone \n each end one line, and the last break opens no
    // further line, whereas the comma at the end of the first Split does yield an empty piece.
    EXPECT_EQ(SplitLines("a\r\nb\rc\n\nd\n"), (Texts{"a", "b", "c", "", "d"}));
    EXPECT_EQ(Replace("aXXbXX", "XX", "X"), "aXbX");
    EXPECT_EQ(Trim("\u3000 a b\t\n"), "a b");
}

TEST(Text, CountsInUtf16UnitsAndSurvivesMalformedBytes) {
    const std::string text = "aéあ😀z";
    // The emoji takes two UTF-16 units and the others one each, so 1 + 1 + 1 + 2 + 1 = 6.
    EXPECT_EQ(Utf16Length(text), 6);
    EXPECT_EQ(ToUtf16(text), u"aéあ😀z");
    EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
    EXPECT_EQ(Utf16Substring(text, 2, 2), "あ😀");
    // Each malformed byte becomes its own U+FFFD, even the two bytes of the sequence that is cut
    // short.
    EXPECT_EQ(ToUtf16("\xC0\x80-\xE3\x81"), u"\uFFFD\uFFFD-\uFFFD\uFFFD");
}

TEST(Text, ParsesNumbersStrictly) {
    EXPECT_EQ(TryParseInt(" +12 "), 12);
    EXPECT_EQ(TryParseLong("-4294967296"), -4294967296);
    for (const char* bad : {"", "1a", "1.0", "+-1", "2147483648", "1,000"}) {
        EXPECT_FALSE(TryParseInt(bad)) << bad;
    }
    EXPECT_EQ(TryParseFloat("1,234.5e1"), 12345.0F);
    for (const char* bad : {"", "nan", "inf", "1.2,3", "0x10"}) {
        EXPECT_FALSE(TryParseFloat(bad)) << bad;
    }
    EXPECT_THROW(ParseInt("x"), FormatError);
}

TEST(Format, FillsPlaceholders) {
    // Halves round away from zero by the digits a value prints with: 2.675F lies just below 2.675
    // in binary and still gives 2.68. A result of zero loses its minus sign.
    const std::vector<std::pair<std::string, std::string>> cases{
        {Format("{1}{0}{1}", "a", std::string("b")), "bab"},
        {Format("{{{0}}} }}", true), "{True} }"},
        {Format("{0,0:D4}|{0, 3}|{0,-3}|{0:d2}|{0:x2}", 10), "0010| 10|10 |10|0a"},
        {Format("{0:00} {1:00} {2:D2}", 5, 100, -5), "05 100 -05"},
        {Format("{0:#,0} {1:#,0} {2:N0}", 1234567, 0, -1000), "1,234,567 0 -1,000"},
        {Format("{0:0.0} {1:#0.00} {2:0.##}", 9.95F, 0.005, 1.5), "10.0 0.01 1.5"},
        {Format("{0:F2} {1:F0} {2:F1}", 2.675F, -2.5, -0.01), "2.68 -3 0.0"},
        {Format("{0} {1} {2} {3:G7}", 0.1F, 3.0F, 1.5, 2.9999998F), "0.1 3 1.5 3"},
        {Format("{0} {0:F2}", Decimal(125) / 10), "12.5 12.50"},
    };
    for (const auto& [actual, expected] : cases) {
        EXPECT_EQ(actual, expected);
    }
    for (const char* bad : {"{1}", "{0", "}", "{}", "{a}", "{0,x}", "{0,2000000000}"}) {
        EXPECT_THROW(Format(bad, 1), FormatError) << bad;
    }
}

TEST(OrderedMap, KeepsInsertionOrderAcrossRemoval) {
    OrderedMap<int, int> map{{9, 1}, {3, 2}, {5, 3}};
    map.erase(3);
    map[1] += 4;
    map[9] = 7;
    // 1 is new and goes to the end with 0 + 4, while 9 keeps its place when it is overwritten.
    EXPECT_EQ(map.Keys(), (std::vector{9, 5, 1}));
    EXPECT_EQ(map.Values(), (std::vector{7, 3, 4}));
    EXPECT_THROW(map.at(3), std::out_of_range);
    EXPECT_THROW(map.Add(5, 0), std::invalid_argument);
}

} // namespace
} // namespace Quor
