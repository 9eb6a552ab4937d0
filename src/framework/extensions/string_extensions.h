#pragma once

#include "engine/math/color.h"

#include <span>
#include <vector>

namespace Quor::StringExtension {

/// These wrap a text in a rich-text tag.
std::string Coloring(std::string_view text, std::string_view color);
std::string Red(std::string_view text);
std::string Green(std::string_view text);
std::string Blue(std::string_view text);
std::string Yellow(std::string_view text);
std::string Resize(std::string_view text, int size);
std::string Small(std::string_view text);
std::string Medium(std::string_view text);
std::string Large(std::string_view text);
std::string Bold(std::string_view text);
std::string Italic(std::string_view text);
std::string Hyperlink(std::string_view text, std::string_view url);

/// Transparent black when the text names no colour.
Color ToColor(std::string_view text);

/// Cuts a text into pieces of `count` characters.
std::vector<std::string> SubstringAtCount(std::string_view text, int count);

/// Turns the two characters "\n" of the text tables into a line feed.
std::string ToNormalizationNewLine(std::string_view text);
std::string ToIgnoreNewLine(std::string_view text);

/// Turns spaces into invisible letters, so that no line breaks there.
std::string ToNormalizationSpace(std::string_view text);
std::string ToIgnoreSpace(std::string_view text);

std::string ToParseSlash(std::string_view text);

/// Adds to a text that is an integer, and leaves any other as it is.
std::string ToAddValue(std::string_view text, int value);

} // namespace Quor::StringExtension

namespace Quor::QuorStringExtensions {

/// A text that is not an integer gives 0.
std::vector<std::int64_t> ParseLongToList(std::span<const std::string> texts);

std::string ResourceLoadErrorColor(std::string_view text);

} // namespace Quor::QuorStringExtensions
