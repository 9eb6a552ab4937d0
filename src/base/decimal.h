#pragma once

#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Quor {

/// An exact base-10 number: a 96-bit integer with up to 28 of its digits after the point. Damage, stats and prices
/// use it, so that 100 x 1.1 rounds up to 110 and not to 111.
///
/// A result with too many digits is rounded half to even. One that is too large throws `std::overflow_error`, and a
/// division by zero throws `std::domain_error`.
class Decimal {
public:
    constexpr Decimal() = default;

    template <std::integral Integer>
    constexpr Decimal(Integer value) : _units(value) {}

    /// Takes 7 significant digits of a float and 15 of a double, so 1.1F is exactly 1.1.
    explicit Decimal(float value);
    explicit Decimal(double value);

    static std::optional<Decimal> TryParse(std::string_view text);
    static Decimal Parse(std::string_view text);

    Decimal Floor() const;
    Decimal Ceiling() const;
    Decimal Truncate() const;
    Decimal RoundAwayFromZero(int decimals = 0) const;
    Decimal RoundHalfToEven(int decimals = 0) const;
    Decimal Abs() const;

    /// Towards zero. Throws `std::overflow_error` when the value does not fit.
    std::int32_t ToInt() const;
    std::int64_t ToLong() const;

    /// Plain digits without trailing zeros: "12.5", "-3".
    std::string ToString() const;

    Decimal operator-() const { return {-_units, _scale}; }
    friend Decimal operator+(const Decimal& left, const Decimal& right);
    friend Decimal operator-(const Decimal& left, const Decimal& right) { return left + -right; }
    friend Decimal operator*(const Decimal& left, const Decimal& right);
    friend Decimal operator/(const Decimal& left, const Decimal& right);
    Decimal& operator+=(const Decimal& other) { return *this = *this + other; }
    Decimal& operator-=(const Decimal& other) { return *this = *this - other; }
    Decimal& operator*=(const Decimal& other) { return *this = *this * other; }
    Decimal& operator/=(const Decimal& other) { return *this = *this / other; }

    friend bool operator==(const Decimal& left, const Decimal& right) = default;
    friend std::strong_ordering operator<=>(const Decimal& left, const Decimal& right);

private:
    struct Exact;
    __extension__ using Units = __int128;

    constexpr Decimal(Units units, int scale) : _units(units), _scale(scale) {}

    // The value is _units / 10^_scale, with the smallest scale possible: equal values have equal members.
    Units _units = 0;
    int _scale = 0;
};

} // namespace Quor
