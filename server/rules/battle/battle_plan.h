#pragma once

#include "protocol/schema/fwd.h"
#include "server/call.h"

namespace Quor::LocalServer {

class Player;

/// Draws everything about a run that is left to chance: waves, visitors, roulette prizes and drops.
Battle PlanBattle(const Player& player, const MasterData::Chapter& chapter);

/// The stages of a chapter, in order.
std::vector<MasterData::Stage> StagesOf(const GameData& data, int chapterId);

/// The visitors of one stage: those who come with its waves, and the one who may come after it.
std::vector<MasterData::Npc> VisitorsOf(const GameData& data, int chapterId, const Models::StageWave& stage);

} // namespace Quor::LocalServer
