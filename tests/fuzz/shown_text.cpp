// Puts a text together from characters of every block, the rich-text tags and the markup of web pages, and then lays it
// out and draws it: as a text of the game, and as a page. Spans stay small, because pages that take too much are none
// of the layout's business: `TryInCopy` refuses them.

#include "base/text.h"
#include "engine/render/draw_list.h"
#include "engine/render/pictures/atlas.h"
#include "engine/render/pictures/texture.h"
#include "engine/render/text/text_layout.h"
#include "platform/web/page_layout.h"

#include <fmt/format.h>
#include <fuzzer/FuzzedDataProvider.h>

namespace {

using namespace Quor;

// Includes closing tags without an opening one, single brackets and half of a flag's pair of
// letters. The link names the style sheet "x" that ShowAsPage supplies.
const auto Pieces =
    Split("word |長い文章。|\n|<br>|<b>|</b>|</color>|</size>|</link>|</rotate>|</voffset>|<|>|'|&amp;|&#x1F1E6;|"
          "<link rel=stylesheet href=x>|<!-- -->",
          '|');
/// Tags of the game's texts that take a value.
const auto TextTags = Split("color|alpha|size|rotate|voffset|line-height|link", '|');
// Some entries bring attributes, which then also end up in closing tags and selectors, as broken
// markup does.
const auto Elements = Split(
    "html|body|div|p|span|b|a href=x|img src=x|h1|svg|ul|li|table|tbody|tr|td|th colspan=3|td rowspan=2|hr|input", '|');
const auto Styles = Split(
    "display: none|display: inline|display: block|display: inline-block|display: table|display: inline-table|"
    "display: table-row|display: table-cell|display: table-row-group|display: table-caption|display: list-item|"
    "position: absolute|position: fixed|position: relative|float: left|float: right|clear: both|white-space: pre|"
    "white-space: nowrap|overflow: hidden|border: 1px solid red|border-collapse: collapse|list-style: square inside|"
    "background: url(x)|content: 'x'|vertical-align: middle|text-align: right",
    '|');
const auto Lengths =
    Split("width|height|min-width|max-height|margin|padding|left|top|font-size|line-height|text-indent|"
          "vertical-align|border-spacing|border-radius",
          '|');
// Shared by the game's tags and the page's lengths. Colours and a bare x are among them, so that
// values of the wrong kind are tried too, as are numbers too large for an int or a float.
const auto Numbers =
    Split("0|-1|3|50px|-20px|100%|+150%|-0.2em|1e9|1e99|2147483647|2147483647px|-99999999999px|#f00|red|#80|x", '|');

// The list must not be empty. With no bytes left, this returns its first entry.
const std::string& Pick(FuzzedDataProvider& choices, const std::vector<std::string>& list) {
    return list[choices.ConsumeIntegralInRange<std::size_t>(0, list.size() - 1)];
}

std::string StyleList(FuzzedDataProvider& choices) {
    std::string styles;
    for (int count = choices.ConsumeIntegralInRange(0, 3); count > 0; --count) {
        // Either a whole declaration or a length with any of the numbers, for instance "margin:
        // 1e99".
        styles +=
            choices.ConsumeBool() ? Pick(choices, Styles) : Pick(choices, Lengths) + ": " + Pick(choices, Numbers);
        styles += choices.ConsumeBool() ? " !important; " : "; ";
    }
    return styles;
}

std::string Character(FuzzedDataProvider& choices) {
    std::string character;
    // The range takes in zero and the surrogates, which are not characters of their own.
    AppendCodePoint(character, choices.ConsumeIntegralInRange<char32_t>(0, 0x10FFFF));
    return character;
}

std::string Piece(FuzzedDataProvider& choices) {
    switch (choices.ConsumeIntegralInRange(0, 6)) {
    case 0:
        return Character(choices);
    case 1:
        return fmt::format("<{}={}>", Pick(choices, TextTags), Pick(choices, Numbers));
    // Opening tags get two of the seven numbers, so elements nest more often than they are closed.
    case 2:
    case 3:
        return fmt::format(R"(<{} style="{}">)", Pick(choices, Elements), StyleList(choices));
    case 4:
        return fmt::format("</{}>", Pick(choices, Elements));
    case 5:
        // Doubled braces come out as single ones, so this writes a rule such as "p:before, p
        // {float: left; }".
        return fmt::format("<style>{}:before, p {{{}}}</style>", Pick(choices, Elements), StyleList(choices));
    default:
        return Pick(choices, Pieces);
    }
}

std::string Compose(FuzzedDataProvider& choices) {
    constexpr std::size_t LongestText = 10'000;
    std::string text;
    // The length is checked before a piece is added, so the text can exceed the limit by one
    // piece. Each piece uses up at least one byte, which ends the loop for short inputs.
    while (choices.remaining_bytes() > 0 && text.size() < LongestText) {
        text += Piece(choices);
    }
    return text;
}

/// How a text of the game is shown.
struct Appearance {
    TextFormat Format;
    Vector2 Box;

    explicit Appearance(FuzzedDataProvider& choices) {
        const auto number = [&](float least, float most) { return choices.ConsumeFloatingPointInRange(least, most); };
        // The least size may be larger than the size itself, and the box may be empty.
        // Initialisers in braces run from left to right, so the bytes are consumed in a fixed
        // order.
        Format = {.size = number(1, 200), .minSize = number(0, 40), .bold = choices.ConsumeBool()};
        Box = {number(0, 800), number(0, 800)};
    }
};

// Takes the text through layout, batches and texture updates, which is as far as it gets without a
// graphics device.
void ShowAsText(const std::string& text, const Appearance& appearance) {
    DrawList list;
    list.AddText({}, LayOutText(text, appearance.Format, appearance.Box), {.outlineWidth = 2});
    for (const DrawBatch& batch : list.Batches()) {
        batch.texture->TakePatches(); // As the graphics device would.
    }
    // The atlas outlives the input, so it has to be given the chance to make room between texts.
    Atlas::Instance().CompactIfCrowded();
}

void ShowAsPage(const std::string& text) {
    // The same text serves as page and as style sheet, so the parser of each also meets the
    // other's syntax. The sheet names itself in an import, which must not lead to endless loading.
    Web::LayOutPage({.Html = text, .StyleSheets = {{"x", "p { color: red } @import url(x); " + text}}}, {640, 900});
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    FuzzedDataProvider choices(data, size);
    // Drawn before the text, because Compose may use up all the bytes that are left.
    const Appearance appearance(choices);
    const std::string text = Compose(choices);
    ShowAsText(text, appearance);
    ShowAsPage(text);
    return 0;
}
