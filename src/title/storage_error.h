#pragma once

#include "engine/async/task.h"

// What the title says when the device's storage lets it down.
namespace Quor::StorageError {

/// Finishes when the player asks to try again.
Task<> AskToRetry();
Task<> ShowUnwritable();
Task<> ShowUnreadableAccount();

} // namespace Quor::StorageError
