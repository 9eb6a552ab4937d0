/*
 * Turns the outcome of a store purchase into a confirmation or a notice to the player. A purchase
 * that succeeded or was already owned sets `IsNotifyRestored`, which the restore dialog later uses
 * up to choose its message.
 */
#include "purchases/iap/purchaser_utility.h"

#include "base/enum_names.h"
#include "base/text.h"
#include "purchases/purchase_notice.h"
#include "rules/text/text_manager.h"

namespace Quor::QuorIAP {

REGISTER_COMPONENT(PurchaserUtility);
REGISTER_COMPONENT(PurchaseView);

void PurchaserUtility::AnalysisReceipt(const StoreProduct& product, NullableText& receipt, NullableText& signature) {
    const auto parts = PurchaserManager::AnalysisReceipt(product);
    receipt = parts.Receipt;
    signature = parts.Signature;
}

Task<> PurchaserUtility::AfterRunPurchaseAtStore(PurchaseProcessState state, StoreProduct product) {
    using enum PurchaseProcessState;
    if (state == SuccessBuy || state == AllreadyBought) {
        IsNotifyRestored = true;
        PurchaserManager::Instance()->ConfirmPendingPurchase(product);
    } else if (state >= OutsideSales && state <= BuyRestriction) {
        // The range depends on the order of the enumerators: a state added between these two is
        // reported as a failure as well. States outside both branches show nothing.
        PurchaserManager::Instance()->Purchaselimit = true;
        // The key ends in the enumerator's name in lower case, so renaming one requires renaming
        // its text.
        const std::string key = "purchase_failed_reason_" + ToLower(EnumName(state));
        co_await ShowPurchaseNotice(
            TextManager::Get("failed_parchase_title_text"),
            TextManager::Format(key, product.TransactionId, product.StoreSpecificId, product.LocalizedTitle));
    }
}

Task<> PurchaserUtility::ShowNotifyRestoreDialog() {
    // Reading clears the flag, so a second call reports failure unless another purchase has been
    // confirmed in between.
    const bool isRestored = std::exchange(IsNotifyRestored, false);
    return ShowPurchaseNotice(
        {}, TextManager::Get(isRestored ? "purchase_restore_process_success" : "purchase_restore_process_failed"));
}

void PurchaserData::Setup(std::string localizedPriceString) {
    // An empty price marks the data as not set up but keeps the previous text.
    IsSetup = !localizedPriceString.empty();
    if (IsSetup) {
        LocalizedPriceString = std::move(localizedPriceString);
    }
}

void PurchaseView::SetActiveGrayScale(bool isActive) {
    if (GrayScaleObject) {
        GrayScaleObject->SetActive(isActive);
    }
}

} // namespace Quor::QuorIAP
