#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// An owned comic.
struct UserComic : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t ComicId = 0;
    int IsViewed = 0;
    RECORD(Id, UserId, ComicId, IsViewed)
};

/// The reply of /comic/get_comic_list.
struct GetComicListResponse : ApiModel {
    SharedList<Shared<UserComic>> UserComics;
    RECORD(UserComics)

    void Complete() { CreateLists(UserComics); }
};

/// Sent to /comic/view_comic.
struct ViewComicRequest : ApiModel {
    int ComicId = 0;
    RECORD(ComicId)
};

/// The reply of /comic/view_comic.
struct ViewComicResponse : ApiModel {
    Shared<Models::UserComic> UserComic;
    RECORD(UserComic)

    bool IsUsable() const { return AllPresent(UserComic); }
};

} // namespace Quor::Server::Models
