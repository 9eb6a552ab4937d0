/*
 * Writes numbers by pattern, working on decimal text and not on the binary value. A ToText
 * function first turns its value into plain digits, and ReadStandardPattern tells a letter pattern
 * from a picture. Integers handle X and D themselves, while floats handle G, NaN and the
 * infinities; what remains goes through WriteDigits. There a Digits object holds the number,
 * rounds it and lays it out as a Layout asks.
 */
#include "base/decimal.h"
#include "base/format.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

namespace Quor {
namespace {

constexpr std::size_t GroupSize = 3;
constexpr std::size_t DefaultDecimals = 2;
// Significant digits that a fraction keeps before a pattern rounds it. Binary noise lies beyond
// them: 0.1F becomes 1.000000e-01 and not 0.100000001.
constexpr std::size_t FloatDigits = 7;
constexpr std::size_t DoubleDigits = 15;

/// How many digits to show on each side of the point.
struct Layout {
    std::size_t minWhole = 1;
    std::size_t minDecimals = 0;
    std::size_t maxDecimals = 0;
    bool isGrouped = false;
};

/// A pattern such as "F2". The letter is 0 for a picture of digits.
struct StandardPattern {
    char letter = 0;
    // When empty, the letter's own default applies: 2 decimals for F and N, 1 digit for D and X.
    std::optional<std::size_t> precision;
};

/// A number as decimal digits, so that rounding acts on what a reader sees and not on binary fractions.
class Digits {
public:
    /// Reads "-12.5" or "1.25e+01".
    explicit Digits(std::string_view text) : _isNegative(text.starts_with('-')) {
        text.remove_prefix(_isNegative ? 1 : 0);
        const auto mantissaAndExponent = Split(text, 'e');
        const auto wholeAndFraction = Split(mantissaAndExponent.front(), '.');
        // The point is not stored but counted: "-12.5" becomes the digits "125" with 2 of them
        // whole.
        _digits = Join(wholeAndFraction, "");
        _wholeCount = wholeAndFraction.front().size();
        if (mantissaAndExponent.size() > 1) {
            MovePoint(ParseInt(mantissaAndExponent.back()));
        }
    }

    // Rounds the digits in place, so a second call would start from the rounded number.
    std::string Write(const Layout& layout, std::string_view prefix = {}, std::string_view suffix = {}) {
        Round(layout.maxDecimals);
        // Tested after rounding, so that -0.004 with two decimals reads "0.00" and not "-0.00".
        const bool isZero = _digits.find_first_not_of('0') == std::string::npos;
        const std::string_view sign = _isNegative && !isZero ? "-" : "";
        return fmt::format("{}{}{}{}{}", sign, prefix, Whole(layout), Fraction(layout), suffix);
    }

    // Multiplies by a power of ten. Zeros are added at the end that the point moves towards, so it
    // stays inside the digits: 1.25 moved by -2 becomes "00125" with 1 whole digit, which is
    // 0.0125.
    void MovePoint(int places) {
        const auto distance = static_cast<std::size_t>(std::abs(places));
        if (places < 0) {
            _digits.insert(0, distance, '0');
        } else {
            _digits.append(distance, '0');
            _wholeCount += distance;
        }
    }

private:
    void Round(std::size_t decimals) {
        // May lie beyond the last digit; then nothing rounds up and the resize below fills with
        // zeros.
        const std::size_t kept = _wholeCount + decimals;
        const bool roundsUp = kept < _digits.size() && _digits[kept] >= '5';
        _digits.resize(kept, '0');
        if (!roundsUp) {
            return;
        }
        // The extra zero gives the carry a place to land, so a digit other than 9 is always found.
        // For 9.96 with one decimal, "99" becomes "099", then "199", and the fill leaves "100"
        // with 2 whole digits: 10.0.
        _digits.insert(0, 1, '0');
        ++_wholeCount;
        const std::size_t raised = _digits.find_last_not_of('9');
        ++_digits[raised];
        std::fill(_digits.begin() + static_cast<std::ptrdiff_t>(raised) + 1, _digits.end(), '0');
    }

    std::string Whole(const Layout& layout) const {
        std::string whole = _digits.substr(0, _wholeCount);
        // A whole part of zeros vanishes here and comes back only as far as minWhole asks, so 0.5
        // under "#.0" gives ".5".
        whole.erase(0, whole.find_first_not_of('0'));
        whole.insert(0, layout.minWhole - std::min(layout.minWhole, whole.size()), '0');
        // Commas go in from the right, so an insertion does not shift the places still to come:
        // 1234567 becomes 1234,567 and then 1,234,567.
        for (std::size_t end = whole.size(); layout.isGrouped && end > GroupSize; end -= GroupSize) {
            whole.insert(end - GroupSize, 1, ',');
        }
        return whole;
    }

    std::string Fraction(const Layout& layout) const {
        std::string fraction = _digits.substr(_wholeCount);
        // Drops the zeros that the layout leaves optional: 1.50 under "0.##" gives "1.5".
        while (fraction.size() > layout.minDecimals && fraction.back() == '0') {
            fraction.pop_back();
        }
        return fraction.empty() ? fraction : "." + fraction;
    }

    bool _isNegative;
    std::string _digits;
    std::size_t _wholeCount = 0;
};

StandardPattern ReadStandardPattern(std::string_view pattern) {
    // A letter and at most two digits; anything longer is read as a picture.
    constexpr std::size_t MaxLength = 3;
    if (pattern.empty()) {
        return {'G', std::nullopt};
    }
    const bool isStandard = pattern.size() <= MaxLength && Contains("DFGNX", ToUpper(pattern.substr(0, 1))) &&
                            pattern.find_first_not_of("0123456789", 1) == std::string_view::npos;
    if (!isStandard) {
        return {};
    }
    return {ToUpper(pattern).front(), TryParseInt(pattern.substr(1))};
}

std::size_t CountZeros(std::string_view picture) {
    return static_cast<std::size_t>(std::ranges::count(picture, '0'));
}

// Takes the digits by value, since moving the point and writing both change them. What stands
// before the first and after the last digit place is copied around the number.
std::string WritePicture(Digits digits, std::string_view pattern) {
    const std::size_t first = pattern.find_first_of("0#.");
    const std::size_t last = pattern.find_last_of("0#");
    // Without a digit place there is nowhere to put the number, and the pattern itself is the
    // result.
    if (last == std::string_view::npos) {
        return std::string(pattern);
    }
    if (Contains(pattern, "%")) {
        // 0.125 under "0.0%" reads "12.5%"; the sign itself arrives with the suffix.
        digits.MovePoint(2);
    }
    const auto sides = Split(pattern.substr(first, last + 1 - first), '.');
    const std::string fraction = sides.size() > 1 ? sides.back() : "";
    // A 0 demands a digit and a # merely allows one, so "#,0.0#" needs one whole digit and one
    // decimal, and allows two decimals.
    const Layout layout{.minWhole = CountZeros(sides.front()),
                        .minDecimals = CountZeros(fraction),
                        .maxDecimals = fraction.size(),
                        .isGrouped = Contains(sides.front(), ",")};
    return digits.Write(layout, pattern.substr(0, first), pattern.substr(last + 1));
}

/// The patterns that all kinds of number share.
std::string WriteDigits(std::string_view plainText, std::string_view pattern) {
    const auto [letter, precision] = ReadStandardPattern(pattern);
    if (letter == 0) {
        return WritePicture(Digits(plainText), pattern);
    }
    // The precision of G has no effect here; WriteFraction deals with G before it calls this.
    if (letter == 'G') {
        return std::string(plainText);
    }
    if (letter != 'F' && letter != 'N') {
        throw FormatError(fmt::format("the pattern \"{}\" is for integers only", pattern));
    }
    const std::size_t decimals = precision.value_or(DefaultDecimals);
    return Digits(plainText).Write({.minDecimals = decimals, .maxDecimals = decimals, .isGrouped = letter == 'N'});
}

template <class Fraction>
std::string WriteFraction(Fraction value, std::string_view pattern, std::size_t trustedDigits) {
    // NaN and the infinities have no digits that the Digits class could read, so they leave before
    // any pattern applies.
    if (std::isnan(value)) {
        return "NaN";
    }
    if (std::isinf(value)) {
        return value < 0 ? "-Infinity" : "Infinity";
    }
    const auto [letter, precision] = ReadStandardPattern(pattern);
    if (letter != 'G') {
        // One digit stands before the point, hence the 1 less: 12.5F gives "1.250000e+01", which
        // has 7 digits.
        return WriteDigits(fmt::format("{:.{}e}", value, trustedDigits - 1), pattern);
    }
    // Catches negative zero too, which would otherwise read "-0".
    if (value == 0) {
        return "0";
    }
    return ToUpper(precision ? fmt::format("{:.{}g}", value, *precision) : fmt::format("{}", value));
}

} // namespace

std::string ToText(std::int64_t value, std::string_view pattern) {
    const auto [letter, precision] = ReadStandardPattern(pattern);
    if (letter == 'X') {
        // The cast shows negative numbers in two's complement, so -1 gives sixteen f's whatever
        // the smaller precision.
        const std::string digits = fmt::format("{:0{}x}", static_cast<std::uint64_t>(value), precision.value_or(1));
        return pattern.front() == 'X' ? ToUpper(digits) : digits;
    }
    if (letter == 'D') {
        // At least one digit, or 0 under "D0" would be an empty text. The sign is not counted: -7
        // under "D3" gives "-007".
        return Digits(std::to_string(value)).Write({.minWhole = std::max<std::size_t>(precision.value_or(1), 1)});
    }
    return WriteDigits(std::to_string(value), pattern);
}

std::string ToText(float value, std::string_view pattern) {
    return WriteFraction(value, pattern, FloatDigits);
}

std::string ToText(double value, std::string_view pattern) {
    return WriteFraction(value, pattern, DoubleDigits);
}

std::string ToText(const Decimal& value, std::string_view pattern) {
    return WriteDigits(value.ToString(), pattern);
}

} // namespace Quor
