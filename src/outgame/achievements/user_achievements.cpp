/*
 * Classifies missions by comparing their stored state number with the enum, and builds the order
 * in which they are listed. The predicates look only at the record, while the list order also
 * reads the master row.
 */
#include "outgame/achievements/user_achievements.h"

#include "masterdata/queries/shops.h"
#include "protocol/local_app_const.h"
#include "protocol/models/achievement.h"
#include "protocol/schema/achievements.h"

#include <algorithm>

namespace Quor::UserAchievements {

using State = LocalAppConst::DailyQuestConditionStateType;

bool IsClaimable(const Mission& mission) {
    return mission->State == static_cast<int>(State::Achievement);
}

bool IsInProgress(const Mission& mission) {
    return mission->State == static_cast<int>(State::InProgress);
}

bool IsReceived(const Mission& mission) {
    return mission->State == static_cast<int>(State::RewardReceived);
}

bool IsNotReceived(const Mission& mission) {
    return !IsReceived(mission);
}

MasterData::Achievement RowOf(const Mission& mission) {
    return MasterUtility::GetAchievement(static_cast<int>(mission->AchievementId));
}

// Sorts by state number first, then by the row's order id; missions equal in both keep their
// incoming order.
Missions InListOrder(const Missions& missions) {
    Missions listed = missions.Where(IsNotReceived);
    std::ranges::stable_sort(
        listed.Items(), {}, [](const Mission& mission) { return std::pair(mission->State, RowOf(mission).OrderId()); });
    return listed;
}

} // namespace Quor::UserAchievements
