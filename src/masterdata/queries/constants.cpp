/*
 * Reads named constants as numbers, texts or flags and keeps each answer in a memo that belongs to
 * the one function, so a key asked for both as int and as text does not collide. Answers for
 * missing keys are kept too, until `ClearCache` empties the memos.
 */
#include "masterdata/queries/constants.h"

#include "masterdata/queries/memo.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/game_constants_extensions.h"
#include "protocol/schema/local_game_constants.h"

namespace Quor::MasterUtility {

using namespace MasterData;

int GetConstInt(std::string_view key) {
    static Memo<std::string, int> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetInt(GetTable<GameConstants>(), key); });
}

std::string GetConstString(std::string_view key) {
    static Memo<std::string, std::string> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetString(GetTable<GameConstants>(), key); });
}

bool GetConstBoolOrDefault(std::string_view key, bool defaultValue) {
    static Memo<std::string, bool> memo;
    return memo.Get(
        key, [&] { return GameConstantsExtensions::GetBoolOrDefault(GetTable<GameConstants>(), key, defaultValue); });
}

std::string GetLocalConstString(std::string_view key) {
    // A memo shared with `GetConstString` would mix up the two tables whenever they hold the same
    // key.
    static Memo<std::string, std::string> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetString(GetTable<LocalGameConstants>(), key); });
}

} // namespace Quor::MasterUtility
