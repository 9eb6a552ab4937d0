#include "protocol/schema/achievements.h"
#include "server/endpoint.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::AchievementMissionType;

Records<UserAchievement>& ListFor(GetUserAchievementsResponse& reply, const MasterData::Achievement& row) {
    switch (static_cast<AchievementMissionType>(row.MissionType())) {
    case AchievementMissionType::DailyQuest:
        return reply.DailyQuestList;
    case AchievementMissionType::CumulativeDailyPoints:
        return reply.DailyPointList;
    default:
        return row.EventManagementId() > 0 ? reply.EventAchievementList : reply.AchievementList;
    }
}

Shared<UserAchievement> RecordOf(Player& player, const MasterData::Achievement& row) {
    auto record = player.FindOrAdd(player.Account.Achievements, &UserAchievement::AchievementId, row.Id());
    record->MissionType = row.MissionType();
    if (record->State == 0) {
        record->State = static_cast<int>(LocalAppConst::DailyQuestConditionStateType::InProgress);
    }
    return record;
}

// TODO(outgame/achievements): count progress, reset the daily missions, and list the beginner missions.
GetUserAchievementsResponse GetUserAchievements(Player& player) {
    GetUserAchievementsResponse reply;
    reply.DailyQuestEndAt = ToDate(EndOfDay(player.Now)).ToIso8601();
    for (const auto& row : player.Data.Get<MasterData::Achievements>()) {
        if (player.IsOpen(row)) {
            ListFor(reply, row).push_back(RecordOf(player, row));
        }
    }
    return reply;
}

const Endpoints AchievementEndpoints{
    {"/achievement/get_user_achievements", GetUserAchievements},
};

} // namespace
} // namespace Quor::LocalServer
