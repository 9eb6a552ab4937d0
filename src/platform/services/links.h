#pragma once

#include <string>

/// Opens web addresses outside the game.
namespace Quor::Links {

/// Refuses, with a warning, all but http and https addresses. Without a window, as in tests, nothing is started.
bool Open(const std::string& url);

/// The last address that `Open` took.
const std::string& LastOpened();

} // namespace Quor::Links
