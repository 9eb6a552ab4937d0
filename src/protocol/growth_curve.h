#pragma once

#include "protocol/schema/fwd.h"

namespace Quor::MasterData {

/// The step of a growth curve, or the empty row. Groups and levels count from 1.
Growth FindGrowth(const Growths& growths, int groupId, int level);

/// Grows a quantity in exact arithmetic, so 100 at 1100 per mille is 110. The empty row changes nothing.
/// Stats round differently: see `CharacterUtility::CalcGrowth`.
int GrowQuantity(int baseValue, const Growth& growth);

} // namespace Quor::MasterData
