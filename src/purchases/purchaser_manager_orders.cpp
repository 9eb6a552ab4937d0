/*
 * Keeps the record of unfinished orders and takes the store's receipts apart. An order enters
 * `_pendingProduct` when the store reports it and leaves when `ConfirmPendingPurchase` finishes
 * it. `RestoreIfneeded` sends what is left to the server through the presenter, which confirms
 * each accepted order by the same method.
 */
#include "purchases/purchaser_manager.h"

#include "app/services/adjust_manager.h"
#include "masterdata/queries/shops.h"
#include "purchases/iap/json_utility.h"
#include "purchases/purchase_model.h"
#include "purchases/purchase_presenter.h"

namespace Quor {
namespace {

/// Null unless the text is a JSON object with a text under this key.
NullableText ReadMember(std::string_view json, std::string_view key) {
    NullableText member;
    QuorIAP::JsonUtility::FromJson(json, member, key);
    return member;
}

} // namespace

std::vector<StoreProduct> PurchaserManager::GetPendingProducts() const {
    return IsInitialized() ? _pendingProduct.Values() : std::vector<StoreProduct>();
}

void PurchaserManager::UpdatePendingProduct(const StoreProduct& product, PurchaseProcessingResult result) {
    // The transaction id is the key, so an order without one cannot be recorded. One that is
    // reported again replaces its entry and adds no second.
    if (!product.HasReceipt() || product.TransactionId.empty()) {
        return;
    }
    if (result == PurchaseProcessingResult::Pending) {
        _pendingProduct[product.TransactionId] = product;
    } else {
        _pendingProduct.erase(product.TransactionId);
    }
}

bool PurchaserManager::ConfirmPendingPurchase(const StoreProduct& product) {
    if (!IsInitialized()) {
        return false;
    }
    _storeController->ConfirmPendingPurchase(product);
    UpdatePendingProduct(product, PurchaseProcessingResult::Complete);
    // The sale is tracked here, when the order is finished, so restored orders count too. An
    // unknown tier skips only the tracking; the order is finished all the same.
    if (const MasterData::Tier tier = MasterUtility::GetTier(product.StoreSpecificId); tier.IsValid()) {
        AdjustManager::Instance()->TrackPurchaseEvent(EventConstants::PurchaseEvent, tier.Japanese(),
                                                      PurchaseModel::Currency, product.TransactionId);
    }
    return true;
}

PurchaserManager::BuyFailureResult
PurchaserManager::RestorePurchases(const OnCallbackRestoreEvent& callbackRestore) const {
    // The callback must run before this returns: `RestoreIfneeded` catches the list in a local
    // variable and reads it right afterwards.
    callbackRestore(GetPendingProducts());
    return BuyFailureResult::None;
}

Task<bool> PurchaserManager::RestoreIfneeded() {
    if (!IsCanMakePayments() || !IsInitialized() || !Presenter()) {
        co_return false;
    }
    std::vector<StoreProduct> products;
    const auto result = RestorePurchases({this, [&](const auto& delivered) { products = delivered; }});
    // With no unfinished orders the presenter has nothing to send and the result is false.
    co_return !IsBuyFailureResultFailedFlag(result) && co_await _presenter->iOSReStorePurchaseProduct(products);
}

PurchaserManager::ReceiptParts PurchaserManager::AnalysisReceipt(const StoreProduct& product) {
    if (!product.HasReceipt()) {
        return {};
    }
    // The receipt is JSON within JSON: the text under "Payload" is itself an object. If its "json"
    // is "A" and its "signature" is "B", the result is A and B.
    const NullableText payload = ReadMember(product.Receipt, "Payload");
    if (payload.empty()) {
        // Passes the payload on as it is, so that null still tells a missing one from an empty
        // one.
        return {.Receipt = payload};
    }
    return {.Receipt = ReadMember(payload, "json"), .Signature = ReadMember(payload, "signature")};
}

NullableText PurchaserManager::GetOrderId(const std::string& receipt) {
    // Looks for the id at the top level of the given text, not inside "Payload" as
    // `AnalysisReceipt` does.
    return receipt.empty() ? "" : ReadMember(receipt, "orderId");
}

} // namespace Quor
