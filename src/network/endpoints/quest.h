#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/quest.h"

namespace Quor::Server::Quest {

ApiTask<Models::GetChapterListResponse> QuestGetChapterListPost();

} // namespace Quor::Server::Quest
