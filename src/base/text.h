#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8 throughout. Nothing here depends on the locale.
namespace Quor {

/// A text does not have the form that its reader expects.
class FormatError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

enum class EmptyPieces { Keep, Remove };

/// Cuts at every separator. With `Keep`, an empty text gives one empty piece.
std::vector<std::string> Split(std::string_view text, std::string_view separator,
                               EmptyPieces empty = EmptyPieces::Keep);
std::vector<std::string> Split(std::string_view text, char separator, EmptyPieces empty = EmptyPieces::Keep);

/// Cuts at LF, CR or CR LF. A trailing break adds no empty entry.
std::vector<std::string> SplitLines(std::string_view text);

std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

/// Trimming removes ASCII white space, the no-break space and the ideographic space.
std::string Trim(std::string_view text);
bool IsBlank(std::string_view text);

bool Contains(std::string_view text, std::string_view part);

/// Case is folded for ASCII letters only.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view left, std::string_view right);

/// Reads the code point at `position` and moves past it. A malformed byte reads as U+FFFD.
char32_t NextCodePoint(std::string_view text, std::size_t& position);
void AppendCodePoint(std::string& text, char32_t codePoint);

/// Malformed bytes and unpaired surrogates become U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

/// The game counts characters in UTF-16 units, as the server does.
int Utf16Length(std::string_view text);

/// The characters that begin within `count` units from unit `start`. Never cuts a character in two.
std::string Utf16Substring(std::string_view text, int start, int count = INT32_MAX);

/// Integers: an optional sign and digits, with white space around them allowed.
std::optional<std::int32_t> TryParseInt(std::string_view text);
std::optional<std::int64_t> TryParseLong(std::string_view text);

/// Fractions: also a point, an exponent and "," between the groups of the whole part.
std::optional<float> TryParseFloat(std::string_view text);
std::optional<double> TryParseDouble(std::string_view text);

/// "true" or "false" in any case.
std::optional<bool> TryParseBool(std::string_view text);

/// These throw `FormatError` where the forms above give nothing.
std::int32_t ParseInt(std::string_view text);
std::int64_t ParseLong(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);

} // namespace Quor
