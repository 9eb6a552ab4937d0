#pragma once

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace Quor {

/// The enumerators of one `enum class` whose values lie between -1 and 254.
class EnumNames {
public:
    struct Entry {
        int Value;
        std::string_view Name;
    };

    template <class E>
    static const EnumNames& Of() {
        static const EnumNames names(SpellRange<E>(std::make_integer_sequence<int, Count>()));
        return names;
    }

    const std::vector<Entry>& Entries() const { return _entries; }
    std::string_view NameOf(int value) const;
    std::optional<int> ValueOf(std::string_view name) const;

private:
    static constexpr int Lowest = -1;
    static constexpr int Count = 256;

    // The compiler spells a template argument by its enumerator where it has one, and as a cast where it has none.
    template <auto... Values>
    static const char* Spell() {
        return __PRETTY_FUNCTION__;
    }
    template <class E, int... Offsets>
    static const char* SpellRange(std::integer_sequence<int, Offsets...>) {
        return Spell<static_cast<E>(Lowest + Offsets)...>();
    }

    explicit EnumNames(std::string_view spelling);

    std::vector<Entry> _entries;
};

/// Empty when the value has no enumerator.
template <class E>
std::string_view EnumName(E value) {
    return EnumNames::Of<E>().NameOf(static_cast<int>(value));
}

/// Ignores case, hyphens and underscores: "top-left" is `TopLeft`.
template <class E>
std::optional<E> ParseEnum(std::string_view name) {
    const auto value = EnumNames::Of<E>().ValueOf(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template <class E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const auto& entry : EnumNames::Of<E>().Entries()) {
        values.push_back(static_cast<E>(entry.Value));
    }
    return values;
}

/// Whether two names differ only in case, hyphens and underscores.
bool IsSameName(std::string_view left, std::string_view right);

} // namespace Quor
