/*
 * Binds the comic paths to their types: listing takes no request, and viewing takes one and
 * answers with its own record.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/comic.h"

namespace Quor::Server::Comic {

constexpr Endpoint<Models::GetComicListResponse> ComicGetComicListPost{"/comic/get_comic_list"};
constexpr Endpoint<Models::ViewComicResponse, Models::ViewComicRequest> ComicViewComicPost{"/comic/view_comic"};

} // namespace Quor::Server::Comic
