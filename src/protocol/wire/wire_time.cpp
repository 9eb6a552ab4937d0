/*
 * Reads a wire time by consuming the text from the left, each step leaving the rest for the next.
 * Date, clock time, fraction and zone therefore have to be read in that order. Inside the reader a
 * misfit is a std::out_of_range, which ParseWireTime turns into a ParseError quoting the whole
 * text.
 */
#include "protocol/wire/wire_time.h"

#include "protocol/wire/json.h"

#include <cctype>

namespace Quor::Json {
namespace {

constexpr int YearDigits = 4;
constexpr int FieldDigits = 2;
constexpr int Radix = 10;
constexpr std::size_t OffsetLength = std::string_view("+09:00").size();

/// Reads one time from left to right. Throws `std::out_of_range` for anything that does not fit.
class TimeReader {
public:
    explicit TimeReader(std::string_view text) : _rest(text) {}

    DateTime Read() {
        const int year = Number(YearDigits);
        // Missing parts default to 1, so "2024-05" gives 1 May 2024.
        const int month = _rest.empty() ? 1 : Field('-');
        const int day = _rest.empty() ? 1 : Field('-');
        if (_rest.empty()) {
            return DateTime(year, month, day);
        }
        // Each field is its own statement, because the order in which constructor arguments are
        // evaluated is not fixed.
        const int hour = Field(TimeSeparator);
        const int minute = Field(':');
        const int second = Field(':');
        // Fraction runs before the body of InZone, so only the zone is left to read there.
        return InZone(DateTime(year, month, day, hour, minute, second) + Fraction());
    }

private:
    char Take() {
        // at() throws std::out_of_range on an empty rest, which is how a text that ends too early
        // is refused.
        const char letter = _rest.at(0);
        _rest.remove_prefix(1);
        return letter;
    }

    // The cast matters because isdigit is undefined for negative char values.
    bool AtDigit() const { return !_rest.empty() && std::isdigit(static_cast<unsigned char>(_rest.front())); }

    int Number(int digits) {
        int number = 0;
        for (; digits > 0; --digits) {
            if (!AtDigit()) {
                throw std::out_of_range("not a digit");
            }
            number = number * Radix + (Take() - '0');
        }
        return number;
    }

    int Field(char separator) {
        if (Take() != separator) {
            throw std::out_of_range("wrong separator");
        }
        return Number(FieldDigits);
    }

    /// Digits finer than a tick are dropped.
    TimeSpan Fraction() {
        if (!_rest.starts_with('.')) {
            return {};
        }
        Take();
        std::int64_t ticks = 0;
        // The first digit is worth a tenth of a second, the next a hundredth, so ".25" adds 2
        // tenths and 5 hundredths. Once worth reaches 0, further digits are consumed but add
        // nothing.
        for (std::int64_t worth = TimeSpan::TicksPerSecond / Radix; AtDigit(); worth /= Radix) {
            ticks += Number(1) * worth;
        }
        return TimeSpan(ticks);
    }

    DateTime InZone(DateTime written) {
        const bool isNever = written == DateTime::MinValue() || written.Date() == DateTime::MaxValue().Date();
        if (isNever) {
            return written; // In any zone, and a shift might leave the calendar.
        }
        if (_rest.starts_with('Z')) {
            return written.WithKind(DateTimeKind::Utc).ToLocalTime();
        }
        const bool hasSign = _rest.starts_with('+') || _rest.starts_with('-');
        if (!hasSign || _rest.size() < OffsetLength) {
            // Without a zone the time counts as local already.
            return written;
        }
        const bool isAhead = Take() == '+';
        const int hours = Number(FieldDigits);
        Take();
        const TimeSpan offset(hours, Number(FieldDigits), 0);
        // An offset ahead of UTC is subtracted: 12:00+09:00 is 03:00 UTC, which then becomes local
        // time.
        return (isAhead ? written - offset : written + offset).WithKind(DateTimeKind::Utc).ToLocalTime();
    }

    std::string_view _rest;
};

} // namespace

thread_local char TimeSeparator = 'T';

DateTime ParseWireTime(std::string_view text) {
    try {
        return TimeReader(text).Read();
    } catch (const std::out_of_range&) {
        throw ParseError("invalid datetime format. value:" + std::string(text));
    }
}

} // namespace Quor::Json
