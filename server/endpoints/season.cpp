/*
 * Shows the player's season with its rewards, hands out season rewards, and sells season steps and
 * the battle pass. The season rules and the receipt code make the changes; the handlers read the
 * records afterwards to build the reply.
 */
#include "server/rules/rewards/season.h"

#include "protocol/schema/seasons.h"
#include "server/endpoint.h"
#include "server/rules/shop/purchases.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetUserSeasonInfoResponse GetUserSeasonInfo(Player& player) {
    const auto season = SeasonRecord(player);
    // The account may hold rewards of other seasons, which are left out. Without a season record
    // nothing matches and the list is empty.
    const auto isCurrent = [&](const auto& reward) { return season && reward->SeasonId == season->SeasonId; };
    return {.UserSeason = season, .UserSeasonRewards = player.Account.SeasonRewards.Where(isCurrent)};
}

ReceiveSeasonBonusResponse ReceiveSeasonBonus(Player& player, const ReceiveSeasonBonusRequest& request) {
    const auto taken = AwardSeasonLane(player, request.SeasonRewardId, request.ReceiveTarget);
    auto reply = player.Report<ReceiveSeasonBonusResponse>();
    reply.UserSeasonReward = taken;
    return reply;
}

UnlockSeasonStepResponse UnlockSeasonStep(Player& player) {
    BuyNextSeasonStep(player);
    auto reply = player.Report<UnlockSeasonStepResponse>();
    // Read after the purchase, so the reply shows the step just bought.
    reply.UserSeason = SeasonRecord(player);
    return reply;
}

PurchaseBattlePassResponse PurchaseBattlePass(Player& player, const PurchaseBattlePassRequest& request) {
    const auto season = CurrentSeason(player);
    // Checked before the receipt is redeemed, because the price comes from the season's row.
    Require(season.IsValid(), Code::SeasonNotOpen);
    // PassPrice is passed as the store tier that the receipt is redeemed for, not as an amount of
    // money.
    auto reply = RedeemReceipt<PurchaseBattlePassResponse>(player, request, season.PassPrice());
    reply.Season = FromRow<Season>(season);
    reply.UserSeason = SeasonRecord(player);
    return reply;
}

const Endpoints SeasonEndpoints{
    {"/season/get_user_season_info", GetUserSeasonInfo},
    {"/season/receive_season_bonus", ReceiveSeasonBonus},
    {"/season/unlock_season_step", UnlockSeasonStep},
    {"/season/purchase_battle_pass", PurchaseBattlePass},
};

} // namespace
} // namespace Quor::LocalServer
