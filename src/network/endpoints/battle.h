/*
 * Binds the battle paths to their types and marks the two that end a battle as repeatable, so a
 * lost answer to them can be asked for again.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/battle.h"

namespace Quor::Server::Battle {

constexpr Endpoint<Models::CancelBattleResponse, Models::CancelBattleRequest> BattleCancelBattlePost{
    .Path = "/battle/cancel_battle", .IsRepeatable = true};
constexpr Endpoint<Models::FinishBattleResponse, Models::FinishBattleRequest> BattleFinishBattlePost{
    .Path = "/battle/finish_battle", .IsRepeatable = true};
// Buying shares its reply type with receiving an item, and neither is repeatable.
constexpr Endpoint<Models::ReceiveNpcItemResponse, Models::PurchaseNpcItemRequest> BattlePurchaseNpcItemPost{
    "/battle/purchase_npc_item"};
constexpr Endpoint<Models::RebirthBattleResponse, Models::RebirthBattleRequest> BattleRebirthBattlePost{
    "/battle/rebirth_battle"};
constexpr Endpoint<Models::ReceiveNpcItemResponse, Models::ReceiveNpcItemRequest> BattleReceiveNpcItemPost{
    "/battle/receive_npc_item"};
// Not repeatable, so the default `false` stands.
constexpr Endpoint<Models::StartBattleResponse, Models::StartBattleRequest> BattleStartBattlePost{
    "/battle/start_battle"};

} // namespace Quor::Server::Battle
