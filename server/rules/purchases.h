#pragma once

#include "server/rules/player.h"

namespace Quor::LocalServer {

/// What the player may spend in the store each month, in yen; 0 when there is no limit.
int AgePurchaseLimit(const Player& player);

} // namespace Quor::LocalServer
