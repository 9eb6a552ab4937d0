#pragma once

#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// Awards one unit of whatever is sold at this tier: a pack, an agent, the season's pass or a gacha play. The order has
/// been paid, so no term or limit of sale applies any more. False when it cannot be delivered. Only `SettleOrder`
/// calls it.
bool GrantStoreGoods(Player& player, int tierId);

} // namespace Quor::LocalServer
