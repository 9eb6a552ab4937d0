/*
 * Runs one-line text commands, answering in JSON, and derives a wall clock from the loop's time.
 * Commands enter a shared map while static objects are built, and Execute finds them there by the
 * first word of a line. The clock adds the seconds run to a start time, which StartWallClock
 * restores from a file, ShiftWallClock moves and SaveWallClock folds together with the seconds run
 * for the next start.
 */
#include "programs/driver/driver.h"

#include "base/date_time.h"
#include "base/files.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"

#include <fmt/core.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <utility>

#include <fcntl.h>
#include <unistd.h>

namespace Quor::Driver {
namespace {

/// 2026-01-05 12:00 UTC.
constexpr std::int64_t FirstStart = 1'767'614'400;

std::atomic<double> secondsRun = 0;
std::atomic<std::int64_t> startedAt = FirstStart;

const Loop::System ClockTicker(Loop::Phase::Input, [] { secondsRun = Time::Realtime(); });

DateTime VirtualNow() {
    return DateTime::FromUnixSeconds(startedAt).AddSeconds(secondsRun);
}

std::string ClockFile() {
    return DataFolder() + "/virtual_clock";
}

std::mutex errorsMutex;
std::vector<std::string> errors;

// Built on first use, because commands register from namespace scope, where the order of
// construction between source files is not fixed.
auto& Commands() {
    static std::map<std::string, void (*)(const std::string&, Reply&)> commands;
    return commands;
}

} // namespace

// A name that is already taken keeps its first function, since emplace does not replace.
Command::Command(std::string name, void (*run)(const std::string&, Reply&)) {
    Commands().emplace(std::move(name), run);
}

std::string Execute(const std::string& line) {
    const auto space = line.find(' ');
    // Without a space, `space` is npos and substr takes the whole line as the name.
    const auto command = Commands().find(line.substr(0, space));
    try {
        if (command == Commands().end()) {
            throw std::invalid_argument("unknown command: " + line);
        }
        Reply reply;
        command->second(space == std::string::npos ? "" : line.substr(space + 1), reply.Add("ok", true));
        return reply.Text();
    } catch (const std::exception& error) {
        // A fresh reply, so whatever the command had added before it threw is dropped.
        return Reply().Add("ok", false).Add("error", error.what()).Text();
    }
}

void WatchErrors() {
    Log::SetErrorWatcher([](std::string_view error) {
        const std::lock_guard lock(errorsMutex);
        errors.emplace_back(error);
    });
}

std::vector<std::string> TakeErrors() {
    const std::lock_guard lock(errorsMutex);
    return std::exchange(errors, {});
}

void StartWallClock() {
    if (Files::Exists(ClockFile())) {
        startedAt = TryParseLong(Files::ReadText(ClockFile())).value_or(FirstStart);
    }
    SetWallClock(VirtualNow);
}

void SaveWallClock() {
    // Overwritten in place with as many digits, so that a kill cannot leave it empty.
    const int file = open(ClockFile().c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
    if (file >= 0) {
        // The file is not truncated, so a number with fewer digits would leave old ones behind it.
        // With 90 seconds run from 1767614400, this writes 1767614491.
        dprintf(file, "%s", fmt::format("{:010}", VirtualNow().ToUnixSeconds() + 1).c_str());
        close(file);
    }
}

void ShiftWallClock(std::int64_t seconds) {
    startedAt = std::max<std::int64_t>(startedAt + seconds, 0);
}

} // namespace Quor::Driver
