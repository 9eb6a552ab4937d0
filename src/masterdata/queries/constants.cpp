#include "framework/extensions/number_extensions.h"
#include "masterdata/master_utility.h"
#include "protocol/const_rate.h"

#include "base/text.h"
#include "masterdata/queries/memo.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/game_constants_extensions.h"
#include "protocol/schema/local_game_constants.h"

namespace Quor::MasterUtility {

using namespace MasterData;

void ClearCache() {
    MemoBase::ClearAll();
}

int GetConstInt(std::string_view key) {
    static Memo<std::string, int> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetInt(GetTable<GameConstants>(), key); });
}

float GetConstRate(std::string_view key) {
    return ThousandthRateToFloat(GetConstInt(key));
}

float GetConstFloat(std::string_view key) {
    static Memo<std::string, float> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetFloat(GetTable<GameConstants>(), key); });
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
    static Memo<std::string, std::string> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetString(GetTable<LocalGameConstants>(), key); });
}

std::vector<int> GetDelimitedIntList(std::string_view val) {
    std::vector<int> numbers;
    for (const std::string& piece : Split(val, ';')) {
        if (const std::optional<int> number = TryParseInt(piece)) {
            numbers.push_back(*number);
        }
    }
    return numbers;
}

} // namespace Quor::MasterUtility
