/*
 * Cuts an enum's names out of the text in which the compiler spells a list of template arguments,
 * then searches them linearly in both directions. The constructor counts up from Lowest with each
 * argument, so the position gives the value. ValueOf compares through IsSameName, so it accepts
 * other spellings.
 */
#include "base/enum_names.h"

#include "base/record.h"

#include <cctype>

namespace Quor {

EnumNames::EnumNames(std::string_view spelling) {
    constexpr std::string_view Opening = "= <";
    spelling.remove_prefix(spelling.find(Opening) + Opening.size());
    spelling.remove_suffix(std::string_view(">]").size());
    for (int value = Lowest; !spelling.empty(); ++value) {
        const auto argument = TakeFieldName(spelling);
        // A named value ends in "::Left" and yields "Left". A cast such as "(Side)7" yields "7",
        // which fails the test below.
        const auto name = argument.substr(argument.find_last_of(":)") + 1);
        if (std::isalpha(name.front()) || name.front() == '_') {
            _entries.push_back({value, name});
        }
    }
}

std::string_view EnumNames::NameOf(int value) const {
    for (const auto& entry : _entries) {
        if (entry.Value == value) {
            return entry.Name;
        }
    }
    return {};
}

std::optional<int> EnumNames::ValueOf(std::string_view name) const {
    for (const auto& entry : _entries) {
        if (IsSameName(entry.Name, name)) {
            return entry.Value;
        }
    }
    return std::nullopt;
}

bool IsSameName(std::string_view left, std::string_view right) {
    const auto takeLetter = [](std::string_view& text) {
        while (!text.empty()) {
            const auto letter = static_cast<unsigned char>(text.front());
            text.remove_prefix(1);
            if (letter != '_' && letter != '-') {
                return std::tolower(letter);
            }
        }
        // Stands for the end of a name, so "top-" equals "top".
        return 0;
    };
    while (!left.empty() || !right.empty()) {
        if (takeLetter(left) != takeLetter(right)) {
            return false;
        }
    }
    return true;
}

} // namespace Quor
