#pragma once

#include <string>
#include <string_view>

/// The addresses of web pages, which game constants name.
namespace Quor::WebAddress {

/// The address without one trailing slash. One that starts with a slash is on the game's server.
std::string Resolve(std::string address);

/// The same, telling the page who asks.
std::string WithViewId(std::string address, std::string_view viewId);

} // namespace Quor::WebAddress
