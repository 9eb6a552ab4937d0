#pragma once

#include <array>
#include <string>
#include <string_view>

/// The player's language, and the column of a text row that holds it.
namespace Quor::LanguageUtility {

/// The account's language, or the default while there is no account.
std::string GetLanguageCode();
std::string GetDefultLanguageCode();

/// The language's place among the columns of a text row. An unknown code has the first.
int GetColumnIndex(std::string_view language);

template <class Row>
std::string GetColumnText(const Row& row, int columnIndex) {
    static constexpr std::array Columns{&Row::Ja, &Row::En, &Row::Cs, &Row::Ct, &Row::Kr, &Row::Es};
    return (row.*Columns.at(columnIndex))();
}

template <class Row>
std::string GetLanguageText(const Row& row, std::string_view language) {
    return GetColumnText(row, GetColumnIndex(language));
}

} // namespace Quor::LanguageUtility
