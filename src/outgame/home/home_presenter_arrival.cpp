/*
 * Plays the run of dialogs that greets a player on reaching the home tab. ShowDialogs stops early
 * for the tutorial or a resumed battle; otherwise it passes a fixed list of steps, one by one,
 * through Greet. Greet holds a step back while another greeting, a dialog or a screen fade is in
 * progress, and marks the presenter busy until that step ends. Most steps first look at the data
 * stores and finish at once when there is nothing to show. Two locally saved records, each with a
 * day, limit the action point prompt and the beginner missions by calendar date.
 */
#include "outgame/home/home_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/tutorial_manager.h"
#include "base/scope_guard.h"
#include "outgame/bonuses/time/time_bonus_dialog_model.h"
#include "outgame/events/event_login_bonus_dialog.h"
#include "outgame/home/dialogs/exchange_items_dialog.h"
#include "outgame/home/home_model.h"
#include "outgame/home/home_view.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shell/header/header_model.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "purchases/purchaser_manager.h"
#include "rules/agents/character_utility.h"
#include "rules/box_gacha.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/dialogs/recovery_action_point_dialog.h"

namespace Quor {
namespace {

/// With more action points than this, the player is not prompted to refill them.
constexpr int AlertActionPoint = 4;

// Compares calendar dates, not elapsed time: 00:01 is a later day than 23:59 two minutes before,
// while 23:59 is not later than 00:01 of the same date.
bool IsLaterDay(DateTime time, DateTime than) {
    return time.Date() > than.Date();
}

/// What the player holds for the foremost box gacha; null when it does not pay for a draw.
Shared<Models::UserItem> BoxGachaTokens() {
    const Shared<Models::Gacha> foremost = BoxGacha::Foremost();
    const auto tokens =
        foremost ? CharacterUtility::GetUserItemByItemId(static_cast<int>(foremost->PayItemId1)) : nullptr;
    // The null check on the tokens also covers a missing gacha, since without one the tokens are
    // null, so `foremost` is not read. With a price of 10, holding 9 gives null and holding 10
    // gives the item.
    return tokens && tokens->ItemCount >= foremost->PayItemNum1 ? tokens : nullptr;
}

/// Whether the player has asked, today, not to be prompted.
bool HasDeclinedPrompt() {
    const auto record = LocalActionPointData::LoadResumeData();
    const DateTime today = ServerClock().ReplyTime();
    // A tick lasts until the server's date passes the saved day. Ticked on the 3rd and read on the
    // 4th, it is cleared and saved before the answer is given. A record without a day keeps its
    // flag as it is.
    if (record->SaveDay && IsLaterDay(today, *record->SaveDay)) {
        record->IsAlertCheckBox = false;
        record->SaveDay = today;
        record->SaveResumeData();
    }
    return record->IsAlertCheckBox;
}

/// True once a day.
bool TakeFirstLoginOfDay(DateTime now) {
    const auto record = LocalLoginData::LoadResumeData();
    // A saved day equal to or later than today gives false, so a clock that has gone back does not
    // grant a second first login.
    if (record->SaveDay && !IsLaterDay(now, *record->SaveDay)) {
        return false;
    }
    // Asking uses up the day: the date is saved before true is returned, so a second call on the
    // same date gives false. Call it only when the answer will be acted on.
    record->SaveDay = now;
    record->SaveResumeData();
    return true;
}

} // namespace

Task<> HomePresenter::ShowDialogs() {
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        co_return;
    }
    const Ref<BaseHomePresenter> shell = FindComponent<BaseHomePresenter>();
    // A true answer ends the whole run, so none of the greetings below follow it.
    if (co_await shell->OpenBattleResumeDialog(BaseHomePresenter::InterruptedChapter())) {
        co_return;
    }
    // The order here is the order on screen. Functions named without a lambda need no presenter;
    // the others capture `this`.
    const std::function<Task<>()> greetings[] = {
        QuorDialogUtility::ShowUnLockChapterDialog,
        [] { return PurchaserManager::Instance()->ShowRestored(); },
        [this] { return ShowEventLoginBonusDialog(); },
        [this] { return ShowLoginBonusDialog(); },
        ShowExchangeItemsDialog,
        ShowRecieveDialog,
        [this] { return ShowOfferWall(); },
        ShowEventItemDialog,
        ActionPointShowDialog,
        [this] { return ShowTimeBonusDialog(); },
        [this] { return ShowLessonsAndMissions(); },
    };
    for (const auto& greeting : greetings) {
        // Each step is awaited before the next begins, so a step tests its condition only after
        // the earlier dialogs are done and sees what they changed in the stores.
        co_await Greet(greeting);
    }
}

// The function is taken by value so that the coroutine keeps its own copy while it waits; a caller
// that does not await it may have dropped the original by then. A greeting must not await Greet
// itself, as it would wait for its own flag to fall.
Task<> HomePresenter::Greet(std::function<Task<>()> greeting) {
    co_await WaitWhile(
        [this] { return _isGreeting || QuorDialogUtility::IsOpen() || FadeManager::Instance()->IsFade(); });
    _isGreeting = true;
    // The guard lowers the flag on every way out, an exception included. Were it left up, each
    // later greeting would wait forever.
    const ScopeGuard end([this] { _isGreeting = false; });
    co_await greeting();
}

Task<> HomePresenter::ShowEventLoginBonusDialog() {
    const auto user = GetDataStore<UserDataStore>();
    if (!user->UserEventLoginBonus.empty() && !user->EventLoginBonusId.empty()) {
        co_await CustomDialog<EventLoginBonusDialogView>::Show(MakeShared<EventLoginBonusDialogParameter>(),
                                                               &EventLoginBonusDialogView::WaitToClose);
        // Cleared only after the dialog has closed, so the rewards stay in the store while it is
        // open; the parameter passed above carries none of them.
        user->ClearEventLoginBonucesRewards();
    }
}

Task<> HomePresenter::ShowLoginBonusDialog() {
    const auto user = GetDataStore<UserDataStore>();
    if (!user->LoginBonusItemObjects.empty()) {
        co_await _model->ShowLoginBonusDialog(true);
        user->ClearLoginBonusRewards();
    }
}

Task<> HomePresenter::ShowExchangeItemsDialog() {
    const auto user = GetDataStore<UserDataStore>();
    if (!user->IsShowExchangeItemsDialog) {
        co_return;
    }
    // The flag is lowered before the dialog is awaited, so asking again while it is open does not
    // bring up a second one.
    user->SetExchangeItemsDialogFlag(false);
    const bool hasReceived = !user->ExchangeToItems.empty();
    const auto parameter = Share(ExchangeItemsDialogParameter{
        .ExchangeFromItemList = user->ExchangeFromItems,
        .ExchangeToItemList = user->ExchangeToItems,
        .TitleText =
            TextManager::Get(hasReceived ? "exchange_to_items_dialog_title" : "exchange_from_items_dialog_title"),
        .TopMessageText =
            TextManager::Get(hasReceived ? "exchange_from_items_dialog_message" : "exchange_to_items_dialog_message"),
        .MiddleMessageText = TextManager::Get("exchange_from_items_dialog_body_title"),
        .BottomMessageText = TextManager::Get("exchange_to_items_dialog_body_title"),
        .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text"),
    });
    co_await CustomDialog<ExchangeItemsDialogView>::Show(parameter, &ExchangeItemsDialogView::OnDecision);
}

Task<> HomePresenter::ShowRecieveDialog() {
    const auto user = GetDataStore<UserDataStore>();
    if (!user->IsReceiveEventAchievementReward) {
        co_return;
    }
    user->SetIsReceiveEventAchievementReward(false);
    const auto parameter = Share(CommonDialogParameter{
        .Title = TextManager::Get("receive_event_achievement_reward_dialog_title"),
        .Message = TextManager::Get("receive_event_achievement_reward_dialog_body"),
        .PositiveButtonText = TextManager::GetUiText("YesButtonText"),
        .IsCloseButton = true,
    });
    // Either button ends the wait, and the two are treated alike because the result is not used.
    co_await CustomDialog<CommonDialogView>::Show(parameter, [](const CommonDialogView& view) {
        return view.OnClickPositiveButton().Merge(view.OnClickCloseButton());
    });
}

Task<> HomePresenter::ShowOfferWall() {
    const auto home = GetDataStore<HomeDataStore>();
    return _model->OfferWallEvent(home->OfferwallNewsIds, home->OfferwallMailIds);
}

Task<> HomePresenter::ShowEventItemDialog() {
    // The tokens are looked up only while the box event is on; both a closed event and too few
    // tokens end here as null.
    const auto tokens = MasterUtility::ShowBoxEvent() ? BoxGachaTokens() : nullptr;
    if (!tokens) {
        co_return;
    }
    const auto parameter = Share(ExchangeItemsDialogParameter{
        .TitleText = TextManager::Get("event_item_limit_title_text"),
        .TopMessageText = TextManager::Get("event_item_limit_top_message_text"),
        .BottomMessageText = TextManager::Get("event_item_limit_bottom_message_text"),
        .PositiveButtonText = TextManager::Get("event_item_limit_positive_button_text"),
        .NegativeButtonText = TextManager::Get("common_dialog_positive_button_text"),
    });
    parameter->ExchangeFromItemList = {Share(Models::ItemObject{.ItemId = static_cast<int>(tokens->ItemId),
                                                                .ItemCount = static_cast<int>(tokens->ItemCount)})};
    // Only a true answer moves the player on to the event tab; otherwise the run simply continues.
    if (co_await CustomDialog<ExchangeItemsDialogView>::Show(parameter, &ExchangeItemsDialogView::OnDecision)) {
        FindComponent<FooterModel>()->SelectEvent();
    }
}

Task<> HomePresenter::ActionPointShowDialog() {
    // The declined check comes first, so its daily reset happens even when the player has plenty
    // of points. With 4 points and one rewarded ad in stock the prompt opens; with 5 points, or no
    // ad left, it does not.
    if (!HasDeclinedPrompt() && GetDataStore<UserDataStore>()->ActionPoint.Value() <= AlertActionPoint &&
        RecoveryActionPointDialogParameter().RewardAdStock > 0) {
        co_await FindComponent<HeaderModel>()->ShowRecoveryActionPointDialog(true);
    }
}

Task<> HomePresenter::ShowTimeBonusDialog() {
    if (!HomeView::IsTutorialDone(HomeView::TimeBonusTutorial) || !GetDataStore<UserDataStore>()->IsUnlockTimeBonus()) {
        co_return;
    }
    const Ref<TimeBonusDialogModel> timeBonus = FindComponent<TimeBonusDialogModel>();
    // Must stay ahead of the LimitTime read below, which decides whether the dialog opens.
    timeBonus->CheckTimeBonusUpperLimit();
    if (ServerClock().IsAfter(timeBonus->LimitTime())) {
        co_await _model->ShowTimeBonusDialog(false);
    }
}

Task<> HomePresenter::ShowLessonsAndMissions() {
    // Each tutorial is awaited to its end, as both use the same mask. The result is handed on
    // because finishing the achievement tutorial already opens the achievements, and the last step
    // would open them again.
    const bool hasTutorialRun = co_await _view->AchivementTutorial(true);
    co_await _view->PlayTimeBonusTutorial(true);
    co_await ShowBeginnerAchievementDialog(true, hasTutorialRun);
}

Task<> HomePresenter::ShowBeginnerAchievementDialog(bool isLogin, bool isTutorial) {
    const DateTime now = ServerClock().Now();
    // The order of the tests matters: the day is used up only once the model agrees that the
    // missions should show. A call with `isLogin` false skips both tests and leaves the record
    // alone. A tutorial run still uses up the day, though the dialog is then held back.
    const bool isDue = !isLogin || (_model->IsShowLoginBeginnerAchievement(now) && TakeFirstLoginOfDay(now));
    if (isDue && !isTutorial) {
        co_await ShowAchievement(true);
    }
}

} // namespace Quor
