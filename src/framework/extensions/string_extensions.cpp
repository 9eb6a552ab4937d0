/*
 * Wraps texts in rich-text tags, and cleans, cuts or parses them. The functions share no state and
 * return new values, so tags can be nested by passing one result to the next. The named colours
 * all go through `Coloring` and the named sizes through `Resize`, which makes those two the place
 * to change the markup.
 */
#include "framework/extensions/string_extensions.h"

#include "base/format.h"
#include "base/numeric.h"
#include "base/text.h"

namespace Quor {
namespace {

constexpr int SmallSize = 9;
constexpr int MediumSize = 11;
constexpr int LargeSize = 16;
constexpr std::string_view WrittenLineFeed = "\\n";

} // namespace

std::string StringExtension::Coloring(std::string_view text, std::string_view color) {
    return Format("<color={0}>{1}</color>", color, text);
}

std::string StringExtension::Red(std::string_view text) {
    return Coloring(text, "red");
}

std::string StringExtension::Green(std::string_view text) {
    return Coloring(text, "green");
}

std::string StringExtension::Blue(std::string_view text) {
    return Coloring(text, "blue");
}

std::string StringExtension::Yellow(std::string_view text) {
    return Coloring(text, "yellow");
}

std::string StringExtension::Resize(std::string_view text, int size) {
    return Format("<size={0}>{1}</size>", size, text);
}

std::string StringExtension::Small(std::string_view text) {
    return Resize(text, SmallSize);
}

std::string StringExtension::Medium(std::string_view text) {
    return Resize(text, MediumSize);
}

std::string StringExtension::Large(std::string_view text) {
    return Resize(text, LargeSize);
}

std::string StringExtension::Bold(std::string_view text) {
    return Format("<b>{0}</b>", text);
}

std::string StringExtension::Italic(std::string_view text) {
    return Format("<i>{0}</i>", text);
}

std::string StringExtension::Hyperlink(std::string_view text, std::string_view url) {
    return Format("<link={0}>{1}</link>", url, text);
}

Color StringExtension::ToColor(std::string_view text) {
    return ParseColor(text).value_or(Color::Clear);
}

std::vector<std::string> StringExtension::SubstringAtCount(std::string_view text, int count) {
    std::vector<std::string> pieces;
    const int length = Utf16Length(text);
    // Lengths are in UTF-16 units. Seven units with a count of 3 start pieces at 0, 3 and 6, the
    // last one being shorter. A count of zero or less gives no pieces, as the loop could not
    // advance.
    for (int start = 0; count > 0 && start < length; start += count) {
        pieces.push_back(Utf16Substring(text, start, count));
    }
    return pieces;
}

std::string StringExtension::ToNormalizationNewLine(std::string_view text) {
    return Replace(text, WrittenLineFeed, "\n");
}

std::string StringExtension::ToIgnoreNewLine(std::string_view text) {
    // Normalising first lets one replacement remove both the written and the real line feeds.
    return Replace(ToNormalizationNewLine(text), "\n", "");
}

std::string StringExtension::ToNormalizationSpace(std::string_view text) {
    // A letter with zero alpha holds the place of the space, and the second tag returns to full
    // alpha for what follows.
    return Replace(text, " ", "<alpha=#00>A<alpha=#FF>");
}

std::string StringExtension::ToIgnoreSpace(std::string_view text) {
    // U+3000 is the full-width space of Japanese text.
    return Replace(Replace(text, " ", ""), "\u3000", "");
}

std::string StringExtension::ToParseSlash(std::string_view text) {
    // This also turns a written "\n" into "/n", so line feeds have to be normalised before it.
    return Replace(text, "\\", "/");
}

std::string StringExtension::ToAddValue(std::string_view text, int value) {
    const auto number = TryParseInt(text);
    // The sum wraps around on overflow: "2147483647" plus 1 gives "-2147483648".
    return number ? ToText(WrappingAdd(*number, value)) : std::string(text);
}

std::vector<std::int64_t> QuorStringExtensions::ParseLongToList(std::span<const std::string> texts) {
    std::vector<std::int64_t> numbers;
    for (const std::string& text : texts) {
        // The 0 keeps one number per text, so that positions in both lists still correspond.
        numbers.push_back(TryParseLong(text).value_or(0));
    }
    return numbers;
}

std::string QuorStringExtensions::ResourceLoadErrorColor(std::string_view text) {
    return StringExtension::Coloring(text, "#87ceeb");
}

} // namespace Quor
