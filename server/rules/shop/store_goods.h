#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// Awards one unit of whatever is sold at this tier: a pack, an agent, the season's pass or a gacha play. The order has
/// been paid, so no term of sale applies any more. Only `SettleOrder` calls it.
void GrantStoreGoods(Player& player, int tierId);

} // namespace Quor::LocalServer
