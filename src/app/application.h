#pragma once

namespace Quor::Application {

/// Told to the server, which decides by it whether the game must be updated.
inline constexpr const char* Version = "1.0.0";

} // namespace Quor::Application
