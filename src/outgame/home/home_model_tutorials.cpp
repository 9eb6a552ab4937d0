/*
 * Reports a trigger tutorial id to the server and notes it locally only on success, returning 0
 * then and the result code otherwise.
 */
#include "outgame/home/home_model.h"

#include "network/endpoints/user.h"

namespace Quor {

Task<int> HomeModel::RequestSetTriggerTutorial(int triggerTutorialId) {
    const auto [response, ok] =
        co_await CallApi(Server::User::UserSetTriggerTutorialPost, {.TriggerTutorialId = triggerTutorialId});
    if (!ok) {
        co_return response.ResultCode;
    }
    AddTriggerTutorialIds(triggerTutorialId);
    co_return 0;
}

} // namespace Quor
