/*
 * Binds the achievement paths to their types: two calls only ask and take no request, two claim
 * something and need one.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/achievement.h"

namespace Quor::Server::Achievement {

constexpr Endpoint<Models::GetChapterAchievementsResponse> AchievementGetChapterAchievementsPost{
    "/achievement/get_chapter_achievements"};
constexpr Endpoint<Models::GetUserAchievementsResponse> AchievementGetUserAchievementsPost{
    "/achievement/get_user_achievements"};
// The request holds a list of ids, which `Endpoint` turns from null into `[]` before it posts.
constexpr Endpoint<Models::ReceiveAchievementRewardsResponse, Models::ReceiveAchievementRewardsRequest>
    AchievementReceiveAchievementRewardsPost{"/achievement/receive_achievement_rewards"};
constexpr Endpoint<Models::ReceiveChapterBonusResponse, Models::ReceiveChapterBonusRequest>
    AchievementReceiveChapterBonusPost{"/achievement/receive_chapter_bonus"};

} // namespace Quor::Server::Achievement
