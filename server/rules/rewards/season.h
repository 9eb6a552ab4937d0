#pragma once

#include "protocol/schema/fwd.h"
#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// The empty row between seasons.
MasterData::Season CurrentSeason(const Call& call);

/// The player's record of the current season; null between seasons.
Shared<Models::UserSeason> SeasonRecord(Player& player);

/// Raises the season level as far as the points reach.
void AddSeasonPoints(Player& player, int points);

/// Pays one lane of a reached step, and returns the step's record. A lane that was paid before pays nothing.
Shared<Models::UserSeasonReward> AwardSeasonLane(Player& player, int stepId, int lane);

/// Sells the points that the next step lacks.
void BuyNextSeasonStep(Player& player);

/// Gives what was left unclaimed of seasons that are over. `SettleEndedMissions` tells of it.
void SettleEndedSeasons(Player& player);

/// Gives what was left unclaimed of a season that comes round, and starts it afresh.
void RestartMonthlySeason(Player& player);

/// Whether a step that the player has reached has a reward left to take.
bool HasSeasonReward(Player& player);

} // namespace Quor::LocalServer
