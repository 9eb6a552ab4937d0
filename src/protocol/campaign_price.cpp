/*
 * Applies a campaign's discount to a price in 64-bit arithmetic; an unknown transition type leaves
 * the price as it is.
 */
#include "protocol/campaign_price.h"

#include "base/numeric.h"
#include "protocol/models/home.h"

#include <algorithm>

namespace Quor::CampaignPrice {

int CalcValue(const Server::Models::Campaign& campaign, int price) {
    constexpr std::int64_t Percent = 100;
    const std::int64_t discount = SaturateToInt(campaign.TransitionValue); // So that no sum below can overflow.
    std::int64_t left = price;
    switch (static_cast<TransitionType>(campaign.TransitionType)) {
    case TransitionType::Rate:
        // Adding 99 before the division rounds up: 99 at 15 percent off is (8415 + 99) / 100 = 85.
        left = (price * (Percent - discount) + Percent - 1) / Percent;
        break;
    case TransitionType::Direct:
        left = price - discount;
        break;
    }
    // A discount above the whole price ends at 0.
    return SaturateToInt(std::max<std::int64_t>(0, left));
}

} // namespace Quor::CampaignPrice
