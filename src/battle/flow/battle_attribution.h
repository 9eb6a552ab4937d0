#pragma once

#include "protocol/schema/fwd.h"

/// Tells the attribution service of battles, by the chapter's mode. The tutorial's battle is not reported.
namespace Quor::BattleAttribution {

void TrackStart(const MasterData::Chapter& chapter);
void TrackWin(const MasterData::Chapter& chapter);

} // namespace Quor::BattleAttribution
