/*
 * Posts the tutorial's end to the server and takes over the returned user only when the call
 * succeeds.
 */
#include "tutorial/tutorial_model.h"

#include "network/endpoints/user.h"

namespace Quor {

REGISTER_COMPONENT(TutorialModel);

Task<bool> TutorialModel::SetUserTutorial() {
    const auto [response, ok] = co_await CallApi(Server::User::UserSetUserTutorialPost);
    if (ok) {
        UpdateUser(response.Data->User);
    }
    co_return ok;
}

} // namespace Quor
