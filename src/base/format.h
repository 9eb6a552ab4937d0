#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace Quor {

class DateTime;
class Decimal;

/// The text of one value. Without a pattern, a fraction gives the shortest text that reads back the same.
///
/// Number patterns are a letter with a precision ("D4", "F2", "N0", "G7", "x2") or a picture of digits ("00", "0.0",
/// "#0.00", "#,0", "0.##"). They round halves away from zero. For dates see `DateTime::ToString`.
std::string ToText(std::int64_t value, std::string_view pattern = {});
std::string ToText(float value, std::string_view pattern = {});
std::string ToText(double value, std::string_view pattern = {});
std::string ToText(const Decimal& value, std::string_view pattern = {});
std::string ToText(const DateTime& value, std::string_view pattern = {});

/// A flag reads "True" or "False".
template <std::integral Integer>
std::string ToText(Integer value, std::string_view pattern = {}) {
    if constexpr (std::same_as<Integer, bool>) {
        return value ? "True" : "False";
    } else if constexpr (std::same_as<Integer, char>) {
        return std::string(1, value);
    } else {
        return ToText(static_cast<std::int64_t>(value), pattern);
    }
}

/// Refers to one argument of `Format` for the duration of the call.
class FormatArgument {
public:
    template <class Value>
    explicit FormatArgument(const Value& value) : _value(&value), _write(&Write<Value>) {}

    std::string Text(std::string_view pattern) const { return _write(_value, pattern); }

private:
    template <class Value>
    static std::string Write(const void* value, std::string_view pattern) {
        if constexpr (std::is_convertible_v<const Value&, std::string_view>) {
            return std::string(std::string_view(*static_cast<const Value*>(value)));
        } else {
            return ToText(*static_cast<const Value*>(value), pattern);
        }
    }

    const void* _value;
    std::string (*_write)(const void* value, std::string_view pattern);
};

std::string FormatArguments(std::string_view format, std::span<const FormatArgument> arguments);

/// Fills a format from the text tables: "{index[,width][:pattern]}", with "{{" and "}}" for the braces themselves.
/// A negative width pads on the right. A malformed placeholder or a missing argument throws `FormatError`.
template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    return FormatArguments(format, std::array<FormatArgument, sizeof...(Values)>{FormatArgument(values)...});
}

} // namespace Quor
