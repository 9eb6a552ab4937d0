#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// The values of "tutorial_state".
enum TutorialState { TutorialStart = 0, TutorialEnd = 2 };

/// Fills a blank account with what every player starts with, and with a test's head start.
void SetUpNewAccount(Player& player);

} // namespace Quor::LocalServer
