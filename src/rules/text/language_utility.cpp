/*
 * Finds the player's language code and turns a code into a column number by comparing it with the
 * language constants in turn.
 */
#include "rules/text/language_utility.h"

#include "masterdata/queries/constants.h"
#include "persistence/stores/local_user_data_store.h"

namespace Quor::LanguageUtility {
namespace {

/// The constants that hold the language codes, in the order of the columns.
constexpr std::array LanguageKeys{
    "language_japanese", "language_english", "language_chinese_simplified", "language_chinese_traditional",
    "language_korean",   "language_spanish"};

} // namespace

std::string GetLanguageCode() {
    const Shared<LocalUserData> account = GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
    return account ? account->Language() : GetDefultLanguageCode();
}

std::string GetDefultLanguageCode() {
    // The default is the first key, so it shares column 0 with unknown codes.
    return MasterUtility::GetLocalConstString(LanguageKeys.front());
}

int GetColumnIndex(std::string_view language) {
    for (int column = 0; column < std::ssize(LanguageKeys); ++column) {
        // The position found is used as an index into Columns in GetColumnText: the fifth key,
        // "language_korean", gives 4 and so Kr.
        if (language == MasterUtility::GetLocalConstString(LanguageKeys.at(column))) {
            return column;
        }
    }
    return 0;
}

} // namespace Quor::LanguageUtility
