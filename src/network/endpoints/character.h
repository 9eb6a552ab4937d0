#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/character.h"

namespace Quor::Server::Character {

ApiTask<Models::GetUserPartyResponse> CharacterGetUserPartyPost();
ApiTask<Models::GetUserVeyraListResponse> CharacterGetUserVeyraListPost();
ApiTask<Models::PurchaseCostumeResponse> CharacterPurchaseCostumePost(Models::PurchaseCostumeRequest request);
ApiTask<Models::PurchaseVeyraResponse> CharacterPurchaseVeyraPost(Models::PurchaseVeyraRequest request);
ApiTask<Models::ReinforceVeyraResponse> CharacterReinforceVeyraPost(Models::ReinforceVeyraRequest request);
ApiTask<Models::SetEquipmentResponse> CharacterSetEquipmentPost(Models::SetEquipmentRequest request);
ApiTask<Models::SetEquipmentResponse> CharacterSetMultiEquipmentPost(Models::SetMultiEquipmentRequest request);
ApiTask<> CharacterSetUserPartyPost(Models::SetUserPartyRequest request);

} // namespace Quor::Server::Character
