#pragma once

#include "engine/async/task.h"

// What the title says when the device's storage lets it down.
namespace Quor::StorageError {

/// Finishes when the player asks to try again.
Task<> AskToRetry();
Task<> ShowUnwritable();
Task<> ShowUnreadableAccount();
/// Says how to get the account back. True when the player would rather have a new one.
Task<bool> AskToReplaceDamagedAccount();
/// Of the sounds that the game ships with. Finishes when the player asks to try again.
Task<> ShowUnreadableSounds();

} // namespace Quor::StorageError
