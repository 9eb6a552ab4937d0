/*
 * Reads and writes `DateTime` as text. `TryParse` hands the trimmed text to a `TimeReader`, whose
 * steps each take characters from the front and throw if what they need is missing; it turns those
 * errors into an empty result, which `Parse` turns into a `FormatError` that quotes the text. For
 * writing, `ToString` cuts a pattern into runs of one repeated character and has `WriteField`
 * replace each, and `ToIso8601` adds the zone to such a text.
 */
#include "base/date_time.h"
#include "base/format.h"
#include "base/text.h"

#include <algorithm>
#include <cstdlib>

#include <fmt/format.h>

namespace Quor {
namespace {

constexpr std::string_view DefaultPattern = "yyyy/MM/dd HH:mm:ss";
// One tick is the seventh decimal of a second, so seven digits are a number of ticks.
constexpr std::size_t FractionDigits = 7;
constexpr int YearsPerCentury = 100;
constexpr int HoursOnDial = 12;

/// Walks over the text of a time. A missing number throws `FormatError`.
class TimeReader {
public:
    explicit TimeReader(std::string_view text) : _rest(text) {}

    // A zone is looked for only after a time, and nothing may be left over: "2024-05-01Z" is
    // refused.
    DateTime Read() {
        DateTime time = ReadDate();
        if (Accept("T ")) {
            time = ReadZone(ReadTimeOn(time));
        }
        Require(_rest.empty());
        return time;
    }

private:
    DateTime ReadDate() {
        // The number is the most digits taken, not the least, so "2024/5/1" is read as well.
        const int year = ReadNumber(4);
        Require(Accept("-/"));
        const int month = ReadNumber(2);
        Require(Accept("-/"));
        return {year, month, ReadNumber(2)};
    }

    DateTime ReadTimeOn(DateTime date) {
        const int hour = ReadNumber(2);
        Require(Accept(":"));
        const int minute = ReadNumber(2);
        const int second = Accept(":") ? ReadNumber(2) : 0;
        const DateTime time(date.Year(), date.Month(), date.Day(), hour, minute, second);
        return Accept(".") ? time + ReadFraction() : time;
    }

    TimeSpan ReadFraction() {
        std::string digits(ReadDigits(_rest.size()));
        // Pads or cuts to seven digits: "5" becomes "5000000", half a second, and an eighth digit
        // is dropped.
        digits.resize(FractionDigits, '0');
        return TimeSpan(ParseInt(digits));
    }

    DateTime ReadZone(DateTime time) {
        if (Accept("Z")) {
            return time.WithKind(DateTimeKind::Utc);
        }
        // Noted before `Accept` takes the sign off the text.
        const bool isBehind = _rest.starts_with('-');
        if (!Accept("+-")) {
            return time;
        }
        const int hours = ReadNumber(2);
        // The colon and the minutes are optional: "+09:00", "+0900" and "+09" mean the same.
        Accept(":");
        const TimeSpan offset(hours, _rest.empty() ? 0 : ReadNumber(2), 0);
        // A zone ahead of UTC is subtracted: 09:30+09:00 is 00:30 UTC. The result is unmarked,
        // which `ToLocalTime` takes for UTC.
        return (isBehind ? time + offset : time - offset).ToLocalTime();
    }

    int ReadNumber(std::size_t maxDigits) { return ParseInt(ReadDigits(maxDigits)); }

    std::string_view ReadDigits(std::size_t maxDigits) {
        // If only digits remain, the search gives `npos` and `maxDigits` decides.
        const std::string_view digits = _rest.substr(0, std::min(_rest.find_first_not_of("0123456789"), maxDigits));
        Require(!digits.empty());
        _rest.remove_prefix(digits.size());
        return digits;
    }

    // Takes the next character if it is one of `anyOf`, and otherwise leaves the text as it is, so
    // callers can try one thing after another.
    bool Accept(std::string_view anyOf) {
        const bool isNext = !_rest.empty() && Contains(anyOf, _rest.substr(0, 1));
        _rest.remove_prefix(isNext ? 1 : 0);
        return isNext;
    }

    static void Require(bool condition) {
        if (!condition) {
            throw FormatError("malformed date and time");
        }
    }

    std::string_view _rest;
};

/// The text of a run of one character of a pattern.
std::string WriteField(DateTime time, std::string_view run) {
    // The run's length is the least width: 5 gives "05" for "MM" and "5" for "M", while 13 stays
    // "13" for "H".
    const auto padded = [&](int value) { return fmt::format("{:0{}}", value, run.size()); };
    switch (run.front()) {
    case 'y':
        return padded(run.size() <= 2 ? time.Year() % YearsPerCentury : time.Year());
    case 'M':
        return padded(time.Month());
    case 'd':
        return padded(time.Day());
    case 'H':
        return padded(time.Hour());
    case 'h':
        // Maps 0 to 12 and 13 to 1: (13 + 11) % 12 + 1 = 1.
        return padded((time.Hour() + HoursOnDial - 1) % HoursOnDial + 1);
    case 'm':
        return padded(time.Minute());
    case 's':
        return padded(time.Second());
    case 'f':
        // Padded to seven digits first, as leading zeros count in a fraction, then cut without
        // rounding: 1,234,567 ticks give "123" for "fff".
        return fmt::format("{:0{}}", time.Ticks() % TimeSpan::TicksPerSecond, FractionDigits).substr(0, run.size());
    default:
        return std::string(run);
    }
}

std::string WriteOffset(TimeSpan offset) {
    // Taken from the whole span, because at half an hour behind UTC the hours are 0 and have no
    // sign.
    const char sign = offset < TimeSpan() ? '-' : '+';
    return fmt::format("{}{:02}:{:02}", sign, std::abs(offset.Hours()), std::abs(offset.Minutes()));
}

} // namespace

std::optional<DateTime> DateTime::TryParse(std::string_view text) {
    try {
        return TimeReader(Trim(text)).Read();
    } catch (const FormatError&) {
        return std::nullopt;
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}

DateTime DateTime::Parse(std::string_view text) {
    const auto time = TryParse(text);
    if (!time) {
        throw FormatError(fmt::format("\"{}\" is not a date and time", text));
    }
    return *time;
}

std::string DateTime::ToString(std::string_view pattern) const {
    std::string text;
    for (std::string_view rest = pattern.empty() ? DefaultPattern : pattern; !rest.empty();) {
        // The run has at least one character, so the loop always moves on. In the last run `npos`
        // takes all the rest.
        const std::string_view run = rest.substr(0, rest.find_first_not_of(rest.front()));
        text += WriteField(*this, run);
        rest.remove_prefix(run.size());
    }
    return text;
}

std::string DateTime::ToIso8601() const {
    const bool hasFraction = _ticks % TimeSpan::TicksPerSecond != 0;
    std::string text = ToString(hasFraction ? "yyyy-MM-ddTHH:mm:ss.fffffff" : "yyyy-MM-ddTHH:mm:ss");
    if (_kind == DateTimeKind::Utc) {
        text += 'Z';
    } else if (_kind == DateTimeKind::Local) {
        // An offset kept from a conversion is used here, so the two passes of a repeated hour are
        // written differently.
        text += WriteOffset(LocalOffset());
    }
    return text;
}

std::string ToText(const DateTime& value, std::string_view pattern) {
    return value.ToString(pattern);
}

} // namespace Quor
