#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "app/network/renewal_pause.h"
#include "base/disposable.h"
#include "outgame/achievements/user_achievements.h"
#include "protocol/local_app_const.h"

namespace Quor {

class AchievementGaugeView;
class AchievementListContentView;
class AchievementStampView;
class Button;
class RecyclingList;
class Text;
class Toggle;

struct AchievementListDialogParameter : DialogParameterBase {
    Missions GetUserAchievementList(LocalAppConst::AchievementTabIndex tabIndex) const;

    /// The store's own reply, which every receipt refills.
    Shared<Server::Models::GetUserAchievementsResponse> Response;
    bool IsShowStampTab = false;
};

/// The tab on which the dialog was last closed.
struct AchievementDialogData {
    int SelectedTab = 0;
    RECORD(SelectedTab)
};

/// The daily, lasting and event missions and the stamp card, on four tabs.
class AchievementListDialogView final : public QuorDialogViewBase<AchievementListDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/missions/achievement_list_dialog";

    struct MissionTab {
        Ref<Toggle> Toggle;
        Ref<Node> Content;
        Ref<Node> Notice;
        RECORD(Toggle, Content, Notice)
    };

    /// A recycled list of missions.
    struct MissionList {
        Ref<RecyclingList> Scroll;
        Ref<Node> EmptyNote;
        RECORD(Scroll, EmptyNote)
    };

    /// The close button, unless a reward is being received; or a mission that is followed.
    Stream<> OnFinished() const;
    /// The stamp card does not count.
    bool IsHasNotBeenTakenAchievement() const;

    /// The player wants to go to a mission's screen.
    Subject<Mission> AchievementDisp;
    Subject<int> OnGetDailyPoint;
    /// The day of the lists is over. Answer with `Renew`.
    Subject<> OnDayEnded;
    void Renew(Shared<Server::Models::GetUserAchievementsResponse> lists);

private:
    using TabIndex = LocalAppConst::AchievementTabIndex;

    void Initialize() override;
    void SetParameters(Shared<AchievementListDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void OnHide() override;
    bool ValidateAndroidBack() const override;

    const MissionTab& TabAt(TabIndex tab) const { return _tabs.at(static_cast<std::size_t>(tab)); }
    TabIndex OpeningTab() const;
    void SelectTab(TabIndex tab);
    bool HasStampsLeft() const;
    bool HasClaimable(TabIndex tab) const;
    void SetStamp();
    void ShowRemainingTime();

    void ShowLists();
    void DailyPointListDisp();
    void DailyQuestListDisp();
    void ShowList(const MissionList& list, Missions missions);
    void FillRow(AchievementListContentView& row, Mission mission);
    void UpdateNoticeState();

    // Receiving: achievement_list_dialog_receiving.cpp.
    /// Locks the tabs, the buttons and the back key for as long as it is held.
    Disposable BeginReceiving();
    void SetReceiving(bool isReceiving);
    void OnClickAchievementButton(Mission mission);
    void OnClickBulkReceiveButton();
    Task<> OnClickDailyPointButton();
    Task<> GetReceiveReward(Missions missions);
    Task<> GetStamp();
    Task<bool> AchievementRewardGet(Missions missions, bool isSkipDialog);

    // The event tab: achievement_list_dialog_events.cpp.
    void EventListDisp();
    void OnClickEventTitleButtonArea();
    void SetBallonEvent(int eventManagementId);
    void ResetBallon() { _eventBallon->SetActive(false); }

    /// In the order of `TabIndex`.
    std::vector<MissionTab> _tabs;
    Ref<Button> _bulkReceiveButton;
    Ref<AchievementListContentView> _rowTemplate;
    Ref<Text> _dailyQuestRemainingTimeText;
    Ref<AchievementGaugeView> _dailyGauge;
    Ref<ScrollView> _dailyQuestContentScrollRect;
    MissionList _achievementList;
    MissionList _eventList;
    Ref<Text> _eventTitleText;
    Ref<Button> _eventTitleButton;
    Ref<Node> _eventBallon;
    Ref<Node> _ballonContentArea;
    Ref<Toggle> _ballonButtonBase;
    Ref<AchievementStampView> _stampView;
    float _updateIntervalTime = 1;
    FIELDS(_tabs, _bulkReceiveButton, _rowTemplate, _dailyQuestRemainingTimeText, _dailyGauge,
           _dailyQuestContentScrollRect, _achievementList, _eventList, _eventTitleText, _eventTitleButton, _eventBallon,
           _ballonContentArea, _ballonButtonBase, _stampView, _updateIntervalTime)

    TabIndex _selectedTab = TabIndex::DailyQuest;
    bool _receivingAchievement = false;
    RenewalPause _renewalPause;
    std::vector<Ref<AchievementListContentView>> _dailyQuestContentList;
    /// 0 until an event is shown.
    int _currentEventManagerId = 0;
};

} // namespace Quor
