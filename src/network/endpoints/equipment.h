#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/equipment.h"

namespace Quor::Server::Equipment {

constexpr Endpoint<Models::ComposeEquipmentResponse, Models::ComposeEquipmentRequest> EquipmentComposeEquipmentPost{
    "/equipment/compose_equipment"};
constexpr Endpoint<Models::DecomposeEquipmentResponse, Models::DecomposeEquipmentRequest>
    EquipmentDecomposeEquipmentPost{"/equipment/decompose_equipment"};
constexpr Endpoint<Models::ReinforceEquipmentResponse, Models::ReinforceEquipmentRequest>
    EquipmentReinforceEquipmentPost{"/equipment/reinforce_equipment"};

} // namespace Quor::Server::Equipment
