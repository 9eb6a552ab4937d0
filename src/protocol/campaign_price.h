#pragma once

#include "protocol/models/fwd.h"

namespace Quor::CampaignPrice {

/// The values of a campaign's `TransitionType`: a discount in percent, or off the price itself.
enum class TransitionType { Rate = 1, Direct };

/// What is left of a price, rounded up. Never below 0.
int CalcValue(const Server::Models::Campaign& campaign, int price);

} // namespace Quor::CampaignPrice
