/*
 * Binds one server path to its reply type; the call takes no request.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/user_data.h"

namespace Quor::Server::Ability {

constexpr Endpoint<Models::ReinforceAbilityResponse> AbilityReinforceAbilityPost{"/ability/reinforce_ability"};

} // namespace Quor::Server::Ability
