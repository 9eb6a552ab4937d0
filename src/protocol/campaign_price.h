#pragma once

#include "protocol/models/fwd.h"

namespace Quor {

/// The values of a campaign's `CampaignType`: what it makes cheaper.
enum class CampaignType { AP = 1, Gold, Material };

/// The values of its `TargetType`: where it does.
enum class TargetQuestType {
    Error,
    NQ,
    HQ,
    DailyEvent,
    LimitedEvent,
    EquipEnhancement = 10,
    CharacterEnhancement,
    AbilityEnhancement,
};

} // namespace Quor

namespace Quor::CampaignPrice {

/// The values of a campaign's `TransitionType`: a discount in percent, or off the price itself.
enum class TransitionType { Rate = 1, Direct };

/// What is left of a price, rounded up. Never below 0.
int CalcValue(const Server::Models::Campaign& campaign, int price);

} // namespace Quor::CampaignPrice
