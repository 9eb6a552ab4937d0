#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/user_data.h"

namespace Quor::Server::Ability {

ApiTask<Models::ReinforceAbilityResponse> AbilityReinforceAbilityPost();

} // namespace Quor::Server::Ability
