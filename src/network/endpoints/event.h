#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/event.h"

namespace Quor::Server::Event {

ApiTask<Models::GetEventListResponse> EventGetEventListPost();
ApiTask<Models::RecoverEventChallengeCountResponse>
EventRecoverEventChallengeCountPost(Models::RecoverEventChallengeCountRequest request);

} // namespace Quor::Server::Event
