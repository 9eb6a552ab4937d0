#include "server/rules/season.h"

#include "server/endpoint.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetUserSeasonInfoResponse GetUserSeasonInfo(Player& player) {
    const auto season = SeasonRecord(player);
    const auto isCurrent = [&](const auto& reward) { return season && reward->SeasonId == season->SeasonId; };
    return {.UserSeason = season, .UserSeasonRewards = player.Account.SeasonRewards.Where(isCurrent)};
}

const Endpoints SeasonEndpoints{
    {"/season/get_user_season_info", GetUserSeasonInfo},
};

} // namespace
} // namespace Quor::LocalServer
