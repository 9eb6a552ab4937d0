#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/event.h"

namespace Quor::Server::Event {

constexpr Endpoint<Models::GetEventListResponse> EventGetEventListPost{"/event/get_event_list"};
constexpr Endpoint<Models::RecoverEventChallengeCountResponse, Models::RecoverEventChallengeCountRequest>
    EventRecoverEventChallengeCountPost{"/event/recover_event_challenge_count"};

} // namespace Quor::Server::Event
