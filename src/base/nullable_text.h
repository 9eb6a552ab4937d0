#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>

namespace Quor {

/// A text of a wire or save record, where null and empty differ. It starts out
/// null, and null reads as empty.
class NullableText {
public:
    NullableText() = default;
    NullableText(std::nullptr_t) {}
    NullableText(std::string text) : _text(std::move(text)), _isNull(false) {}
    NullableText(std::string_view text) : _text(text), _isNull(false) {}
    NullableText(const char* text) : _text(text ? text : ""), _isNull(text == nullptr) {}

    bool IsNull() const { return _isNull; }
    bool empty() const { return _text.empty(); }
    std::size_t size() const { return _text.size(); }

    const std::string& Text() const { return _text; }
    operator const std::string&() const { return _text; }
    operator std::string_view() const { return _text; }

    bool operator==(const NullableText&) const = default;
    bool operator==(std::nullptr_t) const { return _isNull; }

    /// Null equals no text, not even the empty one.
    template <std::convertible_to<std::string_view> Other>
    bool operator==(const Other& other) const {
        return !_isNull && std::string_view(_text) == std::string_view(other);
    }

private:
    std::string _text;
    bool _isNull = true;
};

} // namespace Quor
