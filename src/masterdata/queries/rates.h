#pragma once

#include <string_view>

namespace Quor::MasterUtility {

// A constant that is missing or malformed reads as 0.

float GetConstFloat(std::string_view key);
/// A constant that is given in thousandths, as a rate, a length or seconds.
float GetConstRate(std::string_view key);

} // namespace Quor::MasterUtility
