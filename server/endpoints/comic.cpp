/*
 * Lists the account's comics and marks one as viewed, refusing a comic that the account does not
 * hold.
 */
#include "server/endpoint.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetComicListResponse GetComicList(Player& player) {
    return {.UserComics = player.Account.Comics};
}

ViewComicResponse ViewComic(Player& player, const ViewComicRequest& request) {
    const auto comic = FindBy(player.Account.Comics, &UserComic::ComicId, request.ComicId);
    Require(comic, Code::UserItemNotFound);
    // This writes to the account's own record. Viewing a comic again leaves it as it is.
    comic->IsViewed = LocalAppConst::On;
    return {.UserComic = comic};
}

const Endpoints ComicEndpoints{
    {"/comic/get_comic_list", GetComicList},
    {"/comic/view_comic", ViewComic},
};

} // namespace
} // namespace Quor::LocalServer
