#pragma once

#include <string>
#include <string_view>

namespace Quor::MasterUtility {

// A constant that is missing or malformed reads as 0, the empty text or the default.

int GetConstInt(std::string_view key);
std::string GetConstString(std::string_view key);
/// The first answer for a key is kept, whatever default later calls pass.
bool GetConstBoolOrDefault(std::string_view key, bool defaultValue);
std::string GetLocalConstString(std::string_view key);

} // namespace Quor::MasterUtility
