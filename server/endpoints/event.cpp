/*
 * Lists the event quests that are open or start soon, restores a quest's challenges, and passes
 * presents on as votes. A quest linked to an event takes its term from that event, otherwise from
 * its own row. The list combines the quest, the player's record of it and the player's chapters.
 * Recovery is allowed only once no challenge is left, and is paid by watching an ad or with an
 * item, each with its own allowance.
 */
#include "protocol/event_challenges.h"
#include "protocol/models/shop.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "server/endpoint.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/votes.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace Models;

/// A quest is listed this long before it starts.
constexpr UnixTime AdvanceNotice = 7 * Day;

/// The client needs both ends of the term. A quest that never closes is shown as today's.
Shared<EventQuest> Describe(const Player& player, const MasterData::EventQuest& row) {
    // The event's dates replace both of the quest's own dates; the two sources are not mixed.
    const auto event = player.Data.Get<MasterData::EventManagements>().Find(row.EventManagementId());
    const UnixTime start = event.IsValid() ? event.StartAt() : row.StartAt();
    const UnixTime end = event.IsValid() ? event.EndAt() : row.EndAt();
    auto quest = FromRow<EventQuest>(row);
    quest->StartAt = ToDate(end != 0 ? start : StartOfDay(player.Now));
    quest->EndAt = ToDate(end != 0 ? end : EndOfDay(player.Now));
    return quest;
}

bool StartsSoon(const Player& player, const MasterData::EventQuest& row) {
    // With a start 3 days away the wait lies within the notice and the quest is listed; at 8 days
    // it is not yet. A start in the past gives a negative wait and is left to IsOpen.
    const UnixTime wait = ToUnix(Describe(player, row)->StartAt) - player.Now;
    return wait >= 0 && wait <= AdvanceNotice && player.IsInCountriesOf(row.EventManagementId());
}

GetEventListResponse GetEventList(Player& player) {
    // Has to run before the account's chapters are read below, so that chapters it opens are part
    // of this reply.
    OpenChapters(player);
    auto rows = player.Data.Get<MasterData::EventQuests>().Where(
        [&](const auto& row) { return player.IsOpen(row) || StartsSoon(player, row); });
    // The sort is stable, so quests of equal priority keep their order from the query.
    std::ranges::stable_sort(rows, {}, &MasterData::EventQuest::Priority);

    GetEventListResponse reply;
    for (const auto& row : rows) {
        const auto isOfQuest = [&](const auto& chapter) { return chapter->EventQuestId == row.Id(); };
        reply.EventQuests.push_back(Describe(player, row));
        reply.UserEventQuests.push_back(EventQuestRecord(player, row));
        reply.UserEventChapters.Append(player.Account.EventChapters.Where(isOfQuest));
    }
    return reply;
}

RecoverEventChallengeCountResponse RecoverChallenge(Player& player, const RecoverEventChallengeCountRequest& request) {
    const auto quest = player.Data.Get<MasterData::EventQuests>().Find(request.EventQuestId);
    // Being listed is not enough: a quest shown ahead of its start cannot be recovered yet.
    Require(quest.IsValid() && player.IsOpen(quest), Code::EventNotOpen);
    const auto record = EventQuestRecord(player, quest);
    const EventChallenges challenges(*FromRow<EventQuest>(quest), record);
    // So a request that is sent twice is paid once.
    Require(!challenges.CanPlay(), Code::CantRecoverChallengeCount);

    if (request.IsUseAd == LocalAppConst::On) {
        Require(challenges.AdRecoveriesLeft() > 0, Code::CantRecoverChallengeCount);
        player.CheckAdSkip(request.IsSkipAd);
        // Ad recoveries have counters of their own, apart from the paid ones below, so using one
        // kind does not raise the count of the other.
        ++record->ChallengeCountAdRecovery;
        ++record->TodayChallengeCountAdRecovery;
        ++record->TotalChallengeCountAdRecovery;
        record->LastAdRecoveryAt = ToDate(player.Now);
    } else {
        Require(challenges.PaidRecoveriesLeft() > 0, Code::CantRecoverChallengeCount);
        // The price is taken before the counters below go up, so it belongs to the recovery now
        // being bought.
        player.Spend(quest.PaymentTimeLimitItemId(), challenges.NextPrice());
        ++record->ChallengeCountRecovery;
        ++record->TotalChallengeCountRecovery;
    }

    auto reply = player.Report<RecoverEventChallengeCountResponse>();
    reply.UserEventQuest = record;
    // The item is reported after an ad as well, although only the paid path spends it.
    reply.UserItem = FindBy(player.Account.Items, &UserItem::ItemId, quest.PaymentTimeLimitItemId());
    return reply;
}

PresentItemResponse PresentItem(Player& player, const PresentItemRequest& request) {
    CastVotes(player, request.PresentId, request.Count);
    return player.Report<PresentItemResponse>();
}

const Endpoints EventEndpoints{
    {"/event/get_event_list", GetEventList},
    {"/event/recover_event_challenge_count", RecoverChallenge},
    {"/shop/present_item", PresentItem},
};

} // namespace
} // namespace Quor::LocalServer
