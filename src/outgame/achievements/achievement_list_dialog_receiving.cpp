/*
 * Receives the rewards of single rows, of a whole tab, of the daily point boxes and of the stamp
 * card. Each way is a coroutine that holds the lock of `BeginReceiving` across its waits and ends
 * by showing the lists again. The click handlers test `_receivingAchievement` first, so a second
 * press during a request does nothing. Rows and boxes are sent through `AchievementRewardGet`,
 * which hands them to the home screen's presenter.
 */
#include "outgame/achievements/achievement_list_dialog.h"

#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/toggle.h"
#include "outgame/achievements/achievement_gauge_view.h"
#include "outgame/achievements/achievement_stamp_view.h"
#include "outgame/home/home_presenter.h"
#include "protocol/models/achievement.h"

namespace Quor {

using namespace UserAchievements;
using LocalAppConst::AchievementMissionType;

namespace {

/// Each is received by a request of its own.
constexpr AchievementMissionType TypesOfRows[] = {AchievementMissionType::DailyQuest,
                                                  AchievementMissionType::Achievement,
                                                  AchievementMissionType::ChapterProgressReward};

Missions GetUserAchievementByMissionType(const Missions& missions, AchievementMissionType type) {
    return missions.Where([type](const Mission& mission) { return mission->MissionType == static_cast<int>(type); });
}

// Counts the first reward alone, as the quantity of points: quests giving 10 and 20 make 30.
int PointsOf(const Missions& dailyQuests) {
    int points = 0;
    for (const Mission& quest : dailyQuests) {
        points += RowOf(quest).RewardItemQuantity1();
    }
    return points;
}

} // namespace

Disposable AchievementListDialogView::BeginReceiving() {
    SetReceiving(true);
    // The lock is released when the coroutine holding it ends, on whichever path, and by then the
    // view may be gone. Hence the test before unlocking.
    return Disposable([view = Ref<AchievementListDialogView>(this)] {
        if (view) {
            view->SetReceiving(false);
        }
    });
}

void AchievementListDialogView::SetReceiving(bool isReceiving) {
    _receivingAchievement = isReceiving;
    for (const MissionTab& tab : _tabs) {
        // With the toggles locked the player cannot change tabs, which matters to
        // `AchievementRewardGet`: it reads `_selectedTab` after its waits.
        tab.Toggle->Interactable = !isReceiving;
    }
}

void AchievementListDialogView::OnClickAchievementButton(Mission mission) {
    if (_receivingAchievement) {
        return;
    }
    // A claimable mission is received, one in progress leads to its screen, and a mission in
    // neither state ignores the click.
    if (IsClaimable(mission)) {
        GetReceiveReward({mission});
    } else if (IsInProgress(mission)) {
        AchievementDisp.Send(mission);
    }
}

void AchievementListDialogView::OnClickBulkReceiveButton() {
    if (_receivingAchievement) {
        return;
    }
    // Rows go before boxes. On the daily tab, a press with claimable quests receives those, and
    // the boxes wait for a press that finds none.
    const Missions claimable = _param->GetUserAchievementList(_selectedTab).Where(IsClaimable);
    if (!claimable.empty()) {
        GetReceiveReward(claimable);
    } else if (_selectedTab == TabIndex::DailyQuest) {
        OnClickDailyPointButton();
    }
}

Task<> AchievementListDialogView::OnClickDailyPointButton() {
    const Missions boxes = _dailyGauge->GetAchivementList();
    if (_receivingAchievement || boxes.empty()) {
        co_return;
    }
    const Disposable receiving = BeginReceiving();
    co_await _dailyGauge->OpenClaimable();
    co_await AchievementRewardGet(boxes, /*isSkipDialog=*/false);
    ShowLists();
}

Task<> AchievementListDialogView::GetReceiveReward(Missions missions) {
    const Disposable receiving = BeginReceiving();
    // Two daily quests and one `Achievement` mission make two requests. A group that fails does
    // not stop the ones after it, and a mission whose type is not in the table is not requested.
    for (const AchievementMissionType type : TypesOfRows) {
        const Missions group = GetUserAchievementByMissionType(missions, type);
        const bool isReceived = !group.empty() && co_await AchievementRewardGet(group, /*isSkipDialog=*/false);
        // Points are announced once for the whole group, and not when the request failed or the
        // sum is 0.
        if (isReceived && type == AchievementMissionType::DailyQuest && PointsOf(group) > 0) {
            OnGetDailyPoint.Send(PointsOf(group));
        }
    }
    ShowLists();
}

Task<> AchievementListDialogView::GetStamp() {
    const Disposable receiving = BeginReceiving();
    co_await _stampView->GetStamp();
    // A stamp's reward, such as the agent, may have completed a mission of another tab.
    ShowLists();
}

Task<bool> AchievementListDialogView::AchievementRewardGet(Missions missions, bool isSkipDialog) {
    // Without the presenter nothing is requested, and false keeps the caller from announcing
    // points.
    const Ref<HomePresenter> home = FindComponent<HomePresenter>();
    if (!home) {
        co_return false;
    }
    const bool isReceived = co_await home->GetAchievementReward(missions, isSkipDialog);
    // Runs after a failed request as well as after a successful one.
    co_await GameManager::CheckItemStackLimitOverDialog();
    if (_selectedTab == TabIndex::Event) {
        HomePresenter::EventUpdateContent();
    }
    co_return isReceived;
}

} // namespace Quor
