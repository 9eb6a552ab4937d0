/*
 * Installs itself as the log handler, keeps the latest lines under a lock and forwards each line.
 */
#include "framework/log_handler.h"

namespace Quor::Kestrel {

LogHandler::LogHandler()
    : _defaultLogHandler(Log::SetHandler([this](Log::Level level, std::string_view line) { Handle(level, line); })) {}

LogHandler::~LogHandler() {
    // Puts back the handler found at construction, whichever is installed now, so nested instances
    // must end in reverse order.
    Log::SetHandler(_defaultLogHandler);
}

std::deque<std::string> LogHandler::Logs() const {
    const std::scoped_lock lock(_mutex);
    return _logs;
}

void LogHandler::Handle(Log::Level level, std::string_view message) {
    const std::scoped_lock lock(_mutex);
    _logs.emplace_back(message);
    if (_logs.size() > KeepLogLimit) {
        _logs.pop_front();
    }
    _defaultLogHandler(level, message);
}

} // namespace Quor::Kestrel
