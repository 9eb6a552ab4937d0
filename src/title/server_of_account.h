#pragma once

#include "engine/async/task.h"

#include <string>

/// An account's key goes to whichever server the game plays on, so that must be the one which made the account.
namespace Quor::ServerOfAccount {

/// The game plays on the server inside its own process in this run, whose secrets change at every start.
void EnterLocal();
/// It plays on a remote server. That is known by its secret, and by whether it proves who it is. It may have another
/// name tomorrow, unless it has no secret.
void Enter(const std::string& address, const std::string& hashSecret);

/// Whether the server may be told of the device's account.
bool IsHere();

/// Finishes at once unless the device's account belongs elsewhere. Then it says so, and gives true only for a player
/// who answers that the server has merely changed its secret.
Task<bool> Ensure();

} // namespace Quor::ServerOfAccount
