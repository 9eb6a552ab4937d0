#pragma once

#include "engine/reactive/stream.h"
#include "persistence/stores/data_store.h"
#include "protocol/models/achievement.h"

namespace Quor {

/// The latest achievement lists, without the achievements whose prerequisite is still open.
class AchievementListDataStore final : public DataStoreBase {
public:
    void Set(Shared<Models::GetUserAchievementsResponse> reply);
    /// Changes the held reply in place, so an open dialog sees the new lists.
    void Set(const Shared<Models::ReceiveAchievementRewardsResponse>& reply);
    void RemoveAchievement(Shared<Models::UserAchievement> achievement);

    bool IsActiveBeginnerMission() const;
    Shared<Models::GetUserAchievementsResponse> GetAchievementListResponse() const { return _reply; }

    /// Sent before the locked achievements are taken out.
    Subject<> OnUpdateAchieveList;

private:
    void HideLockedAchievements();

    Shared<Models::GetUserAchievementsResponse> _reply = MakeShared<Models::GetUserAchievementsResponse>();
};

} // namespace Quor
