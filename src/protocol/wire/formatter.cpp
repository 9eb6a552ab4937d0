/*
 * Turns a record's list of member names into JSON keys, and converts single values between C++ and
 * JSON. The `Read` overloads leave kind and range checks to `Value`, whose `ParseError` passes
 * through to the caller.
 */
#include "protocol/wire/formatter.h"

#include "protocol/wire/wire_time.h"

#include <algorithm>
#include <cctype>

namespace Quor::Json {
namespace {

/// A capital starts a word, and so does a number unless it follows a lone capital ("R1").
std::string ToSnakeCase(std::string_view name) {
    std::string key;
    unsigned char previous = 0;
    // The letters are unsigned because the character functions are undefined for negative values.
    // `previous` keeps the original case, which decides whether a digit starts a word: "Id12"
    // gives id_12, as the 2 follows a digit, while "ID" gives i_d.
    for (const unsigned char letter : name) {
        const bool startsWord = std::isupper(letter) || (std::isdigit(letter) && std::islower(previous));
        if (startsWord && !key.empty()) {
            key += '_';
        }
        key += static_cast<char>(std::tolower(letter));
        previous = letter;
    }
    return key;
}

} // namespace

std::vector<std::string> VerbatimKeys(std::string_view names) {
    std::vector<std::string> keys;
    while (!names.empty()) {
        keys.emplace_back(TakeFieldName(names));
    }
    return keys;
}

std::vector<std::string> SnakeCaseKeys(std::string_view names) {
    std::vector<std::string> keys = VerbatimKeys(names);
    std::ranges::transform(keys, keys.begin(), ToSnakeCase);
    return keys;
}

void Write(Writer& writer, bool value) {
    writer.Bool(value);
}

void Write(Writer& writer, int value) {
    writer.Integer(value);
}

void Write(Writer& writer, std::int64_t value) {
    writer.Integer(value);
}

void Write(Writer& writer, float value) {
    writer.Float(value);
}

void Write(Writer& writer, const std::string& text) {
    writer.Text(text);
}

// Null and empty text stay distinct: one is written as null, the other as an empty string.
void Write(Writer& writer, const NullableText& text) {
    if (text.IsNull()) {
        writer.Null();
    } else {
        writer.Text(text);
    }
}

void Write(Writer& writer, DateTime time) {
    writer.Text(time.ToIso8601());
}

void Read(Value json, bool& value) {
    value = json.AsBool();
}

void Read(Value json, int& value) {
    value = json.AsInt32();
}

void Read(Value json, std::int64_t& value) {
    value = json.AsInt64();
}

void Read(Value json, float& value) {
    value = json.AsFloat();
}

// Null is an error here; a member that may be null has to be a `NullableText`.
void Read(Value json, std::string& text) {
    text = json.AsText();
}

void Read(Value json, NullableText& text) {
    text = json.IsNull() ? NullableText() : NullableText(json.AsText());
}

void Read(Value json, DateTime& time) {
    time = ParseWireTime(json.AsText());
}

} // namespace Quor::Json
