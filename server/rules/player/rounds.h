#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// Notes the account's first request of a day. On that of a later month, clears what belonged to the last round of the
/// monthly terms.
void TurnRound(Player& player);

} // namespace Quor::LocalServer
