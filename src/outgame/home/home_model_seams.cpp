#include "outgame/home/home_model.h"

#include "outgame/shell/not_available.h"

namespace Quor {

// TODO(tutorial): report the tutorial to the server. Until then it is only noted for this run.
Task<> HomeModel::RequestSetTriggerTutorial(int id) {
    AddTriggerTutorialIds(id);
    return {};
}

// TODO(outgame/achievements): the mail, its offer pages, and the achievements.
Task<> HomeModel::ShowMailDialog() {
    return ShowNotAvailable();
}

Task<> HomeModel::OfferWallEvent(SharedList<int> newsIds, SharedList<int> mailIds) {
    return {};
}

Task<> HomeModel::ShowAchievement(SeasonGaugeAction onSeasonRewardGaugeAction, bool isFirst) {
    return ShowNotAvailable();
}

Task<> HomeModel::GetAchievementList() {
    return {};
}

bool HomeModel::IsShowLoginBeginnerAchievement(DateTime now) const {
    return false;
}

} // namespace Quor
