#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/battle.h"

namespace Quor::Server::Battle {

ApiTask<Models::CancelBattleResponse> BattleCancelBattlePost(Models::CancelBattleRequest request);
ApiTask<Models::FinishBattleResponse> BattleFinishBattlePost(Models::FinishBattleRequest request);
ApiTask<Models::ReceiveNpcItemResponse> BattlePurchaseNpcItemPost(Models::PurchaseNpcItemRequest request);
ApiTask<Models::RebirthBattleResponse> BattleRebirthBattlePost(Models::RebirthBattleRequest request);
ApiTask<Models::ReceiveNpcItemResponse> BattleReceiveNpcItemPost(Models::ReceiveNpcItemRequest request);
ApiTask<Models::StartBattleResponse> BattleStartBattlePost(Models::StartBattleRequest request);

} // namespace Quor::Server::Battle
