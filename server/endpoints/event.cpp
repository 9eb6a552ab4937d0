#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quests.h"
#include "server/endpoint.h"
#include "server/rules/chapters.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

/// The client needs both ends of the term. A quest that never closes is shown as today's.
Shared<EventQuest> Describe(const Player& player, const MasterData::EventQuest& row) {
    const auto event = player.Data.Get<MasterData::EventManagements>().Find(row.EventManagementId());
    const UnixTime start = event.IsValid() ? event.StartAt() : row.StartAt();
    const UnixTime end = event.IsValid() ? event.EndAt() : row.EndAt();
    auto quest = FromRow<EventQuest>(row);
    quest->StartAt = ToDate(end != 0 ? start : StartOfDay(player.Now));
    quest->EndAt = ToDate(end != 0 ? end : EndOfDay(player.Now));
    return quest;
}

GetEventListResponse GetEventList(Player& player) {
    OpenChapters(player);
    GetEventListResponse reply;
    for (const auto& row : player.Data.Get<MasterData::EventQuests>()) {
        if (player.IsOpen(row)) {
            const auto isOfQuest = [&](const auto& chapter) { return chapter->EventQuestId == row.Id(); };
            reply.EventQuests.push_back(Describe(player, row));
            reply.UserEventQuests.push_back(EventQuestRecord(player, row));
            reply.UserEventChapters.Append(player.Account.EventChapters.Where(isOfQuest));
        }
    }
    return reply;
}

const Endpoints EventEndpoints{
    {"/event/get_event_list", GetEventList},
};

} // namespace
} // namespace Quor::LocalServer
