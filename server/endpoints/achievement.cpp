/*
 * Lists a player's missions and pays out the rewards of those the client names. A payout first
 * receives each mission and then builds the reply from the state this leaves.
 */
#include "protocol/schema/shops.h"
#include "server/endpoint.h"
#include "server/rules/rewards/missions.h"
#include "server/rules/shop/shop_packs.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetUserAchievementsResponse GetUserAchievements(Player& player) {
    return ListMissions(player);
}

/// The client overwrites its lists, its totals and the shop's packs with those of the reply.
ReceiveAchievementRewardsResponse ReceiveRewards(Player& player, const ReceiveAchievementRewardsRequest& request) {
    Require(!request.AchievementIds.empty(), Code::EmptyArgument);
    // Missions are received in the order of the request. If one is refused, the exception ends the
    // request before the player is saved, so the earlier ones are not kept either.
    for (const int id : request.AchievementIds) {
        ReceiveMission(player, id);
    }

    auto reply = player.Report<ReceiveAchievementRewardsResponse>();
    // Listed after the loop, so that the lists and points already reflect the missions just
    // received.
    const GetUserAchievementsResponse lists = ListMissions(player);
    reply.DailyQuestEndAt = lists.DailyQuestEndAt;
    reply.DailyPoint = lists.DailyPoint;
    reply.DailyPointList = lists.DailyPointList;
    reply.DailyQuestList = lists.DailyQuestList;
    reply.BeginnerPoint = lists.BeginnerPoint;
    reply.BeginnerPointList = lists.BeginnerPointList;
    reply.BeginnerAchievementList = lists.BeginnerAchievementList;
    reply.AchievementList = lists.AchievementList;
    reply.EventAchievementList = lists.EventAchievementList;
    // Each open shop goes through the same two reply lists, which thus cover the packs of the
    // whole shop.
    for (const auto& shop : OpenShops(player)) {
        ListPacks(player, shop.Id(), reply.ShopPacks, reply.UserShopPacks);
    }
    return reply;
}

const Endpoints AchievementEndpoints{
    {"/achievement/get_user_achievements", GetUserAchievements},
    {"/achievement/receive_achievement_rewards", ReceiveRewards},
};

} // namespace
} // namespace Quor::LocalServer
