/*
 * Holds one achievements reply and keeps it current. A full reply replaces the held object, while
 * a reward reply is copied into it field by field. Both paths then send the update signal and drop
 * the locked entries from the achievement list, so that list is filtered again after each change.
 * The event, daily and beginner lists are not filtered.
 */
#include "persistence/stores/achievement_list_data_store.h"

#include "masterdata/queries/shops.h"
#include "persistence/stores/record_lists.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/achievements.h"

namespace Quor {
namespace {

using State = LocalAppConst::DailyQuestConditionStateType;

State StateOf(const Shared<Models::UserAchievement>& achievement) {
    return static_cast<State>(achievement->State);
}

// Only an achievement in progress can be locked. It is when it names a prerequisite and no entry
// in the list has that id in a later state, so a prerequisite missing from the list also locks it.
// If 20 needs 10, then 20 stays locked while 10 is in progress or absent.
bool IsLocked(const Shared<Models::UserAchievement>& achievement, const RecordList<Models::UserAchievement>& all) {
    if (StateOf(achievement) != State::InProgress) {
        return false;
    }
    const auto row = MasterUtility::GetAchievement(static_cast<int>(achievement->AchievementId));
    const int prerequisite = row.UnlockAchievementId();
    const auto unlocks = [&](const auto& other) {
        return other->AchievementId == prerequisite && StateOf(other) != State::InProgress;
    };
    // A prerequisite of 0 means there is none.
    return prerequisite != 0 && !all.Any(unlocks);
}

} // namespace

void AchievementListDataStore::Set(Shared<Models::GetUserAchievementsResponse> reply) {
    _reply = Required(reply);
    OnUpdateAchieveList.Send();
    HideLockedAchievements();
}

void AchievementListDataStore::Set(const Shared<Models::ReceiveAchievementRewardsResponse>& reply) {
    // A null reply throws here, before anything held has changed.
    _reply->DailyPoint = Required(reply)->DailyPoint;
    // Rewards may be taken after midnight, from lists that were loaded before it.
    if (!reply->DailyQuestEndAt.IsNull()) {
        _reply->DailyQuestEndAt = reply->DailyQuestEndAt;
    }
    _reply->BeginnerPoint = reply->BeginnerPoint;
    RecordLists::Refill(_reply->DailyPointList, reply->DailyPointList);
    RecordLists::Refill(_reply->DailyQuestList, reply->DailyQuestList);
    RecordLists::Refill(_reply->AchievementList, reply->AchievementList);
    RecordLists::Refill(_reply->EventAchievementList, reply->EventAchievementList);
    RecordLists::Refill(_reply->BeginnerAchievementList, reply->BeginnerAchievementList);
    RecordLists::Refill(_reply->BeginnerPointList, reply->BeginnerPointList);
    OnUpdateAchieveList.Send();
    HideLockedAchievements();
}

void AchievementListDataStore::RemoveAchievement(Shared<Models::UserAchievement> achievement) {
    if (!achievement) {
        return;
    }
    auto& list = _reply->AchievementList;
    // The lookup goes by id, so the caller may pass another record of the same achievement.
    const auto held = RecordLists::FindBy(list, &Models::UserAchievement::AchievementId, achievement->AchievementId);
    list.RemoveIf([&](const auto& entry) { return entry == held; });
}

bool AchievementListDataStore::IsActiveBeginnerMission() const {
    const auto isOpen = [](const auto& mission) { return StateOf(mission) != State::RewardReceived; };
    return _reply->BeginnerAchievementList.Any(isOpen) || _reply->BeginnerPointList.Any(isOpen);
}

void AchievementListDataStore::HideLockedAchievements() {
    // The loop walks a copy because RemoveAchievement shortens the held list on the way.
    const auto all = _reply->AchievementList.Copy();
    for (const auto& achievement : all) {
        if (IsLocked(achievement, all)) {
            RemoveAchievement(achievement);
        }
    }
}

} // namespace Quor
