#include "server/rules/settled_start.h"

#include "server/rules/new_account.h"

namespace Quor::LocalServer {
namespace {

void FinishTutorials(Player& player) {
    using LocalAppConst::TriggerTutorials;
    player.User.TutorialState = TutorialEnd;
    player.Account.TriggerTutorialIds = {static_cast<int>(TriggerTutorials::TutorialTriggerTimeBonus),
                                         static_cast<int>(TriggerTutorials::Achivement)};
}

} // namespace

// Each feature that greets a new account adds its step here.
void SettleAccount(Player& player) {
    FinishTutorials(player);
}

} // namespace Quor::LocalServer
