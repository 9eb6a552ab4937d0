#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/comic.h"

namespace Quor::Server::Comic {

ApiTask<Models::GetComicListResponse> ComicGetComicListPost();
ApiTask<Models::ViewComicResponse> ComicViewComicPost(Models::ViewComicRequest request);

} // namespace Quor::Server::Comic
