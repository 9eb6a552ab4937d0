#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/expedition.h"

namespace Quor::Server::Expedition {

ApiTask<Models::FinishExpeditionBattleResponse>
ExpeditionCancelExpeditionBattlePost(Models::CancelExpeditionBattleRequest request);
ApiTask<Models::FinishExpeditionBattleResponse>
ExpeditionFinishExpeditionBattlePost(Models::FinishExpeditionBattleRequest request);
ApiTask<Models::StartExpeditionBattleResponse>
ExpeditionStartExpeditionBattlePost(Models::StartExpeditionBattleRequest request);

} // namespace Quor::Server::Expedition
