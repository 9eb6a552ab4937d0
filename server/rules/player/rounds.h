#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// On the account's first request in a later month, clears what belonged to the last round of the monthly terms.
void TurnRound(Player& player);

} // namespace Quor::LocalServer
