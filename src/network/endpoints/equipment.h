#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/equipment.h"

namespace Quor::Server::Equipment {

ApiTask<Models::ComposeEquipmentResponse> EquipmentComposeEquipmentPost(Models::ComposeEquipmentRequest request);
ApiTask<Models::DecomposeEquipmentResponse> EquipmentDecomposeEquipmentPost(Models::DecomposeEquipmentRequest request);
ApiTask<Models::ReinforceEquipmentResponse> EquipmentReinforceEquipmentPost(Models::ReinforceEquipmentRequest request);

} // namespace Quor::Server::Equipment
