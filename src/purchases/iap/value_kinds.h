#pragma once

#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"

#include <optional>
#include <ranges>

/// The kinds of value that the mapper, the deep copy and the dump tell apart. Any other has to be a `RECORD`.
namespace Quor::QuorIAP {

template <class T>
concept TextKind = std::same_as<T, std::string> || std::same_as<T, NullableText>;

template <class T>
concept DictionaryKind = requires { typename T::mapped_type; };

template <class T>
concept ListKind = std::ranges::range<T> && !TextKind<T> && !DictionaryKind<T>;

template <class T>
concept OptionalKind = std::same_as<T, std::optional<typename T::value_type>>;

template <class T>
concept SharedKind = std::same_as<T, Shared<typename T::Element>>;

/// Holds one value or none.
template <class T>
concept HolderKind = OptionalKind<T> || SharedKind<T>;

/// Stands in JSON as one scalar, from which it is constructed again.
template <class T>
concept IJsonConvertible = requires(const T& value) { T(value.ConvertToJson()); };

template <class T>
bool IsNull(const T& value) {
    if constexpr (std::same_as<T, NullableText>) {
        return value.IsNull();
    } else if constexpr (HolderKind<T> || (ListKind<T> && std::is_constructible_v<bool, T> && !std::is_array_v<T>)) {
        return !value;
    } else {
        return false;
    }
}

} // namespace Quor::QuorIAP
