/*
 * Finds the listed campaign that applies to a chapter or a cost and works out the price it leaves.
 * The lookups share FindCampaign, which returns the first match, so the order of the list decides
 * between campaigns that both fit. A chapter is first turned into a target type by
 * GetTargetQuestType, which for an event chapter goes from the player's record to the listed quest
 * and on to its management row. Gold and material costs pass through Discount, which checks state
 * and term, while the stamina lookup checks neither.
 */
#include "rules/campaign_utility.h"

#include "masterdata/queries/events.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/models/event.h"
#include "protocol/models/home.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"

#include <algorithm>

namespace Quor::CampaignUtility {
namespace {

using Models::Campaign;

// The test runs only on campaigns of the wanted type. Null means that none fits, and the callers
// then keep the full price.
template <class Test>
Shared<Campaign> FindCampaign(CampaignType type, Test test) {
    for (const Shared<Campaign>& campaign : GetDataStore<CampaignListDataStore>()->List) {
        if (static_cast<CampaignType>(campaign->CampaignType) == type && test(*campaign)) {
            return campaign;
        }
    }
    return nullptr;
}

bool Targets(const Campaign& campaign, TargetQuestType type) {
    return static_cast<TargetQuestType>(campaign.TargetType) == type;
}

bool IsInTerm(const Campaign& campaign) {
    return IsLimitTimeClear(campaign.StartAt, campaign.EndAt);
}

Shared<Campaign> FindStaminaCampaign(const MasterData::Chapter& chapter) {
    int eventId = 0;
    // Has to run before the search, because the test below reads the eventId that this call fills
    // in.
    const TargetQuestType type = GetTargetQuestType(chapter, eventId);
    return FindCampaign(CampaignType::AP, [&](const Campaign& campaign) {
        // An eventId of 0 means that the target type alone decides. For a limited event the
        // campaign must also name that event, so one for event 7 does not touch the price in event
        // 8.
        return Targets(campaign, type) && (eventId == 0 || eventId == campaign.TargetValue);
    });
}

int Discount(CampaignType campaignType, TargetQuestType type, int cost) {
    // A cost of 0 or less goes back unchanged, without a search.
    if (cost < 1) {
        return cost;
    }
    const Shared<Campaign> running = FindCampaign(campaignType, [&](const Campaign& campaign) {
        // Accepts any state but Private, whereas IsHoldCampaign insists on Public.
        return Targets(campaign, type) && static_cast<StateType>(campaign.State) != StateType::Private &&
               IsInTerm(campaign);
    });
    const int reduced = running ? CampaignPrice::CalcValue(*running, cost) : cost;
    // A cost of 100 that a campaign brings down to 0 stays at 100, while one brought down to 1 is
    // charged as 1.
    return reduced < 1 ? cost : reduced;
}

} // namespace

bool IsLimitTimeClear(std::optional<DateTime> startAt, std::optional<DateTime> endAt) {
    return startAt && endAt && ServerClock().IsInTerm(*startAt, *endAt);
}

bool IsFinishAnyCampaign(CampaignType campaignType) {
    // A campaign that has yet to start counts here as well, and so does one that lacks a bound,
    // since IsInTerm is false for both.
    return FindCampaign(campaignType, [](const Campaign& campaign) { return !IsInTerm(campaign); }) != nullptr;
}

bool IsHoldCampaign(CampaignType campaignType, TargetQuestType targetType) {
    const auto isHeld = [&](const Campaign& campaign) {
        return Targets(campaign, targetType) && static_cast<StateType>(campaign.State) == StateType::Public &&
               IsInTerm(campaign);
    };
    return FindCampaign(campaignType, isHeld) != nullptr;
}

bool IsHoldStaminaCampaign(const MasterData::Chapter& chapter) {
    return FindStaminaCampaign(chapter) != nullptr;
}

bool IsEventChapter(const MasterData::Chapter& chapter) {
    return std::ranges::any_of(MasterUtility::GetEventQuestLevels(),
                               [&](const auto& level) { return level.ChapterId() == chapter.Id(); });
}

Shared<Models::EventQuest> FindEventQuest(const MasterData::Chapter& chapter) {
    // Kept in a local because the iterator found below points into it. The same goes for the list
    // of quests.
    const auto played = GetDataStore<UserEventListDataStore>()->GetUserEventChapterList();
    const auto record = std::ranges::find_if(played, [&](const auto& each) { return each->ChapterId == chapter.Id(); });
    if (record == played.end()) {
        return nullptr;
    }
    const auto quests = GetDataStore<EventListDataStore>()->GetEventList();
    const auto quest =
        std::ranges::find_if(quests, [&](const auto& each) { return each->Id == (*record)->EventQuestId; });
    return quest == quests.end() ? nullptr : *quest;
}

TargetQuestType GetTargetQuestType(const MasterData::Chapter& chapter, int& targetValue) {
    // Cleared first, so that each early return leaves 0 behind.
    targetValue = 0;
    // The event test comes before the mode, so an event chapter never counts as NQ or HQ, whatever
    // its mode.
    if (!IsEventChapter(chapter)) {
        return chapter.Mode() == LocalAppConst::ChapterMode::Normal ? TargetQuestType::NQ : TargetQuestType::HQ;
    }
    const auto quest = FindEventQuest(chapter);
    // Without a record of the chapter or a listed quest, the kind of event cannot be told.
    if (!quest) {
        return TargetQuestType::Error;
    }
    if (quest->EventManagementId == 0) {
        return TargetQuestType::DailyEvent;
    }
    // The id is taken from the management row and not from the quest, so a row with id 0 ends as
    // Error.
    targetValue = MasterUtility::GetEventManagement(quest->EventManagementId).Id();
    return targetValue == 0 ? TargetQuestType::Error : TargetQuestType::LimitedEvent;
}

int GetCalcStaminaValue(const MasterData::Chapter& chapter, int baseValue) {
    const Shared<Campaign> campaign = FindStaminaCampaign(chapter);
    return campaign ? CampaignPrice::CalcValue(*campaign, baseValue) : baseValue;
}

int GetCalcGoldValue(TargetQuestType type, int gold) {
    return Discount(CampaignType::Gold, type, gold);
}

int GetCalcMaterialValue(TargetQuestType type, int material) {
    return Discount(CampaignType::Material, type, material);
}

} // namespace Quor::CampaignUtility
