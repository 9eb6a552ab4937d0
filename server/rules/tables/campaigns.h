#pragma once

#include "server/call.h"

namespace Quor::LocalServer {

enum class CampaignType { ActionPoint = 1, Gold = 2, Material = 3 };

enum class CampaignTarget {
    NormalQuest = 1,
    HardQuest = 2,
    DailyEvent = 3,
    LimitedEvent = 4,
    EquipEnhancement = 10,
    CharacterEnhancement = 11,
    AbilityEnhancement = 12,
};

/// Only these may be listed: one that is out of its term would keep the client from starting any quest.
Records<Models::Campaign> RunningCampaigns(const Call& call);

/// A price after the first running campaign that fits. `eventId` narrows `LimitedEvent` down to one event.
int Discounted(const Call& call, int price, CampaignType type, CampaignTarget target, int eventId = 0);

} // namespace Quor::LocalServer
