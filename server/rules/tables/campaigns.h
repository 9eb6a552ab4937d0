#pragma once

#include "protocol/campaign_price.h"
#include "server/call.h"

namespace Quor::LocalServer {

/// Only these may be listed: one that is out of its term would keep the client from starting any quest.
Records<Models::Campaign> RunningCampaigns(const Call& call);

/// A price after the first running campaign that fits. `eventId` narrows `LimitedEvent` down to one event.
int Discounted(const Call& call, int price, CampaignType type, TargetQuestType target, int eventId = 0);

} // namespace Quor::LocalServer
