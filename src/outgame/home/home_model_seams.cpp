#include "outgame/home/home_model.h"

#include "outgame/shell/not_available.h"
#include "persistence/stores/reply_stores.h"

namespace Quor {

// TODO(outgame/bonuses): the season dialog, its pass and its points.
Task<> HomeModel::ShowSeasonDialog(std::function<void()> callBack) {
    return ShowNotAvailable();
}

Task<bool> HomeModel::ShowPurchaseBattlePassDialog() {
    co_await ShowNotAvailable();
    co_return false;
}

void HomeModel::InitializeSeasonPoint() {
    const auto record = GetDataStore<UserSeasonDataStore>()->UserSeason;
    _seasonPoint = record ? static_cast<int>(record->DefeatEnemyCount.value_or(0)) : 0;
}

// TODO(outgame/bonuses): the dialogs of the purchase bonus, the time bonus and the login bonus.
Task<> HomeModel::ShowPurchaseBonusCampaignDialog() {
    return ShowNotAvailable();
}

Task<> HomeModel::ShowTimeBonusDialog(bool isTutorial) {
    return ShowNotAvailable();
}

Task<> HomeModel::ShowLoginBonusDialog(bool isHomeTransition) {
    return isHomeTransition ? Task<>() : ShowNotAvailable();
}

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
