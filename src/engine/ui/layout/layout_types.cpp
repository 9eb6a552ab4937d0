/*
 * Does the arithmetic for edges and extents, and reads layout values from their text form. Each
 * ParseField overload returns whether the text was valid and handles its special words before
 * passing the rest to a more general parser. A failed parse may leave the value already changed,
 * so callers should use it only on success.
 */
#include "engine/ui/layout/layout_types.h"

#include "engine/scene/fields.h"

#include <algorithm>

namespace Quor {
namespace {

bool ApplyAnchorWord(std::string_view word, Anchor& anchor) {
    if (word == "left" || word == "right") {
        return ParseField(word, anchor.Horizontal);
    }
    if (word == "top" || word == "bottom") {
        return ParseField(word, anchor.Vertical);
    }
    // "center" sets nothing here, because the caller has already centred both axes.
    return word == "center";
}

} // namespace

Rect Edges::Inset(Rect area) const {
    return {area.x + Left, area.y + Bottom, area.width - Sum(Axis::X), area.height - Sum(Axis::Y)};
}

Rect Edges::Outset(Rect area) const {
    return Edges{-Top, -Right, -Bottom, -Left}.Inset(area);
}

Extent Extent::AtLeast(Extent other) const {
    return {std::max(Least, other.Least), std::max(Preferred, other.Preferred)};
}

bool ParseField(std::string_view text, Edges& value) {
    const std::vector<float> numbers = ParseNumbers(text);
    constexpr std::size_t SideCount = 4;
    if (numbers.empty() || numbers.size() > SideCount) {
        return false;
    }
    value.Top = numbers[0];
    // Missing sides copy others: "4 8" gives 4 at top and bottom and 8 at the sides, and with
    // three numbers the left repeats the right.
    value.Right = numbers.size() > 1 ? numbers[1] : value.Top;
    value.Bottom = numbers.size() > 2 ? numbers[2] : value.Top;
    value.Left = numbers.size() > 3 ? numbers[3] : value.Right;
    return true;
}

bool ParseField(std::string_view text, Length& value) {
    value = {.Fits = text == "fit"};
    // "auto" leaves `Units` empty and `Fits` false; only other words reach the number parser.
    return value.Fits || text == "auto" || ParseField(text, value.Units.emplace());
}

bool ParseField(std::string_view text, Alignment& value) {
    if (text == "left" || text == "top") {
        value = Alignment::Start;
        return true;
    }
    if (text == "right" || text == "bottom") {
        value = Alignment::End;
        return true;
    }
    // The explicit template argument picks the general parser; a plain call would choose this
    // overload again and recurse forever.
    return ParseField<Alignment>(text, value);
}

bool ParseField(std::string_view text, Anchor& value) {
    value = {};
    if (text == "none") {
        return true;
    }
    if (text == "fill") {
        value = {Alignment::Stretch, Alignment::Stretch};
        return true;
    }
    // Both axes are centred first, then each word overrides its own: "top-center" ends up at the
    // top and centred horizontally.
    if (text.find("center") != std::string_view::npos) {
        value = {Alignment::Center, Alignment::Center};
    }
    const auto hyphen = text.find('-');
    return ApplyAnchorWord(text.substr(0, hyphen), value) &&
           (hyphen == std::string_view::npos || ApplyAnchorWord(text.substr(hyphen + 1), value));
}

} // namespace Quor
