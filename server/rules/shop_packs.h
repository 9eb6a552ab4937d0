#pragma once

#include "protocol/schema/fwd.h"
#include "server/rules/player.h"

namespace Quor::LocalServer {

/// The player's record of a pack, with its count started again if a new day or week calls for that.
Shared<Models::UserShopPack> PackRecord(Player& player, const MasterData::ShopPack& pack);

/// Counts one purchase and awards the pack's contents. Refuses one beyond the pack's limit.
void DeliverPack(Player& player, const MasterData::ShopPack& pack);

} // namespace Quor::LocalServer
