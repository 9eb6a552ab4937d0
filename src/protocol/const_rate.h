#pragma once

#include <string_view>

namespace Quor::MasterUtility {

/// A constant that is given in thousandths, as a rate, a length or seconds.
float GetConstRate(std::string_view key);

} // namespace Quor::MasterUtility
