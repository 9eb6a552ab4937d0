/*
 * Cuts, joins, trims and compares UTF-8 text, converts it to and from UTF-16, and reads numbers
 * and booleans from it. `NextCodePoint` and `AppendCodePoint` do the decoding and encoding from
 * one table, `SequenceForms`, so the conversions and the counting in UTF-16 units treat malformed
 * input alike. The numeric `TryParse` functions trim the text, let `std::from_chars` read it and
 * give nothing on failure; the `Parse` functions wrap them and throw instead. No state is kept
 * between calls.
 */
#include "base/text.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Quor {
namespace {

constexpr char32_t ReplacementCharacter = 0xFFFD;
constexpr char32_t FirstHighSurrogate = 0xD800;
constexpr char32_t FirstLowSurrogate = 0xDC00;
constexpr char32_t LastSurrogate = 0xDFFF;
constexpr char32_t FirstSupplementary = 0x10000;
constexpr char32_t LastCodePoint = 0x10FFFF;
constexpr int SurrogateBits = 10;
constexpr int ContinuationBits = 6;
constexpr unsigned ContinuationMark = 0x80;
constexpr unsigned ContinuationMask = 0x3F;

/// One of the four lengths of a UTF-8 sequence; the index is the number of continuation bytes.
struct SequenceForm {
    // The fixed high bits of the lead byte, which tell the length of the sequence.
    unsigned leadMark;
    // The bits of the lead byte that carry the top of the code point. The remaining ones must
    // equal `leadMark`.
    unsigned leadMask;
    // The least code point that needs this length. Decoding rejects smaller ones, and encoding
    // picks the length by it.
    char32_t smallest;
};
constexpr std::array<SequenceForm, 4> SequenceForms{
    {{0x00, 0x7F, 0}, {0xC0, 0x1F, 0x80}, {0xE0, 0x0F, 0x800}, {0xF0, 0x07, FirstSupplementary}}};

// Strings rather than characters, because the last two take several bytes in UTF-8 and must be
// matched and removed whole.
constexpr std::array<std::string_view, 8> Spaces{" ", "\t", "\n", "\r", "\v", "\f", "\u00A0", "\u3000"};

bool IsSurrogate(char32_t unit) {
    return unit >= FirstHighSurrogate && unit <= LastSurrogate;
}

bool IsLowSurrogate(char32_t unit) {
    return unit >= FirstLowSurrogate && unit <= LastSurrogate;
}

int UnitCount(char32_t codePoint) {
    return codePoint >= FirstSupplementary ? 2 : 1;
}

// Shifts in six bits a byte: E2 82 AC gives 2, then 0x82, then 0x20AC. `bytes` must not be empty,
// and its length and lead byte must already fit `form`.
std::optional<char32_t> DecodeSequence(std::string_view bytes, const SequenceForm& form) {
    char32_t codePoint = static_cast<unsigned char>(bytes.front()) & form.leadMask;
    for (const unsigned char byte : bytes.substr(1)) {
        if ((byte & ~ContinuationMask) != ContinuationMark) {
            return std::nullopt;
        }
        codePoint = codePoint << ContinuationBits | (byte & ContinuationMask);
    }
    // C0 80 would decode to 0, below the 0x80 of its form; such overlong spellings are refused. So
    // are surrogates, which stand for a character only as a pair in UTF-16.
    if (codePoint < form.smallest || codePoint > LastCodePoint || IsSurrogate(codePoint)) {
        return std::nullopt;
    }
    return codePoint;
}

std::string_view WithoutLeadingSpace(std::string_view text) {
    while (true) {
        const auto space = std::ranges::find_if(Spaces, [&](auto candidate) { return text.starts_with(candidate); });
        if (space == Spaces.end()) {
            return text;
        }
        text.remove_prefix(space->size());
    }
}

std::string_view WithoutTrailingSpace(std::string_view text) {
    while (true) {
        const auto space = std::ranges::find_if(Spaces, [&](auto candidate) { return text.ends_with(candidate); });
        if (space == Spaces.end()) {
            return text;
        }
        text.remove_suffix(space->size());
    }
}

std::string_view Trimmed(std::string_view text) {
    return WithoutTrailingSpace(WithoutLeadingSpace(text));
}

char LowerLetter(char letter) {
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

char UpperLetter(char letter) {
    return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
}

template <class Number>
std::optional<Number> ReadNumber(std::string_view text) {
    // `std::from_chars` takes a minus but no plus, so the plus is dropped here. "+-5" keeps its
    // plus and therefore fails.
    if (text.starts_with('+') && !text.starts_with("+-")) {
        text.remove_prefix(1);
    }
    Number value{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    // An empty text and a value out of range set `error`. Text left over after the number, as in
    // "12x", shows in `stop`.
    if (error != std::errc() || stop != end) {
        return std::nullopt;
    }
    return value;
}

template <class Number>
std::optional<Number> ReadFraction(std::string_view text) {
    text = Trimmed(text);
    // The list of characters keeps out "inf" and "nan", which `std::from_chars` would read as
    // numbers.
    if (text.starts_with(',') || text.find_first_not_of("0123456789+-.,eE") != std::string_view::npos) {
        return std::nullopt;
    }
    // Commas are dropped from the whole part alone: "1,234.5e3" becomes "1234.5e3". One further on
    // stays and makes `ReadNumber` fail. Without a point or exponent the search gives `npos`,
    // which `std::min` brings down to the length of the text.
    const std::size_t wholeLength = std::min(text.find_first_of(".eE"), text.size());
    return ReadNumber<Number>(Replace(text.substr(0, wholeLength), ",", "").append(text.substr(wholeLength)));
}

template <class Value>
Value Require(std::optional<Value> value, std::string_view text, std::string_view kind) {
    if (!value) {
        throw FormatError("\"" + std::string(text) + "\" is not " + std::string(kind));
    }
    return *value;
}

} // namespace

std::vector<std::string> Split(std::string_view text, std::string_view separator, EmptyPieces empty) {
    std::vector<std::string> pieces;
    while (true) {
        // An empty separator would be found at 0 again and again without shortening the text, so
        // it counts as not found and the text stays one piece.
        const std::size_t end = separator.empty() ? std::string_view::npos : text.find(separator);
        const std::string_view piece = text.substr(0, end);
        if (!piece.empty() || empty == EmptyPieces::Keep) {
            pieces.emplace_back(piece);
        }
        if (end == std::string_view::npos) {
            return pieces;
        }
        text.remove_prefix(end + separator.size());
    }
}

// The view points at the parameter, which outlives the call, and the pieces are copies.
std::vector<std::string> Split(std::string_view text, char separator, EmptyPieces empty) {
    return Split(text, std::string_view(&separator, 1), empty);
}

// "a\r\n\nb" gives "a", "" and "b". The loop ends as soon as nothing is left, which is why a final
// break adds no entry.
std::vector<std::string> SplitLines(std::string_view text) {
    std::vector<std::string> lines;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
        lines.emplace_back(line);
        text.remove_prefix(line.size());
        const std::size_t lineEndLength = text.starts_with("\r\n") ? 2 : 1;
        // The last line may have no break after it; `std::min` then removes nothing.
        text.remove_prefix(std::min(lineEndLength, text.size()));
    }
    return lines;
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
    std::string text;
    for (std::size_t index = 0; index < pieces.size(); ++index) {
        if (index > 0) {
            text += separator;
        }
        text += pieces[index];
    }
    return text;
}

// Matches are taken from left to right and inserted text is not searched again: "aaa" with "aa"
// replaced by "b" gives "ba". An empty `from` leaves the text as it is.
std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    return Join(Split(text, from), to);
}

std::string Trim(std::string_view text) {
    return std::string(Trimmed(text));
}

bool IsBlank(std::string_view text) {
    return WithoutLeadingSpace(text).empty();
}

bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), LowerLetter);
    return result;
}

std::string ToUpper(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), UpperLetter);
    return result;
}

// Bytes outside the ASCII letters must be equal as they stand.
bool EqualsIgnoreCase(std::string_view left, std::string_view right) {
    return std::ranges::equal(left, right, {}, LowerLetter, LowerLetter);
}

// Tries the lengths that the remaining bytes allow. After a failure it moves on by a single byte,
// so a cut-off E2 82 at the end reads as two U+FFFD, and a sound character behind a bad byte is
// still found. A `position` at or past the end throws `std::out_of_range`.
char32_t NextCodePoint(std::string_view text, std::size_t& position) {
    const auto lead = static_cast<unsigned char>(text.at(position));
    for (std::size_t length = 1; length <= std::min(SequenceForms.size(), text.size() - position); ++length) {
        const SequenceForm& form = SequenceForms[length - 1];
        if ((lead & ~form.leadMask) != form.leadMark) {
            continue;
        }
        if (const auto codePoint = DecodeSequence(text.substr(position, length), form)) {
            position += length;
            return *codePoint;
        }
    }
    ++position;
    return ReplacementCharacter;
}

void AppendCodePoint(std::string& text, char32_t codePoint) {
    if (codePoint > LastCodePoint || IsSurrogate(codePoint)) {
        codePoint = ReplacementCharacter;
    }
    std::size_t remaining = SequenceForms.size() - 1;
    // Stops at index 0 at the latest, whose `smallest` is 0. 0x20AC stops at index 2 and is
    // written as E2 82 AC.
    while (codePoint < SequenceForms[remaining].smallest) {
        --remaining;
    }
    text += static_cast<char>(SequenceForms[remaining].leadMark | codePoint >> (remaining * ContinuationBits));
    // The test already lowers `remaining`, so the body shifts by the bits that are still to
    // follow, and by 0 for the last byte.
    while (remaining-- > 0) {
        text += static_cast<char>(ContinuationMark | (codePoint >> (remaining * ContinuationBits) & ContinuationMask));
    }
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (std::size_t position = 0; position < text.size();) {
        const char32_t codePoint = NextCodePoint(text, position);
        if (codePoint < FirstSupplementary) {
            units += static_cast<char16_t>(codePoint);
            continue;
        }
        // 0x1F600 leaves 0xF600. Its upper ten bits, 0x3D, give D83D and its lower ten, 0x200,
        // give DE00.
        const char32_t offset = codePoint - FirstSupplementary;
        units += static_cast<char16_t>(FirstHighSurrogate + (offset >> SurrogateBits));
        units += static_cast<char16_t>(FirstLowSurrogate + offset % (1U << SurrogateBits));
    }
    return units;
}

std::string ToUtf8(std::u16string_view text) {
    std::string result;
    for (std::size_t index = 0; index < text.size(); ++index) {
        char32_t codePoint = text[index];
        const bool isHigh = IsSurrogate(codePoint) && !IsLowSurrogate(codePoint);
        // Only a high surrogate directly before a low one makes a pair, and `++index` then
        // consumes the low one. A lone surrogate goes on unchanged, and `AppendCodePoint` replaces
        // it.
        if (isHigh && index + 1 < text.size() && IsLowSurrogate(text[index + 1])) {
            const char32_t low = text[++index] - FirstLowSurrogate;
            codePoint = FirstSupplementary + ((codePoint - FirstHighSurrogate) << SurrogateBits) + low;
        }
        AppendCodePoint(result, codePoint);
    }
    return result;
}

int Utf16Length(std::string_view text) {
    int length = 0;
    for (std::size_t position = 0; position < text.size();) {
        length += UnitCount(NextCodePoint(text, position));
    }
    return length;
}

std::string Utf16Substring(std::string_view text, int start, int count) {
    // In 64 bits, because `start` plus the default `count` would overflow an `int`.
    const std::int64_t end = std::int64_t{start} + count;
    std::string result;
    std::int64_t unit = 0;
    for (std::size_t position = 0; position < text.size() && unit < end;) {
        const char32_t codePoint = NextCodePoint(text, position);
        // A character of two units is judged by its first. One that began before `start` is left
        // out, and one that begins on the last unit is taken whole, so the result can be a unit
        // longer than `count`.
        if (unit >= start) {
            AppendCodePoint(result, codePoint);
        }
        unit += UnitCount(codePoint);
    }
    return result;
}

std::optional<std::int32_t> TryParseInt(std::string_view text) {
    return ReadNumber<std::int32_t>(Trimmed(text));
}

std::optional<std::int64_t> TryParseLong(std::string_view text) {
    return ReadNumber<std::int64_t>(Trimmed(text));
}

std::optional<float> TryParseFloat(std::string_view text) {
    return ReadFraction<float>(text);
}

std::optional<double> TryParseDouble(std::string_view text) {
    return ReadFraction<double>(text);
}

std::optional<bool> TryParseBool(std::string_view text) {
    if (EqualsIgnoreCase(Trimmed(text), "true")) {
        return true;
    }
    if (EqualsIgnoreCase(Trimmed(text), "false")) {
        return false;
    }
    return std::nullopt;
}

std::int32_t ParseInt(std::string_view text) {
    return Require(TryParseInt(text), text, "a 32-bit integer");
}

std::int64_t ParseLong(std::string_view text) {
    return Require(TryParseLong(text), text, "a 64-bit integer");
}

float ParseFloat(std::string_view text) {
    return Require(TryParseFloat(text), text, "a number");
}

double ParseDouble(std::string_view text) {
    return Require(TryParseDouble(text), text, "a number");
}

} // namespace Quor
