/*
 * Damages a JSON text one value at a time: each round notes where the values lie, draws one, and
 * either renames its key or puts something else in its place. The replacement mostly follows from
 * the first character of the old value. All draws come from the caller's generator, so the same
 * text and the same state of it give the same lies.
 */
#include "tests/simulator/lies.h"

#include <fmt/core.h>

#include <cctype>
#include <string_view>
#include <vector>

namespace Quor {
namespace {

constexpr std::string_view Numbers[] = {"0",    "-1",     "1",         "2",          "7",           "99",
                                        "1000", "100000", "999999999", "2147483647", "-2147483648", "123456789"};
constexpr std::string_view Times[] = {"\"0001-01-01T00:00:00+00:00\"", "\"9999-12-31T23:59:59+00:00\"",
                                      "\"1970-01-01T00:00:00+00:00\"", "\"2026-01-05T11:59:59+00:00\"",
                                      "\"2026-01-05T12:00:30+00:00\"", "\"2026-02-30T24:61:61+99:99\""};
constexpr std::string_view Texts[] = {"\"\"",
                                      "\" \"",
                                      "\"x\"",
                                      "\"-1\"",
                                      "\"../../../../etc/passwd\"",
                                      "\"/etc/passwd\"",
                                      "\"file:///etc/passwd\"",
                                      "\"http://127.0.0.1:1/\"",
                                      "\"{0}{1}{99}{\"",
                                      "\"<size=99999><b><link=x><rotate=1e9><voffset=1e30>x\"",
                                      "\"</color></size></b>\"",
                                      "\"\\u0000\\u001b[2J\\r\\n\"",
                                      "\"\xff\xfe\xc3\"",
                                      "\"\\ud800\"",
                                      "\"\xe2\x80\xae\xd8\xb9\xf0\x9f\x87\xa6\""};
constexpr std::string_view Others[] = {"null", "true", "false", "[]", "{}", "[{}]", "1e308", "0.5", "\"x\""};
constexpr std::size_t LongestText = 300'000;
constexpr std::size_t LongestReply = 4'000'000;

struct Span {
    std::size_t Begin = 0;
    std::size_t End = 0;
};

/// The places of all values, whichever lists and objects they are in.
class ValueFinder {
public:
    explicit ValueFinder(std::string_view json) : _json(json) { Scan(0); }
    std::vector<Span> Found;

private:
    // Notes the value at this place, then those inside it, and returns the place after it.
    // Whitespace is not skipped, so the text must be compact; an unclosed list or object throws
    // from at(). In {"a":[1,2]} the spans are 0-11, 5-10, 6-7 and 8-9.
    std::size_t Scan(std::size_t at) {
        // An index, because the nested scans grow the vector and may move its elements.
        const std::size_t index = Found.size();
        Found.push_back({at, at});
        const char first = _json.at(at);
        if (first == '{' || first == '[') {
            for (++at; _json.at(at) != '}' && _json.at(at) != ']';) {
                // In an object the key and its colon are stepped over, so keys are not noted as
                // values.
                at = Scan(first == '{' ? EndOfText(at) + 1 : at);
                at += _json.at(at) == ',' ? 1 : 0;
            }
            ++at;
        } else {
            at = first == '"' ? EndOfText(at) : std::min(_json.find_first_of(",]}", at), _json.size());
        }
        Found[index].End = at;
        return at;
    }

    std::size_t EndOfText(std::size_t at) const {
        for (++at; _json.at(at) != '"'; ++at) {
            at += _json[at] == '\\' ? 1 : 0;
        }
        return at + 1;
    }

    std::string_view _json;
};

class Liar {
public:
    explicit Liar(RandomGenerator& chance) : _chance(chance) {}

    // The value must not be empty. Numbers and null both end in the default, where Nearby reads
    // null as 0.
    std::string Replace(std::string_view value) {
        if (Happens(0.02F)) {
            return std::string(Pick(Others));
        }
        switch (value.front()) {
        case '[':
            return Happens(0.2F) ? "[]" : Repeat(value);
        case '{':
            return Happens(0.8F) ? "{}" : "null";
        case '"':
            return ReplaceText(value);
        case 't':
            return "false";
        case 'f':
            return "true";
        default:
            return Happens(0.3F) ? Nearby(value) : std::string(Pick(Numbers));
        }
    }

    bool Happens(float probability) { return _chance.Value() < probability; }

private:
    template <class List>
    std::string_view Pick(const List& list) {
        return list[_chance.Range(0, static_cast<int>(std::size(list)))];
    }

    // A drawn count of 3 turns [1,2] into [1,2,1,2,1,2]. The size limit may end it sooner: 100
    // characters of items, drawn 100'000 times, stop near 39'600 copies.
    std::string Repeat(std::string_view list) {
        constexpr int Times[] = {2, 2, 3, 50, 1000, 100'000};
        const std::string_view items = list.substr(1, list.size() - 2);
        if (items.empty()) {
            return "[{}]";
        }
        std::string longer = "[" + std::string(items);
        for (int count = Times[_chance.Range(0, 6)]; count > 1 && longer.size() + items.size() < LongestReply;
             --count) {
            longer.append(",").append(items);
        }
        return longer + "]";
    }

    std::string ReplaceText(std::string_view text) {
        // The quotes are still there, so a year fills 1 to 4 and its hyphen is at 5. The length
        // comes first to keep these indexes in range.
        const bool isTime = text.size() > 10 && std::isdigit(static_cast<unsigned char>(text[1])) && text[5] == '-';
        if (isTime) {
            return std::string(Pick(Times));
        }
        if (Happens(0.1F)) {
            return "\"" + std::string(_chance.Range(100, static_cast<int>(LongestText)), Happens(0.5F) ? 'W' : ' ') +
                   "\"";
        }
        return std::string(Pick(Texts));
    }

    std::string Nearby(std::string_view number) {
        // Reading stops at the first character that is no digit, so 12.75 counts as 12 and gives
        // 10 to 14.
        const std::int64_t value = std::strtoll(std::string(number).c_str(), nullptr, 10);
        return fmt::format("{}", value + _chance.Range(-2, 3));
    }

    RandomGenerator& _chance;
};

} // namespace

std::string Falsify(std::string json, RandomGenerator& chance) {
    Liar liar(chance);
    do {
        // Found anew each round, since the last change may have moved what follows it.
        const std::vector<Span> values = ValueFinder(json).Found;
        const auto [begin, end] = values[chance.Range(0, static_cast<int>(values.size()))];
        const bool isMember = begin > 1 && json[begin - 1] == ':';
        if (isMember && liar.Happens(0.15F)) {
            // The name's last character is at begin - 3, before the closing quote and the colon.
            // In {"a":1} begin is 5, the search from 2 finds the quote at 1, and the key becomes
            // "xa".
            json.insert(json.rfind('"', begin - 3) + 1, "x"); // So the member is missing.
        } else {
            json.replace(begin, end - begin, liar.Replace(std::string_view(json).substr(begin, end - begin)));
        }
    } while (liar.Happens(0.6F) && json.size() < LongestReply);
    return json;
}

} // namespace Quor
