/*
 * Passes log messages to a replaceable handler. Info, Warning, Error and CurrentException all end
 * in Write, which shows errors to the watcher before the handler gets them. Write and the setters
 * share one State and take its mutex, so a handler is never replaced by another thread while it
 * runs.
 */
#include "base/log.h"

#include "base/text.h"

#include <cstdio>
#include <exception>
#include <fmt/core.h>
#include <mutex>
#include <utility>

namespace Quor::Log {
namespace {

/// A message may quote what somebody else wrote, which must not steer the terminal.
std::string WithoutControls(std::string_view message) {
    std::string safe;
    for (std::size_t position = 0; position < message.size();) {
        const char32_t letter = NextCodePoint(message, position);
        // Tests decoded code points, not bytes, since bytes from 0x80 to 0x9f also occur inside
        // ordinary UTF-8 letters. An escape character comes out as the visible text "\x1b".
        const bool isControl = (letter < 0x20 && letter != '\n' && letter != '\t') || (letter >= 0x7f && letter < 0xa0);
        if (isControl) {
            safe += fmt::format("\\x{:02x}", static_cast<std::uint32_t>(letter));
        } else {
            AppendCodePoint(safe, letter);
        }
    }
    return safe;
}

void WriteToStandardError(Level level, std::string_view message) {
    const char* prefix = level == Level::Error ? "error: " : level == Level::Warning ? "warning: " : "";
    const std::string line = fmt::format("{}{}\n", prefix, WithoutControls(message));
    std::fwrite(line.data(), 1, line.size(), stderr);
}

struct State {
    // Recursive because the handler and the watcher run with the lock held: one that logs enters
    // Write again on the same thread, where a plain mutex would deadlock.
    std::recursive_mutex Mutex;
    Handler Output = WriteToStandardError;
    std::function<void(std::string_view)> ErrorWatcher;
    bool Enabled = true;
};

State& TheState() {
    static State& state = *new State; // Never destroyed: other statics may log as they go.
    return state;
}

} // namespace

void Write(Level level, std::string_view message) {
    State& state = TheState();
    const std::lock_guard lock(state.Mutex);
    if (level == Level::Error && state.ErrorWatcher) {
        state.ErrorWatcher(message);
    }
    // An empty handler discards the message, yet the watcher has already seen an error by then.
    if (state.Output && (state.Enabled || level == Level::Error)) {
        state.Output(level, message);
    }
}

void Info(std::string_view message) {
    Write(Level::Info, message);
}

void Warning(std::string_view message) {
    Write(Level::Warning, message);
}

void Error(std::string_view message) {
    Write(Level::Error, message);
}

void CurrentException(std::string_view place) {
    try {
        // Rethrowing is how the type of the exception is found. With none in flight, this ends the
        // process through std::terminate.
        throw;
    } catch (const std::exception& error) {
        Error(fmt::format("{}: {}", place, error.what()));
    } catch (...) {
        Error(fmt::format("{}: unknown exception", place));
    }
}

Handler SetHandler(Handler handler) {
    const std::lock_guard lock(TheState().Mutex);
    // The caller can keep the old handler and put it back later.
    return std::exchange(TheState().Output, std::move(handler));
}

void SetEnabled(bool enabled) {
    const std::lock_guard lock(TheState().Mutex);
    TheState().Enabled = enabled;
}

void SetErrorWatcher(std::function<void(std::string_view)> watcher) {
    const std::lock_guard lock(TheState().Mutex);
    TheState().ErrorWatcher = std::move(watcher);
}

} // namespace Quor::Log
