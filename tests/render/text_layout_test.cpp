/*
 * Lays out short texts and checks where lines break, how tags change glyphs, how far text shrinks
 * and where links can be hit. Most tests go from LayOutText straight to the resulting layout.
 * LineStarts reduces a layout to the character index that begins each line, which makes line
 * breaks easy to compare. Widths are either measured from a first layout without limits or chosen
 * to fit a known number of characters.
 */
#include "engine/render/text/text_layout.h"

#include <gtest/gtest.h>

#include <ctime>
#include <map>

namespace Quor {
namespace {

constexpr TextFormat Plain{.size = 20, .align = TextAlign::Left, .verticalAlign = TextVerticalAlign::Top};

/// The index of the first character of each line.
std::vector<int> LineStarts(const TextLayout& layout) {
    // A glyph at another height than the one before starts a new line. Lines without glyphs are
    // therefore not listed; use lineCount for those.
    std::vector<int> starts;
    float baseline = 0;
    for (const PlacedGlyph& glyph : layout.glyphs) {
        if (starts.empty() || glyph.position.y != baseline) {
            starts.push_back(glyph.character);
        }
        baseline = glyph.position.y;
    }
    return starts;
}

TEST(TextLayout, TagsVanishAndEverythingElseIsShown) {
    // Unknown, broken or wrongly valued tags stay in the text as typed, while a stray closing tag
    // vanishes. Text with zero alpha turns into a space. Each bad byte becomes one U+FFFD, and the
    // z after the cut-off sequence survives.
    const std::map<std::string, std::string> cases{
        {"<color=#f00>a</color><color=\"blue\">b</color><B>c</B><i>d</i>", "abcd"},
        {"<size=150%>a</size><br><link=x>b</link><rotate=90><voffset=-0.1em>c<line-height=175%>", "a\nbc"},
        {"a<alpha=#00>A<alpha=#FF>b", "a b"},
        {"</color></size>a", "a"},
        {"1 < 2 <b>and</b> 3 > 2", "1 < 2 and 3 > 2"},
        {"<color=#12345>a<size=big>b<size=nan>c<blink>d<b", "<color=#12345>a<size=big>b<size=nan>c<blink>d<b"},
        {"a\xFF\xC3z日本", "a\uFFFD\uFFFDz日本"},
        {"Ana 🇧🇷 \uFFFF", "Ana 🇧🇷 \uFFFF"},
    };
    for (const auto& [text, shown] : cases) {
        EXPECT_EQ(StripTags(text), shown);
        EXPECT_GT(LayOutText(text, Plain, {30, 30}).size.x, 0) << text;
    }
}

TEST(TextLayout, NestedTagsGiveBackTheOuterStyle) {
    const TextLayout layout =
        LayOutText("<color=red><size=40>a<color=#00f8><size=-5>b</size></color>c</size></color>d", Plain, {});
    ASSERT_EQ(layout.glyphs.size(), 4U);
    // A signed size counts from the format's size, not from the enclosing tag: 20 - 5 = 15, not
    // 35. Closing it returns to 40.
    EXPECT_EQ(layout.glyphs[1].size, 15);
    EXPECT_EQ(layout.glyphs[2].size, 40);
    EXPECT_EQ(layout.glyphs[2].color, Color::Red);
    // Outside all colour tags the glyph has no colour of its own.
    EXPECT_FALSE(layout.glyphs[3].color);
}

TEST(TextLayout, WrapsAtWordsAndNeverStartsALineWithAFullStopOrASmallKana) {
    EXPECT_EQ(LineStarts(LayOutText("one two three", Plain, {90, 0})), (std::vector{0, 8}));
    // Four characters of size 20 fit into 80, but the fifth may not start a line. The fourth moves
    // down with it, so the second line starts at 3. Indices count characters, not bytes.
    for (const char* text : {"あいうえ。おか", "あいうきゃおか", "アイウエーオカ", "アイウエㇷオカ", "アイウエｯオカ"}) {
        EXPECT_EQ(LineStarts(LayOutText(text, Plain, {80, 0})), (std::vector{0, 3})) << text;
    }
    // The empty line in the middle and the one after the last newline both count. Below, a word
    // too wide for its line is broken between characters.
    EXPECT_EQ(LayOutText("a\n\nb\n", Plain, {}).lineCount, 4);
    EXPECT_EQ(LayOutText("abc", Plain, {1, 0}).lineCount, 3);
}

TEST(TextLayout, LeavesNoWordAloneOnTheLastLine) {
    const float width = LayOutText("one two three", Plain, {}).size.x;
    const auto starts = [&](const char* text) { return LineStarts(LayOutText(text, Plain, {width, 0})); };
    // Filling the first line would leave "four" alone, so "three" joins it and the second line
    // starts at 8. The rule holds for each paragraph, not just the last: in the next cases, 19 is
    // the character after the newline.
    EXPECT_EQ(starts("one two three four"), (std::vector{0, 8}));
    EXPECT_EQ(starts("one two three four "), (std::vector{0, 8}));
    EXPECT_EQ(starts("one two three four\nand six"), (std::vector{0, 8, 19}));
    EXPECT_EQ(starts("one two three four\none two three"), (std::vector{0, 8, 19}));
    EXPECT_EQ(starts("one two three four five"), (std::vector{0, 14}));
    // Here the last word stays alone, because "twelve thirteen" would be wider than the line. The
    // same goes for "three seventeen".
    EXPECT_EQ(starts("eleven twelve thirteen"), (std::vector{0, 14}));
    EXPECT_EQ(starts("one two three seventeen"), (std::vector{0, 14}));
}

TEST(TextLayout, ShrinksOnlyAsFarAsItMust) {
    TextFormat format = Plain;
    format.minSize = 8;
    const Vector2 natural = LayOutText("Achievements", format, {}).size;
    // A box of exactly the natural size must not cause any shrinking through rounding.
    EXPECT_EQ(LayOutText("Achievements", format, natural).fontSize, 20);

    // Half the width needs about half the size, 10, and the word stays on one line. In the tiny
    // box below, shrinking stops at minSize.
    const TextLayout narrow = LayOutText("Achievements", format, {natural.x / 2, 500});
    EXPECT_EQ(narrow.lineCount, 1);
    EXPECT_NEAR(narrow.fontSize, 10, 0.2);
    EXPECT_EQ(LayOutText("Achievements", format, {5, 5}).fontSize, 8);
}

TEST(TextLayout, AccentsWithoutEndTakeNoAge) {
    // All the accents belong to a single letter. Going back over them for each new one would take
    // time that grows with the square of their number.
    constexpr int Accents = 200'000;
    std::string text = "a";
    for (int i = 0; i < Accents; ++i) {
        text += "\u0301";
    }
    // Measures processor time, so other programs on the machine hardly affect the limit of five
    // seconds.
    const std::clock_t start = std::clock();
    EXPECT_EQ(LayOutText(text, Plain, {100, 100}).lineCount, 1);
    EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
}

TEST(TextLayout, LinksFollowAlignment) {
    TextFormat format = Plain;
    format.align = TextAlign::Right;
    const TextLayout layout = LayOutText("Read the <link=\"terms\">terms</link>", format, {400, 100});
    // ASSERT, because the next line dereferences the result. The text is at the top right and y
    // counts upwards, so y = 90 is on the line and y = 10 far below it.
    ASSERT_NE(layout.LinkAt({395, 90}), nullptr);
    EXPECT_EQ(*layout.LinkAt({395, 90}), "terms");
    EXPECT_EQ(layout.LinkAt({300, 90}), nullptr);
    EXPECT_EQ(layout.LinkAt({395, 10}), nullptr);
}

} // namespace
} // namespace Quor
