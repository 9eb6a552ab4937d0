#pragma once

#include "programs/driver/reply.h"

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

} // namespace Quor::Driver
