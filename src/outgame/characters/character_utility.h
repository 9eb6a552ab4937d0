#pragma once

#include "masterdata/schema/fwd.h"

/// The stats of agents and their equipment.
// TODO(outgame/characters): the stat calculations and the other lookups of owned agents.
namespace Quor::CharacterUtility {

/// Grows a stat. Rates are applied in double precision before rounding up, so 100 at 1100 per mille is 111.
/// The empty row changes nothing.
int CalcGrowth(int baseValue, const MasterData::Growth& growth);

/// 0 when the player owns no such agent.
int GetVeyraIdByUserVeyraId(int userVeyraId);

} // namespace Quor::CharacterUtility
