/*
 * Finds constants by key and turns their text into numbers or flags. The typed readers of
 * GameConstants go through GetString and thus TryGetString, so only the latter can tell a missing
 * key from a value that is present.
 */
#include "protocol/schema/game_constants_extensions.h"

#include "base/text.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/local_game_constants.h"

namespace Quor::GameConstantsExtensions {

using namespace MasterData;

std::optional<std::string> TryGetString(const GameConstants& constants, std::string_view key) {
    // A search by column walks the rows in table order, so a lookup costs time in proportion to
    // the table.
    const GameConstant constant = constants.First(&GameConstant::GetTextKeyBytes, key);
    return constant.IsValid() ? std::optional(constant.Value()) : std::nullopt;
}

std::string GetString(const GameConstants& constants, std::string_view key) {
    return TryGetString(constants, key).value_or("");
}

std::string GetString(const LocalGameConstants& constants, std::string_view key) {
    // Needs no validity check: a missing key gives the empty row, whose columns can still be read.
    return constants.First(&LocalGameConstant::GetTextKeyBytes, key).Value();
}

int GetInt(const GameConstants& constants, std::string_view key) {
    // A missing key, text that is no number and a real 0 all give 0 here.
    return TryParseInt(GetString(constants, key)).value_or(0);
}

float GetFloat(const GameConstants& constants, std::string_view key) {
    return TryParseFloat(GetString(constants, key)).value_or(0);
}

std::optional<bool> TryGetBool(const GameConstants& constants, std::string_view key) {
    return TryParseBool(GetString(constants, key));
}

bool GetBoolOrDefault(const GameConstants& constants, std::string_view key, bool defaultValue) {
    // The default also replaces a value that is present but does not parse.
    return TryGetBool(constants, key).value_or(defaultValue);
}

} // namespace Quor::GameConstantsExtensions
