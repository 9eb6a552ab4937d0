#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/achievement.h"

namespace Quor::Server::Achievement {

ApiTask<Models::GetChapterAchievementsResponse> AchievementGetChapterAchievementsPost();
ApiTask<Models::GetUserAchievementsResponse> AchievementGetUserAchievementsPost();
ApiTask<Models::ReceiveAchievementRewardsResponse>
AchievementReceiveAchievementRewardsPost(Models::ReceiveAchievementRewardsRequest request);
ApiTask<Models::ReceiveChapterBonusResponse>
AchievementReceiveChapterBonusPost(Models::ReceiveChapterBonusRequest request);

} // namespace Quor::Server::Achievement
