#pragma once

#include "protocol/models/home.h"
#include "server/rules/player/player.h"

// A vote between two sides, in which all accounts take part. It starts afresh with each term of its shop.
namespace Quor::LocalServer {

/// Buys the side's offer `count` times, each for one vote.
void CastVotes(Player& player, int presentId, int count);

/// For the running votes: the player's own as they stand, and everyone's as of the latest count.
void ReportVotes(const Player& player, Models::GetHomeInfoResponse& reply);

} // namespace Quor::LocalServer
