#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/season.h"

namespace Quor::Server::Season {

ApiTask<Models::GetUserSeasonInfoResponse> SeasonGetUserSeasonInfoPost();
ApiTask<Models::PurchaseBattlePassResponse> SeasonPurchaseBattlePassPost(Models::PurchaseBattlePassRequest request);
ApiTask<Models::ReceiveSeasonBonusResponse> SeasonReceiveSeasonBonusPost(Models::ReceiveSeasonBonusRequest request);
ApiTask<Models::UnlockSeasonStepResponse> SeasonUnlockSeasonStepPost();

} // namespace Quor::Server::Season
