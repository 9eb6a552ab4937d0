#pragma once

#include "base/log.h"

#include <deque>
#include <mutex>

namespace Quor::Kestrel {

/// While it lives, it remembers the most recent lines of the log and passes each on to the handler before it.
class LogHandler {
public:
    static constexpr std::size_t KeepLogLimit = 100;

    LogHandler();
    ~LogHandler();

    /// Oldest first.
    std::deque<std::string> Logs() const;

private:
    void Handle(Log::Level level, std::string_view message);

    mutable std::mutex _mutex;
    std::deque<std::string> _logs;
    Log::Handler _defaultLogHandler;
};

} // namespace Quor::Kestrel
