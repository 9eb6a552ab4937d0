#pragma once

#include "engine/async/task.h"

#include <string>

/// An account's key goes to whichever server the game plays on, so that must be the one which made the account.
namespace Quor::ServerOfAccount {

/// Stands for the server inside the game's own process, whose secrets change at every start.
inline constexpr const char* Local = "local";

/// What a remote server is known by: its secret, and whether it proves who it is. It may have another name tomorrow,
/// unless it has no secret.
std::string IdentityOf(const std::string& address, const std::string& hashSecret);

/// What the game plays on in this run.
void Enter(std::string identity);

/// Whether the server may be told of the device's account.
bool IsHere();

/// Finishes at once unless the device's account belongs elsewhere. Then it says so, and gives true only for a player
/// who answers that the server has merely changed its secret.
Task<bool> Ensure();

} // namespace Quor::ServerOfAccount
