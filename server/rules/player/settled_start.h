#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// For tests: puts behind a new account all that would greet it. The device's half is in programs/settled_start.h.
void SettleAccount(Player& player);

} // namespace Quor::LocalServer
