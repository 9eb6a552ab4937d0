#pragma once

#include "protocol/schema/fwd.h"
#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// The player's record of a pack, with its count started again if a new day or week calls for that.
Shared<Models::UserShopPack> PackRecord(Player& player, const MasterData::ShopPack& pack);

/// Counts the purchases and awards the pack's contents, whatever its limit.
void DeliverPack(Player& player, const MasterData::ShopPack& pack, int count = 1);

/// Sells a pack that is free or costs items or an advertisement. Refuses one that is not on sale or sold out, costs
/// money or holds an agent that the player owns.
void SellPack(Player& player, const MasterData::ShopPack& pack, int count, std::optional<int> isSkipAd);

/// How many of an item a purchase of the pack would award.
std::int64_t QuantityInPack(const Player& player, const MasterData::ShopPack& pack, int itemId, int count);

/// Whether the advertisement of a daily pack can be watched with all its views back.
bool HasFreeDailyPack(Player& player);

std::vector<MasterData::Shop> OpenShops(const Player& player);
/// Appends a shop's packs on sale, each with the player's record: without one the client offers no advertisement.
void ListPacks(Player& player, int shopId, Records<Models::ShopPack>& packs, Records<Models::UserShopPack>& records);

} // namespace Quor::LocalServer
