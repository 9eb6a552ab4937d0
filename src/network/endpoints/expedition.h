#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/expedition.h"

namespace Quor::Server::Expedition {

constexpr Endpoint<Models::FinishExpeditionBattleResponse, Models::CancelExpeditionBattleRequest>
    ExpeditionCancelExpeditionBattlePost{"/expedition/cancel_expedition_battle"};
constexpr Endpoint<Models::FinishExpeditionBattleResponse, Models::FinishExpeditionBattleRequest>
    ExpeditionFinishExpeditionBattlePost{"/expedition/finish_expedition_battle"};
constexpr Endpoint<Models::StartExpeditionBattleResponse, Models::StartExpeditionBattleRequest>
    ExpeditionStartExpeditionBattlePost{"/expedition/start_expedition_battle"};

} // namespace Quor::Server::Expedition
