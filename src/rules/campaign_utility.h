#pragma once

#include "base/date_time.h"
#include "base/shared.h"
#include "protocol/campaign_price.h"
#include "protocol/models/fwd.h"

#include <optional>

namespace Quor::MasterData {
class Chapter;
}

/// Which campaign discounts a cost, for showing and testing it. The server charges the real one.
namespace Quor::CampaignUtility {

using Quor::CampaignType;
using Quor::TargetQuestType;
enum class StateType { Private, Public };

/// Needs both bounds, and neither belongs to the term.
bool IsLimitTimeClear(std::optional<DateTime> startAt, std::optional<DateTime> endAt);

/// Whether a listed campaign of the type is out of its term, which means that the list is stale.
bool IsFinishAnyCampaign(CampaignType campaignType);
bool IsHoldCampaign(CampaignType campaignType, TargetQuestType targetType);
bool IsHoldStaminaCampaign(const MasterData::Chapter& chapter);

/// `targetValue` becomes the event's id for a limited event, and otherwise 0.
TargetQuestType GetTargetQuestType(const MasterData::Chapter& chapter, int& targetValue);

/// Takes every listed campaign as running, and may give 0.
int GetCalcStaminaValue(const MasterData::Chapter& chapter, int baseValue);

/// A discount that would leave nothing to pay does not apply to these two.
int GetCalcGoldValue(TargetQuestType type, int gold);
int GetCalcMaterialValue(TargetQuestType type, int material);

/// Whether the chapter belongs to an event.
bool IsEventChapter(const MasterData::Chapter& chapter);

/// The quest of an event chapter. Null unless the player has a record of the chapter and the server lists the quest.
Shared<Server::Models::EventQuest> FindEventQuest(const MasterData::Chapter& chapter);

} // namespace Quor::CampaignUtility
