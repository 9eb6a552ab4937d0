#pragma once

#include "engine/async/task.h"

#include <optional>
#include <string>

namespace Quor {

/// LINE's sign-in, which gives an identity token of its own.
namespace LineManager {

void Initialize();

/// Empty when the sign-in failed or was cancelled.
Task<std::string> GetLineIDToken();

/// The token inside the JSON object that LINE delivers. Empty when there is none.
std::string GetIdTokenToJson(const std::string& json);

Task<bool> Logout();

} // namespace LineManager

/// The sign-in of the platform's game service.
namespace GooglePlayGamesManager {

/// A one-time code for the federated service. Nothing when the player is not signed in.
Task<std::optional<std::string>> GetAuthCode();

} // namespace GooglePlayGamesManager
} // namespace Quor
