/*
 * Builds JSON text by appending: Add encodes a key and a value through the overload that fits the
 * value's type, and Text puts the braces around the result. Objects and lists nest because their
 * overloads call back into Text and Encode.
 */
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Quor::Driver {

/// A JSON object, written member by member.
class Reply {
public:
    template <class T>
    Reply& Add(std::string_view key, const T& value) {
        _members += (_members.empty() ? "" : ",") + Encode(key) + ":" + Encode(value);
        return *this;
    }

    std::string Text() const { return "{" + _members + "}"; }

private:
    static std::string Encode(std::string_view text);
    static std::string EncodeNumber(double number);
    static std::string Encode(const Reply& object) { return object.Text(); }

    // Unconstrained, this would match a `const char*` better than the string_view overload does.
    template <class T>
        requires std::is_arithmetic_v<T>
    static std::string Encode(T value) {
        // bool is arithmetic too, and would otherwise come out as a number.
        if constexpr (std::is_same_v<T, bool>) {
            return value ? "true" : "false";
        } else {
            return EncodeNumber(static_cast<double>(value));
        }
    }

    template <class T>
    static std::string Encode(const std::vector<T>& items) {
        std::string text;
        for (const T& item : items) {
            // No encoded item is empty, so empty text means that this is the first one.
            text += (text.empty() ? "" : ",") + Encode(item);
        }
        return "[" + text + "]";
    }

    std::string _members;
};

} // namespace Quor::Driver
