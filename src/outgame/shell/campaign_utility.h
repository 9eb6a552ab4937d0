#pragma once

#include "masterdata/schema/fwd.h"

/// The discounts and bonuses of running campaigns.
namespace Quor::CampaignUtility {

// TODO(outgame/shell): apply the running action point campaigns.
inline int GetCalcStaminaValue(const MasterData::Chapter& chapter, int baseValue) {
    return baseValue;
}

} // namespace Quor::CampaignUtility
