#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/season.h"

namespace Quor::Server::Season {

constexpr Endpoint<Models::GetUserSeasonInfoResponse> SeasonGetUserSeasonInfoPost{"/season/get_user_season_info"};
constexpr Endpoint<Models::PurchaseBattlePassResponse, Models::PurchaseBattlePassRequest> SeasonPurchaseBattlePassPost{
    "/season/purchase_battle_pass"};
constexpr Endpoint<Models::ReceiveSeasonBonusResponse, Models::ReceiveSeasonBonusRequest> SeasonReceiveSeasonBonusPost{
    "/season/receive_season_bonus"};
constexpr Endpoint<Models::UnlockSeasonStepResponse> SeasonUnlockSeasonStepPost{"/season/unlock_season_step"};

} // namespace Quor::Server::Season
