#pragma once

#include "protocol/schema/fwd.h"

#include <optional>
#include <string>
#include <string_view>

/// Reads constants straight from their table. The first row with a key holds; a failed parse is not reported.
namespace Quor::GameConstantsExtensions {

std::optional<std::string> TryGetString(const MasterData::GameConstants& constants, std::string_view key);
std::string GetString(const MasterData::GameConstants& constants, std::string_view key);
std::string GetString(const MasterData::LocalGameConstants& constants, std::string_view key);
int GetInt(const MasterData::GameConstants& constants, std::string_view key);
float GetFloat(const MasterData::GameConstants& constants, std::string_view key);
std::optional<bool> TryGetBool(const MasterData::GameConstants& constants, std::string_view key);
bool GetBoolOrDefault(const MasterData::GameConstants& constants, std::string_view key, bool defaultValue);

} // namespace Quor::GameConstantsExtensions
