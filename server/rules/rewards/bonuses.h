#pragma once

#include "server/rules/player/player.h"

// What a player gets for coming back.
namespace Quor::LocalServer {

bool IsLoginBonusDue(const Player& player);
/// Awards the next day of the cycle.
void AwardLoginBonus(Player& player);

/// Gives today's reward of each running event login bonus, and returns the ids of those that paid.
SharedList<int> GiveEventLoginBonuses(Player& player);
/// The client would go on promising the gifts of an ended one.
Records<Models::UserEventLoginBonus> RunningEventLoginBonuses(const Player& player);

/// Starts it, once, for a player who has won the chapter that unlocks it.
void StartTimeBonus(Player& player);
bool IsTimeBonusDue(const Player& player);
bool IsAdTimeBonusDue(const Player& player);
/// Awards what has piled up since the last receipt.
void AwardTimeBonus(Player& player);
/// Awards a fixed number of hours, and leaves the pile alone.
void AwardAdTimeBonus(Player& player);

} // namespace Quor::LocalServer
