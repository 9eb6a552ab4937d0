#pragma once

#include <string>
#include <string_view>

/// The addresses of web pages, which game constants name.
namespace Quor::WebAddress {

/// The constant's value without one trailing slash. One that starts with a slash is on the game's server.
std::string OfConstant(std::string_view key);

/// The same, telling the page who asks.
std::string WithViewId(std::string_view key, std::string_view viewId);

} // namespace Quor::WebAddress
