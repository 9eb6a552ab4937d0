#pragma once

#include "server/rules/player/player.h"
#include "server/rules/rewards/deeds.h"

// How far a player is with each mission, and what the missions pay.
namespace Quor::LocalServer {

/// Every running mission, in its list.
Models::GetUserAchievementsResponse ListMissions(const Player& player);

/// Whether a reward waits on one of the tabs with rows. Stamps are taken without being asked for.
bool HasMissionReward(const Player& player);

/// Awards what an achieved mission pays, and refuses any other.
void ReceiveMission(Player& player, int achievementId);

/// Gives what was left unclaimed of missions whose term is over. True when anything has been given unasked since the
/// last call, also by the turn of the month.
bool SettleEndedMissions(Player& player);

/// Gives what was left unclaimed of the missions that come round, and starts them afresh.
void RestartMonthlyMissions(Player& player);

} // namespace Quor::LocalServer
