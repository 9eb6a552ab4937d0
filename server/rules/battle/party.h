#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// Refuses a party that is another player's, has no leader, or names an agent twice or one that is not owned.
void SetParty(Player& player, const Shared<Models::UserParty>& party);

} // namespace Quor::LocalServer
