#pragma once

#include "base/shared.h"
#include "base/shared_list.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

namespace Quor {

using Mission = Shared<Server::Models::UserAchievement>;
using Missions = SharedList<Mission>;

/// What the screens ask of the player's record of a mission.
namespace UserAchievements {

bool IsClaimable(const Mission& mission);
bool IsInProgress(const Mission& mission);
bool IsReceived(const Mission& mission);
bool IsNotReceived(const Mission& mission);
MasterData::Achievement RowOf(const Mission& mission);

/// Without the received ones, and the claimable ones first.
Missions InListOrder(const Missions& missions);

} // namespace UserAchievements

} // namespace Quor
