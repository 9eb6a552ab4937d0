#pragma once

#include <functional>
#include <string>
#include <string_view>

/// The process's log. Safe to call from any thread.
namespace Quor::Log {

enum class Level { Info, Warning, Error };

using Handler = std::function<void(Level, std::string_view)>;

void Write(Level level, std::string_view message);
void Info(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);

/// Inside a catch block: logs the exception in flight as an error that happened in `place`.
void CurrentException(std::string_view place);

/// Replaces the handler, which at first writes to standard error, and returns the one it had.
Handler SetHandler(Handler handler);

/// Switches off everything below errors.
void SetEnabled(bool enabled);

/// Sees every error, whatever the handler does with it. For the driver and tests.
void SetErrorWatcher(std::function<void(std::string_view)> watcher);

} // namespace Quor::Log
