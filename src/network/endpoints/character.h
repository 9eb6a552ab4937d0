/*
 * Binds the paths for the party, the owned veyra and their equipment to types; the two queries
 * take no request, and no call is marked repeatable.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/character.h"

namespace Quor::Server::Character {

constexpr Endpoint<Models::GetUserPartyResponse> CharacterGetUserPartyPost{"/character/get_user_party"};
constexpr Endpoint<Models::GetUserVeyraListResponse> CharacterGetUserVeyraListPost{"/character/get_user_veyra_list"};
constexpr Endpoint<Models::PurchaseCostumeResponse, Models::PurchaseCostumeRequest> CharacterPurchaseCostumePost{
    "/character/purchase_costume"};
constexpr Endpoint<Models::PurchaseVeyraResponse, Models::PurchaseVeyraRequest> CharacterPurchaseVeyraPost{
    "/character/purchase_veyra"};
constexpr Endpoint<Models::ReinforceVeyraResponse, Models::ReinforceVeyraRequest> CharacterReinforceVeyraPost{
    "/character/reinforce_veyra"};
constexpr Endpoint<Models::SetEquipmentResponse, Models::SetEquipmentRequest> CharacterSetEquipmentPost{
    "/character/set_equipment"};
// Sets several pieces through one id list, which `Endpoint` sends as `[]` when null, and answers
// with the type of the single call.
constexpr Endpoint<Models::SetEquipmentResponse, Models::SetMultiEquipmentRequest> CharacterSetMultiEquipmentPost{
    "/character/set_multi_equipment"};
// Answers with the common `ApiModel` and not with `GetUserPartyResponse`.
constexpr Endpoint<Models::ApiModel, Models::SetUserPartyRequest> CharacterSetUserPartyPost{
    "/character/set_user_party"};

} // namespace Quor::Server::Character
