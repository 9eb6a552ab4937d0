/*
 * Does base-10 arithmetic in 256-bit integers and cuts the results to 96 bits with at most 28
 * decimals. An operator lifts its operands into Exact, brings them to one scale where it must, and
 * computes without loss, or in a division with more digits than can be kept. Fit then takes the
 * largest scale at which the rounded units fit, and strips trailing zeros. Parsing and the
 * conversions from floating point end in the same step, so equal numbers get equal members.
 */
#include "base/decimal.h"

#include "base/text.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <limits>
#include <stdexcept>

#include <fmt/format.h>

namespace Quor {
namespace {

/// Holds the product of any two decimals.
__extension__ using Wide = _BitInt(256);

constexpr int MaxScale = 28;
constexpr Wide MaxUnits = (Wide{1} << 96) - 1;
// 10^75 is well below 2^255, about 5.8 x 10^76, so DivideRounded can still double a rest smaller
// than the largest table entry.
constexpr int MaxWideDigits = 75;
constexpr int FloatPrecision = 7;
constexpr int DoublePrecision = 15;
constexpr int DoubleBits = std::numeric_limits<double>::digits;

constexpr auto PowersOfTen = [] {
    std::array<Wide, MaxWideDigits + 1> powers{1};
    for (std::size_t index = 1; index < powers.size(); ++index) {
        powers[index] = powers[index - 1] * 10;
    }
    return powers;
}();

enum class Rounding { Floor, Ceiling, Truncate, HalfAwayFromZero, HalfToEven };

Wide PowerOfTen(int exponent) {
    // at() throws for an exponent above 75, and for a negative one, which turns into a huge index.
    return PowersOfTen.at(static_cast<std::size_t>(exponent));
}

Wide Magnitude(Wide value) {
    return value < 0 ? -value : value;
}

/// Division of 256-bit numbers is a loop over their bits, and nearly all values in play fit a register.
Wide Quotient(Wide dividend, Wide divisor) {
    // Testing magnitudes leaves out INT64_MIN, so INT64_MIN / -1, which overflows, cannot reach
    // the 64-bit division.
    if (Magnitude(dividend) <= INT64_MAX && Magnitude(divisor) <= INT64_MAX) {
        return static_cast<std::int64_t>(dividend) / static_cast<std::int64_t>(divisor);
    }
    return dividend / divisor;
}

/// The divisor is positive.
Wide DivideRounded(Wide dividend, Wide divisor, Rounding rounding) {
    const Wide truncated = Quotient(dividend, divisor);
    // Comparing twice the rest with the divisor finds an exact half without halving an odd
    // divisor. For -25 / 10 the quotient is -2 and this is 10, a tie.
    const Wide twiceRest = Magnitude(dividend - truncated * divisor) * 2;
    if (twiceRest == 0) {
        return truncated;
    }
    // The sign comes from the dividend because the quotient may be 0: -1 / 2 gives 0, and one step
    // away from zero is -1.
    const Wide outwards = dividend < 0 ? truncated - 1 : truncated + 1;
    switch (rounding) {
    case Rounding::Floor:
        return std::min(truncated, outwards);
    case Rounding::Ceiling:
        return std::max(truncated, outwards);
    case Rounding::HalfAwayFromZero:
        return twiceRest >= divisor ? outwards : truncated;
    case Rounding::HalfToEven:
        return twiceRest > divisor || (twiceRest == divisor && (truncated & 1) != 0) ? outwards : truncated;
    case Rounding::Truncate:
        break;
    }
    return truncated;
}

[[noreturn]] void ThrowOverflow() {
    throw std::overflow_error("a decimal value is out of range");
}

} // namespace

/// An intermediate result that has not been cut to the size of a decimal yet.
struct Decimal::Exact {
    Wide units;
    int scale;

    static Exact Of(const Decimal& value) { return {value._units, value._scale}; }

    // The larger scale must not be below this one, since a negative exponent makes PowerOfTen
    // throw.
    Wide UnitsAt(int largerScale) const { return units * PowerOfTen(largerScale - scale); }

    Exact Rounded(int decimals, Rounding rounding) const {
        if (scale <= decimals) {
            return *this;
        }
        // More digits are dropped than the units can have, so nothing is left. Parsing "1e-200"
        // comes here with a scale of 200 and 28 decimals to keep.
        if (scale - decimals > MaxWideDigits) {
            return {0, 0};
        }
        return {DivideRounded(units, PowerOfTen(scale - decimals), rounding), decimals};
    }

    std::optional<Decimal> TryFit() const {
        // Starts with the most decimals and gives up one at a time. Each attempt rounds the
        // original units, since rounding a rounded value can go wrong: 3.49 would become 3.5 and
        // then 4.
        for (int decimals = std::min(scale, MaxScale); decimals >= 0; --decimals) {
            const Exact rounded = Rounded(decimals, Rounding::HalfToEven);
            if (Magnitude(rounded.units) <= MaxUnits) {
                return WithoutTrailingZeros(static_cast<Units>(rounded.units), rounded.scale);
            }
        }
        return std::nullopt;
    }

    Decimal Fit() const {
        const auto result = TryFit();
        if (!result) {
            ThrowOverflow();
        }
        return *result;
    }

    /// The nearest value of so many digits, and of two equally near the even one.
    static Decimal Nearest(double value, int significantDigits) {
        constexpr double Vanishing = 1e-30;
        constexpr double TooLarge = 1e29;
        const double size = std::abs(value);
        if (size < Vanishing) {
            return {};
        }
        // Written as a negation so that NaN, for which < is false, throws along with infinity.
        if (!(size < TooLarge)) {
            ThrowOverflow();
        }
        int exponent = 0;
        // frexp gives a fraction of 53 bits, which ldexp scales to a whole number without loss.
        // For 0.75 that is 3 x 2^51, which the next steps shorten to 3 with an exponent of -2.
        auto mantissa = static_cast<std::int64_t>(std::ldexp(std::frexp(value, &exponent), DoubleBits));
        // The value is now mantissa x 2^exponent. Without its trailing zeros the mantissa is short.
        const int zeros = std::countr_zero(static_cast<std::uint64_t>(mantissa));
        mantissa >>= zeros;
        exponent += zeros - DoubleBits;

        int firstDigit = static_cast<int>(std::floor(std::log10(size)));
        if (size < std::pow(10.0, firstDigit)) {
            --firstDigit; // The logarithm was rounded up to a whole one.
        }
        // Leaves significantDigits digits in the units. 1.1F gets scale 6 and 1100000 units, which
        // Fit shortens to 1.1. 123456792.0F gets scale -2 and 1234568 units, and becomes
        // 123456800.
        const int scale = significantDigits - 1 - firstDigit;
        const Wide dividend = (mantissa * PowerOfTen(std::max(scale, 0))) << std::max(exponent, 0);
        const Wide divisor = PowerOfTen(std::max(-scale, 0)) << std::max(-exponent, 0);
        const Wide units = DivideRounded(dividend, divisor, Rounding::HalfToEven);
        return Exact{units * PowerOfTen(std::max(-scale, 0)), std::max(scale, 0)}.Fit();
    }

    // Keeps the smallest-scale rule on which the defaulted == depends: 2500 with scale 3 becomes
    // 25 with scale 1. Zero ends at scale 0.
    static Decimal WithoutTrailingZeros(Units units, int scale) {
        while (scale > 0 && units % 10 == 0) {
            units /= 10;
            --scale;
        }
        return {units, scale};
    }
};

Decimal::Decimal(float value) : Decimal(Exact::Nearest(value, FloatPrecision)) {}

Decimal::Decimal(double value) : Decimal(Exact::Nearest(value, DoublePrecision)) {}

// "1.5e3" becomes the digits 15 with scale -2, which two appended zeros turn into 1500 with scale
// 0. Malformed text and values that are too large give nullopt.
std::optional<Decimal> Decimal::TryParse(std::string_view text) {
    constexpr int MaxExponent = 400;
    const std::string number = Trim(text);
    const std::size_t exponentAt = number.find_first_of("eE");
    const auto exponent = exponentAt == std::string::npos ? 0 : TryParseInt(number.substr(exponentAt + 1));
    if (!exponent || *exponent > MaxExponent || *exponent < -MaxExponent) {
        return std::nullopt;
    }

    const std::size_t signLength = number.starts_with('-') || number.starts_with('+') ? 1 : 0;
    std::string digits = number.substr(0, exponentAt).substr(signLength);
    int scale = -*exponent;
    if (const std::size_t point = digits.find('.'); point != std::string::npos) {
        digits.erase(point, 1);
        scale += static_cast<int>(digits.size() - point);
    }
    if (digits.empty() || digits.find_first_not_of("0123456789") != std::string::npos) {
        return std::nullopt;
    }
    if (scale < 0) {
        digits.append(static_cast<std::size_t>(-scale), '0');
    }
    // 75 digits stay below 10^75, so the loop below cannot overflow Wide.
    if (digits.size() > MaxWideDigits) {
        return std::nullopt;
    }

    Wide units = 0;
    for (const char digit : digits) {
        units = units * 10 + (digit - '0');
    }
    return Exact{number.starts_with('-') ? -units : units, std::max(scale, 0)}.TryFit();
}

Decimal Decimal::Parse(std::string_view text) {
    const auto value = TryParse(text);
    if (!value) {
        throw FormatError(fmt::format("\"{}\" is not a decimal number", text));
    }
    return *value;
}

// Rounds towards negative infinity, so -2.5 becomes -3.
Decimal Decimal::Floor() const {
    return Exact::Of(*this).Rounded(0, Rounding::Floor).Fit();
}

Decimal Decimal::Ceiling() const {
    return Exact::Of(*this).Rounded(0, Rounding::Ceiling).Fit();
}

Decimal Decimal::Truncate() const {
    return Exact::Of(*this).Rounded(0, Rounding::Truncate).Fit();
}

Decimal Decimal::RoundAwayFromZero(int decimals) const {
    return Exact::Of(*this).Rounded(decimals, Rounding::HalfAwayFromZero).Fit();
}

Decimal Decimal::RoundHalfToEven(int decimals) const {
    return Exact::Of(*this).Rounded(decimals, Rounding::HalfToEven).Fit();
}

Decimal Decimal::Abs() const {
    return _units < 0 ? -*this : *this;
}

std::int32_t Decimal::ToInt() const {
    const std::int64_t whole = ToLong();
    if (whole < INT32_MIN || whole > INT32_MAX) {
        ThrowOverflow();
    }
    return static_cast<std::int32_t>(whole);
}

std::int64_t Decimal::ToLong() const {
    // After Truncate the scale is 0, so the units are the whole number itself.
    const Units whole = Truncate()._units;
    if (whole < INT64_MIN || whole > INT64_MAX) {
        ThrowOverflow();
    }
    return static_cast<std::int64_t>(whole);
}

std::string Decimal::ToString() const {
    // The padding guarantees a digit before the point: 5 units with scale 2 print as "005" and
    // become "0.05". Abs keeps the minus sign out of the padded width.
    std::string text = fmt::format("{:0{}}", Abs()._units, _scale + 1);
    if (_scale > 0) {
        text.insert(text.end() - _scale, '.');
    }
    return _units < 0 ? "-" + text : text;
}

Decimal operator+(const Decimal& left, const Decimal& right) {
    using Exact = Decimal::Exact;
    const int scale = std::max(left._scale, right._scale);
    return Exact{Exact::Of(left).UnitsAt(scale) + Exact::Of(right).UnitsAt(scale), scale}.Fit();
}

Decimal operator*(const Decimal& left, const Decimal& right) {
    // Two 96-bit factors need at most 192 bits. 100 x 1.1 is 1100 units with scale 1, which Fit
    // turns into 110.
    return Decimal::Exact{Wide{left._units} * right._units, left._scale + right._scale}.Fit();
}

Decimal operator/(const Decimal& left, const Decimal& right) {
    using Exact = Decimal::Exact;
    if (right._units == 0) {
        throw std::domain_error("division by zero");
    }
    // At a common scale the powers of ten cancel, so 1 / 0.25 becomes 100 / 25.
    const int commonScale = std::max(left._scale, right._scale);
    const Wide divisor = Magnitude(Exact::Of(right).UnitsAt(commonScale));
    Wide rest = Magnitude(Exact::Of(left).UnitsAt(commonScale));

    // Long division, until it comes out even or has one digit more than a decimal keeps.
    Exact quotient{Quotient(rest, divisor), 0};
    rest -= quotient.units * divisor;
    // 1 / 3 stops with 29 threes at scale 29 and a rest. The 1 appended below makes scale 30, and
    // Fit rounds that to 28 threes.
    while (rest != 0 && quotient.scale <= MaxScale && quotient.units <= MaxUnits) {
        const Wide digit = Quotient(rest * 10, divisor);
        rest = rest * 10 - digit * divisor;
        quotient = {quotient.units * 10 + digit, quotient.scale + 1};
    }
    if (rest != 0) {
        // A last non-zero digit keeps the rounding from seeing an exact half.
        quotient = {quotient.units * 10 + 1, quotient.scale + 1};
    }
    const bool isNegative = (left._units < 0) != (right._units < 0);
    return isNegative ? -quotient.Fit() : quotient.Fit();
}

std::strong_ordering operator<=>(const Decimal& left, const Decimal& right) {
    // Compares at a common scale without rounding: 1.5 and 1.25 become 150 and 125.
    const int scale = std::max(left._scale, right._scale);
    return Decimal::Exact::Of(left).UnitsAt(scale) <=> Decimal::Exact::Of(right).UnitsAt(scale);
}

} // namespace Quor
