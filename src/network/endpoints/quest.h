#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/quest.h"

namespace Quor::Server::Quest {

constexpr Endpoint<Models::GetChapterListResponse> QuestGetChapterListPost{"/quest/get_chapter_list"};

} // namespace Quor::Server::Quest
