/*
 * Picks a comic's title getter from a table by the column index of the player's language.
 */
#pragma once

#include "protocol/schema/comics.h"
#include "rules/text/language_utility.h"

namespace Quor::ComicExtension {

/// In the player's language.
inline std::string GetComicTitle(const MasterData::Comic& comic) {
    using MasterData::Comic;
    // The order must match GetColumnIndex, and an index beyond the table throws.
    static constexpr std::array Titles{&Comic::TitleJa, &Comic::TitleEn, &Comic::TitleCs,
                                       &Comic::TitleCt, &Comic::TitleKr, &Comic::TitleEs};
    return (comic.*Titles.at(LanguageUtility::GetColumnIndex(LanguageUtility::GetLanguageCode())))();
}

} // namespace Quor::ComicExtension
