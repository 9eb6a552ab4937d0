#pragma once

#include "framework/core/initialization_guard.h"
#include "outgame/achievements/user_achievements.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "protocol/schema/event_managements.h"

namespace Quor {

class HomeModel;
class HomeView;
class LoadScene;
struct EventContent;
struct DailyPackContent;

/// Joins the home tab's view to its model, and greets the player with whatever has piled up. It lasts only as long as
/// the home scene does.
class HomePresenter final : public HomeUIPresenterBase {
public:
    HomePresenter();
    void Initialize() override;
    void UpdateUI() override;
    void StartMoveScroll() override;
    void FinishMoveScroll() override;

    void SetModeSelectButtonLock(bool isLock);
    void SetActiveCharacter(bool active);

    /// For a layout with a settings button of its own. Ours has it in the menu.
    void OnClickSettingsButton();

    /// 1 is hard. It does not ask whether hard mode is open.
    void SetMode(int mode);
    void SelectChapterDialogDisp(int chapter);

    /// Opens what the player has not asked for: after the greetings before it, and once nothing else is open.
    Task<> Greet(std::function<Task<>()> greeting);

    /// After its advertisement was watched or skipped, or at once for a free pack.
    Task<> BuyDailyPackShop(DailyPackContent dailyPackContent, bool isSkipAd);

    static void EventUpdateContent();
    /// Offers another try at an event quest. True when the player got one.
    Task<bool> EventCountRecoveryDialogDisp(Shared<EventContent> eventContent);

    // What the mail and mission dialogs ask.
    Task<bool> GetMailList(bool isHistory);
    Task<bool> GetAchievementReward(Missions userAchievements, bool isSkipDialog);

    /// The tips dialog sets it in its first frame.
    Property<bool> ReactiveTipsReady;

    /// The events that were running when the tab was set up.
    std::vector<MasterData::EventManagement> CurrentEventManagement;
    /// One of them has ended.
    Subject<> EventSubject;

    // The scene fades in when both are true, or when it has waited long enough.
    bool IsShowedTips = false;
    bool IsSetEvent = false;

private:
    // Set-up: home_presenter.cpp.
    Task<> BindWhenReady();
    void ReturnToEventTab();
    void FailedShowTips();
    Task<> SwitchMode();
    void ApplyMode(bool isHard, bool isInitialize);

    // Buttons, badges and callbacks: home_presenter_bindings.cpp.
    void BindButtons();
    void BindBadges();
    void BindCallbacks();
    Task<> ShowAchievement(bool isFirst);
    Task<> FinishTimeBonusTutorial();
    Task<> FinishAchievementTutorial();

    // The dialogs on arrival: home_presenter_arrival.cpp.
    Task<> ShowDialogs();
    Task<> ShowOfferWall();
    Task<> ShowEventLoginBonusDialog();
    Task<> ShowLoginBonusDialog();
    static Task<> ShowExchangeItemsDialog();
    static Task<> ShowRecieveDialog();
    static Task<> ShowEventItemDialog();
    static Task<> ActionPointShowDialog();
    Task<> ShowTimeBonusDialog();
    Task<> ShowLessonsAndMissions();
    Task<> ShowBeginnerAchievementDialog(bool isLogin, bool isTutorial);

    // The running events: home_presenter_events.cpp.
    void UpdateCurrentEventManagement();
    Task<> EventBanner();
    Task<> IsEndEventPanel();
    Task<> EventBind();
    static Task<> ShowEventLeavingDialog();

    Ref<HomeView> _view;
    Ref<HomeModel> _model;
    OptionalRef<LoadScene> _loadSettingsScene;
    FIELDS(_view, _model, _loadSettingsScene)

    InitializationGuard _initializing;
    bool _isShowEventLeving = false;
    bool _isGreeting = false;
};

} // namespace Quor
