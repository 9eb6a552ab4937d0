#pragma once

#include "programs/driver/reply.h"

#include <cstdint>

/// The commands of `quor-drive`, and the virtual wall clock they run on.
namespace Quor::Driver {

/// Defining one at namespace scope adds a command. `run` gets the rest of the line, and fails by throwing.
struct Command {
    Command(std::string name, void (*run)(const std::string& arguments, Reply& reply));
};

/// Runs one line and returns its answer.
std::string Execute(const std::string& line);

/// Keeps every error that is logged from now on.
void WatchErrors();
std::vector<std::string> TakeErrors();

/// Makes the wall clock follow the frames. It goes on from where the last run on this data folder stopped.
void StartWallClock();
void SaveWallClock();
/// As when somebody sets the device's clock. Seconds below zero set it back, at most to 1970.
void ShiftWallClock(std::int64_t seconds);

} // namespace Quor::Driver
