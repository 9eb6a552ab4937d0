/*
 * Holds the dialogs around a purchase: the checks before it, the notices when it fails, and the
 * news of restored goods and bonuses. The checks return whether the purchase may go on and explain
 * a refusal themselves where one is due. `ShowStoreFailure` also ends the purchase, by answering
 * the buyer's callbacks once its notice is closed. The last two methods use up what `HandOver` and
 * its callback have gathered, the names in `_restoredGoods` and the earlier list of bonus
 * campaigns, so each piece of news is shown once.
 */
#include "purchases/purchaser_manager.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "base/text.h"
#include "masterdata/queries/shops.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "purchases/age/shop_age_verification_dialog.h"
#include "purchases/purchase_model.h"
#include "purchases/purchase_notice.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/common_bonus_dialog.h"
#include "widgets/dialogs/shop_buy_finish_dialog.h"

namespace Quor {
namespace {

constexpr Vector2 BonusDialogSize{696, 542.6055F};
constexpr float BonusDialogTopMargin = 50;

Shared<CommonBonusDialogParameter> BonusReceivedParameter(const MasterData::PurchaseBonusCampaign& bonus) {
    const auto parameter = CommonBonusDialogParameter::For(bonus, bonus.DialogReceiveText());
    parameter->DialogSize = BonusDialogSize;
    parameter->LayOutValue = {.Top = BonusDialogTopMargin};
    return parameter;
}

} // namespace

Task<bool> PurchaserManager::CheckAvailablePurchase() {
    // Only 0 means stopped. A failed check gives another number and does not bar the purchase by
    // itself, unless a scene change has begun.
    if (co_await FindComponent<PurchaseModel>()->RequestGetAvailablePurchase() != 0) {
        co_return !GameManager::IsChangingScene(); // The error of a failed check may be leading to the title.
    }
    co_await ShowPurchaseStopDialog();
    co_return false;
}

Task<bool> PurchaserManager::ShowBirthDataDialog() {
    if (GetDataStore<UserDataStore>()->IsBirthDate.Value() != 0) {
        co_return true;
    }
    const auto dialog = co_await CustomDialog<ShopAgeVerificationDialogView>::Open();
    // Without an answer nothing is sent. The dialog stays open during the request and is closed
    // whether the server accepts the date or not.
    const bool isRegistered = co_await dialog->Answer() && co_await FindComponent<PurchaseModel>()->RequestBirthData(
                                                               dialog->Year(), dialog->Month(), dialog->Day());
    co_await dialog->Close();
    co_return isRegistered;
}

int PurchaserManager::YenOwed() const {
    int yen = 0;
    // Before the store is set up the list is empty and nothing is owed. An order counts only while
    // it is deferred, at the yen price of its tier.
    for (const StoreProduct& product : _storeController ? _storeController->Products() : std::vector<StoreProduct>()) {
        yen += product.IsDeferred ? MasterUtility::GetTier(product.StoreSpecificId).Japanese() : 0;
    }
    return yen;
}

Task<bool> PurchaserManager::ShowAgePurchaseLimit(int price) {
    const auto user = GetDataStore<UserDataStore>();
    const int limit = user->AgePurchaseLimit.Value();
    // With a limit of 5000, 3000 spent and 500 owed, 1500 remain: a price of 1500 passes and 1600
    // is refused.
    const int remaining = limit - user->MonthlyPurchased.Value() - YenOwed();
    // A limit of 0 means that there is none.
    if (limit == 0 || price <= remaining) {
        co_return true;
    }
    co_await CustomDialog<ShopBuyFinishDialogView>::Show(Share(ShopBuyFinishDialogParameter{
        .Message = TextManager::Format("purchase_limit_text", std::max(0, remaining)),
        .IsOverLimit = true,
    }));
    co_return false;
}

Task<> PurchaserManager::ShowFailed() {
    return ShowPurchaseNotice(TextManager::Get("failed_parchase_title_text"), TextManager::Get("failed_parchase_text"));
}

Task<> PurchaserManager::ShowPurchaseStopDialog() {
    return ShowPurchaseNotice(TextManager::Get("purchase_stop_title_text"),
                              TextManager::Get("purchase_stop_message_text"));
}

// Takes the product by value, since `OnPurchaseFailed` does not wait for this task and its
// reference may be gone before the notice is closed.
Task<> PurchaserManager::ShowStoreFailure(StoreProduct product, PurchaseFailureReason reason) {
    const bool isCancelled = reason == PurchaseFailureReason::UserCancelled;
    if (isCancelled) {
        IsPurchasesing = false;
        co_await ShowPurchaseNotice({}, TextManager::Get("cancel_purchase_connect_text"));
    } else {
        co_await ShowPurchaseNotice(TextManager::Get("failed_parchase_title_text"),
                                    TextManager::Get("failed_parchase_connect_text") + "\n" +
                                        TextManager::Get("pass_credit_out_cancel"));
    }
    // Called only after the notice is closed, so a buyer who awaits `BuyProductID` goes on when
    // the player has already been told.
    std::exchange(_callbacks, {}).Failure(product, reason);
    if (!isCancelled) {
        _isFailed = true;
        GameManager::ChangeScene(SceneName::Title);
    }
}

Task<> PurchaserManager::ShowRestored() {
    if (_restoredGoods.empty()) {
        co_return;
    }
    // More goods may be announced while the dialog is open, so the names shown are fixed here.
    const std::vector<std::string> told = _restoredGoods;
    co_await CommonDialog::ShowNoticeDialog(TextManager::Get("restore_dialog_title"),
                                            TextManager::Format("restore_success_dialog_text", Join(told, "\n")));
    // New names are added at the end, so removing as many as were shown from the front leaves the
    // unread ones. If two were shown and a third came meanwhile, the third stays for the next
    // call.
    _restoredGoods.erase(_restoredGoods.begin(), _restoredGoods.begin() + std::ssize(told));
    co_await ShowPurchaseBonusCampaignDialog();
}

Task<> PurchaserManager::ShowPurchaseBonusCampaignDialog() {
    // Picks the first campaign whose bonus had not been received before the purchase. It does not
    // check that the purchase succeeded, so call it only after a success.
    const auto paid =
        _userHavePurchaseBonusCampaign.Find([](const auto& record) { return record->IsGetBonus != LocalAppConst::On; });
    // Cleared before the dialog opens, so a second call made meanwhile finds nothing to show.
    _userHavePurchaseBonusCampaign.clear();
    if (!paid) {
        co_return;
    }
    // A campaign that the master data does not know is passed over silently.
    if (const auto bonus = MasterUtility::GetPurchaseBonusCampaign(paid->PurchaseBonusCampaignId); bonus.IsValid()) {
        co_await CommonBonusDialogView::Show(BonusReceivedParameter(bonus));
    }
}

} // namespace Quor
