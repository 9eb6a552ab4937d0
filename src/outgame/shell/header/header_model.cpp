/*
 * Feeds the header's amounts from the user data store and runs the refill of action points. Once
 * the game is loaded, subscriptions copy store changes into the model's properties, while a
 * routine works out recovered points from the server clock and writes them to the store, from
 * where they flow back through the same subscriptions. A refill runs from the dialog's choice,
 * through an optional advertisement, to a server request whose returned user updates the data.
 * Callers should wait for IsInitialized, since the store does not exist before that.
 */
#include "outgame/shell/header/header_model.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "network/endpoints/user.h"
#include "outgame/events/event_view.h"
#include "outgame/home/home_model.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "purchases/ads_manager.h"
#include "rules/local_push_notification.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/recovery_action_point_dialog.h"

namespace Quor {
namespace {

// The countdown shows whole seconds, so looking twice a second keeps it from lagging visibly.
constexpr float RecheckSeconds = 0.5F;
constexpr int SecondsPerMinute = 60;

} // namespace

REGISTER_COMPONENT(HeaderModel);

void HeaderModel::Initialize() {
    _initializing.Begin();
    GameManager::IsLoaded().Subscribe(this, [this] {
        // The store and the interval have to be set first, because both the subscriptions and the
        // routine read them.
        _userDataStore = GetDataStore<UserDataStore>();
        _apInterval = MasterUtility::GetConstInt("ap_interval");
        FollowUser();
        StartRoutine(CheckActionPointRecoveryTime());
        IsInitialized = true;
    });
}

void HeaderModel::FollowUser() {
    const UserDataStore& user = *_userDataStore;
    user.ActionPoint.Merge(user.MaxActionPoint).Subscribe(this, [this] {
        // Below the maximum, the stored points may be out of date, so they are worked out from the
        // time. At or above it the stored value stands: 120 of 100 is shown as 120.
        const int points = IsRecovering() ? CurrentPoints() : _userDataStore->ActionPoint.Value();
        _actionPoint.Set({points, _userDataStore->MaxActionPoint.Value()});
    });
    user.Exp.Merge(user.NextLevelExp).Merge(user.NowLevelExp).Merge(user.Level).Subscribe(this, [this] {
        const UserDataStore& now = *_userDataStore;
        _userExp.Set({now.Exp.Value(), now.NextLevelExp.Value(), now.NowLevelExp.Value(), now.Level.Value()});
    });
}

Stream<int> HeaderModel::PlayerLevel() const {
    return _userDataStore->Level;
}

Stream<int> HeaderModel::UserCrystal() const {
    return _userDataStore->AllCrystal;
}

Stream<int> HeaderModel::UserGold() const {
    return _userDataStore->AllGold;
}

bool HeaderModel::IsRecovering() const {
    return _userDataStore->ActionPoint.Value() < _userDataStore->MaxActionPoint.Value();
}

int HeaderModel::CurrentPoints() const {
    // The interval is kept in seconds but passed here in whole minutes: 300 becomes 5, and so
    // would 330. GetRecoveryTime gets the seconds themselves.
    return DateTimeUtility::GetCurrentPoint(ServerClock().Now(), _userDataStore->ActionPointRecoveredAt.Value(),
                                            _apInterval / SecondsPerMinute, _userDataStore->MaxActionPoint.Value());
}

Routine HeaderModel::CheckActionPointRecoveryTime() {
    while (true) {
        // At full points the routine only waits, and it takes up the count again within about half
        // a second of points being spent.
        if (IsRecovering()) {
            UpdateActionPoint();
        }
        co_await Delay(RecheckSeconds);
    }
}

void HeaderModel::UpdateActionPoint() {
    const TimeSpan left =
        DateTimeUtility::GetRecoveryTime(ServerClock().Now(), _userDataStore->ActionPointRecoveredAt.Value(),
                                         _apInterval, _userDataStore->MaxActionPoint.Value());
    // Writing to the store is what updates the shown points, through the subscription made in
    // FollowUser.
    _userDataStore->SetActionPoint(CurrentPoints());
    _recoveryTime.Set({left.Minutes(), left.Seconds()});
}

Task<> HeaderModel::ShowRecoveryActionPointDialog(bool isAlart) {
    const auto parameter = MakeShared<RecoveryActionPointDialogParameter>();
    parameter->IsAlart = isAlart;
    const auto dialog = co_await CustomDialog<RecoveryActionPointDialogView>::Open(parameter);
    // The notification and the shop's items are refreshed only after a refill, but the dialog
    // closes in either case.
    if (co_await TakeRecoveryChoice(dialog.View())) {
        LocalPushNotification::RecoveryActionPoint();
        FindComponent<ShopPresenter>()->UpdateUseItemContent();
    }
    co_await dialog->Close();
}

/// Ends, with whether the points were refilled, when the dialog should close.
Task<bool> HeaderModel::TakeRecoveryChoice(Ref<RecoveryActionPointDialogView> dialog) {
    using Choice = RecoveryActionPointDialogView::Choice;
    // Only one path comes round again: too few crystals, and the player declines the way to the
    // shop. The dialog then stays open for another choice.
    while (true) {
        const Choice choice = co_await dialog->OnChoice();
        if (choice == Choice::Back) {
            co_return false;
        }
        // An advertisement needs no crystals, so it skips the price check. Once a refill is tried
        // the loop ends, even if it fails.
        if (choice == Choice::Advertisement ||
            Utility::CanBuy(MasterUtility::GetConstInt("crystal_item_id"),
                            MasterUtility::GetConstInt("staminashop_gem_purchase"))) {
            co_return co_await RecoverActionPoint(choice == Choice::Advertisement);
        }
        if (co_await CommonDialog::ShowHasCrystalDialog(TextManager::Get("shop_deficit_crystal_title"),
                                                        TextManager::Get("shop_deficit_stamina"), true, {}, true,
                                                        Size::Small)) {
            // False means that nothing was refilled, so the recovery dialog closes without
            // refreshing the notification.
            ShowCrystalShop();
            co_return false;
        }
    }
}

Task<bool> HeaderModel::RecoverActionPoint(bool isUseAd) {
    if (!isUseAd) {
        co_return co_await RequestRecoverActionPoint(false, false) == 0;
    }
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(AdsPlace::ActionPoint);
    // If the advertisement earned nothing, no request is sent. Whether it was skipped is passed on
    // to the server.
    co_return (isEarned && co_await RequestRecoverActionPoint(true, isSkipAd) == 0);
}

Task<int> HeaderModel::RequestRecoverActionPoint(bool isUseAd, bool isSkipAd) {
    const auto [response, ok] =
        co_await CallApi(Server::User::UserRecoverActionPointPost, {.IsUseAd = isUseAd, .IsSkipAd = isSkipAd});
    // A failure returns the server's result code and leaves the user data alone. Success returns
    // 0, which RecoverActionPoint tests for, after the new user data is in place.
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateUser(response.Data->User);
    co_return 0;
}

void HeaderModel::ShowGoldShop() {
    // SelectShop scrolls the shop to its top, so it has to come before the scroll to the gold
    // section, which it would otherwise undo. Both components must exist here.
    FindComponent<FooterModel>()->SelectShop();
    FindComponent<ShopPresenter>()->ScrollGoldShop();
}

void HeaderModel::ShowCrystalShop() {
    FindComponent<FooterModel>()->SelectShop();
    FindComponent<ShopPresenter>()->ScrollCrystalShop();
}

void HeaderModel::CharengeButtonUpdate() {
    // Either tab may be absent, and the one that exists is still told.
    if (const auto home = FindComponent<HomeModel>()) {
        home->OnChangeChapter.Send();
    }
    if (const auto events = FindComponent<EventView>()) {
        events->OnEventContentPlayButtonUpdate.Send();
    }
}

} // namespace Quor
