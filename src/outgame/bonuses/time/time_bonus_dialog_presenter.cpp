/*
 * Connects the time bonus model with its dialog view. SubInitialize hands the model's clear counts
 * and its two time properties to the view, and binds the buttons. Both receive buttons run one
 * flow: an advertisement if needed, the server call, a new limit, and the dialogs for what was
 * gained. A declined advertisement or a refused call ends it before the view is updated.
 */
#include "outgame/bonuses/time/time_bonus_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "outgame/bonuses/time/time_bonus_dialog_model.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "purchases/ads_manager.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(TimeBonusDialogPresenter);

void TimeBonusDialogPresenter::SubInitialize() {
    // std::exchange sets the flag and returns its old value, so a second call leaves before it can
    // initialize the model again or double the subscriptions.
    if (std::exchange(_isSubInitialized, true)) {
        return;
    }
    // Has to come before the counts are read below, because they are 0 until the model has counted
    // the chapters.
    _model->Initialize();
    const Ref<TimeBonusDialogView> view = View();
    view->SetQuestClearCount(_model->NormalQuestClearCount(), _model->HardQuestClearCount());

    view->OnClickGetItemButton().Subscribe(this, [this] { OnClickReceiveToUpdateData(false); });
    view->OnClickAdGetItemButton().Subscribe(this, [this] { OnClickReceiveToUpdateData(true); });
    view->OnClickBonusButton().Subscribe(this, [view] { view->ShowBonusListDialog(); });
    view->OnClickTipsButton().Subscribe(this, [] {
        QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene::TimeBonus, /*isAbsolute=*/true);
    });

    _model->TimeBonusCountTime.Subscribe(this, [view](const TimeBonusDialogModel::TimeBonusTimeData& time) {
        view->SetTimeBonusCountTime(time.Span, time.IsLimitTime);
    });
    _model->TimeBonusAdIntervalTime.Subscribe(this, [view](const TimeBonusDialogModel::AdTimeBonusData& ad) {
        view->SetAdReceiveIntervalTime(ad.IsReceive, ad.Span);
    });
}

// Copies both properties as they are now; later ticks of the model don't reach the returned
// parameter.
Shared<TimeBonusDialogParameter> TimeBonusDialogPresenter::CurrentParameter() const {
    const auto time = _model->TimeBonusCountTime.Value();
    const auto ad = _model->TimeBonusAdIntervalTime.Value();
    return Share(TimeBonusDialogParameter{
        .Span = time.Span, .IsLimit = time.IsLimitTime, .IsAdReceive = ad.IsReceive, .AdSpan = ad.Span});
}

Task<> TimeBonusDialogPresenter::OnClickReceiveToUpdateData(bool isUseAd) {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    // A player who may skip advertisements goes straight to the call, even from the advertisement
    // button, and both flags are then sent as true.
    if (isUseAd && !isSkipAd && !co_await ShowADView()) {
        co_return;
    }
    if (co_await _model->GetTimeBonusItem(isUseAd, isSkipAd) != 0) {
        co_return;
    }
    // The limit is measured from the last collection, so it has to move along. With 480 minutes,
    // collecting at 12:00 sets it to 20:00; without this call the count would go on against the
    // old limit.
    _model->CheckTimeBonusUpperLimit();
    View()->UpdateDialogWhenGetItem();
    // Each dialog is awaited, so that the next one opens only when the one before has finished.
    co_await QuorDialogUtility::ShowDetailGetDialog(GetDataStore<TimeBonusDataStore>()->TimeBonusItemList,
                                                    /*isEquipmentCountText=*/true);
    co_await GameManager::ShowUnlockEquipDialog();
    co_await GameManager::CheckItemStackLimitOverDialog();
}

Task<bool> TimeBonusDialogPresenter::ShowADView() {
    const bool agreed = co_await CommonDialog::ShowConfirmDialog(
        TextManager::GetUiText("TimeBonusAdTitleText"), TextManager::Get("shop_buy_check_ad"), {}, Size::Small);
    // Without the player's consent no advertisement is requested. The caller gets the same false
    // for a refusal as for an advertisement that didn't succeed.
    co_return (agreed && co_await AdsManager::Instance()->ShowAD(AdsPlace::TimeBonus));
}

} // namespace Quor
