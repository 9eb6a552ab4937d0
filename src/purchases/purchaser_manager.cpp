/*
 * Runs a purchase between the screens and the platform's store. `SetUpStore` creates the store,
 * and `OnInitialized` opens the way for buying by setting `_storeController`. A purchase passes
 * the birth date, the monthly limit and `WhyNotOnSale`, then leaves its callbacks in `_callbacks`
 * and raises `IsPurchasesing`. The store answers later through `ProcessPurchase` or
 * `OnPurchaseFailed`; a delivered product goes on to the presenter together with those callbacks.
 * Whoever uses the callbacks takes them out of the member first, so that one purchase is not
 * answered twice.
 */
#include "purchases/purchaser_manager.h"

#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/store_receipt.h"
#include "purchases/purchase_presenter.h"
#include "purchases/store_goods.h"

namespace Quor {
namespace {

using BuyFailureResult = PurchaserManager::BuyFailureResult;

/// Only the callbacks hold the promise, so that a buyer whose callbacks are dropped is cancelled and not left waiting.
PurchaserManager::Callbacks Fulfilling(Owner owner, const Promise<bool>& isBought) {
    // The inner lambda copies the promise because it outlives this call, while the outer one is
    // used only here and may borrow it. Its open parameter list lets the same answer fit all three
    // callback types.
    const auto answer = [&](bool value) { return [isBought, value](const auto&...) { isBought.SetResult(value); }; };
    return {.Success = {owner, answer(true)}, .Failure = {owner, answer(false)}, .BuyFailure = {owner, answer(false)}};
}

} // namespace

void PurchaserManager::Initialize() {
    // Without the controller `IsInitialized` is false, so purchases are refused until
    // `OnInitialized` sets it again.
    _store = nullptr;
    _storeController = nullptr;
    StorePurchaserInitializedList.clear();
    SetUpStore();
}

Task<> PurchaserManager::SetUpStore() {
    // Set before the first wait, so a purchase tried during the set-up is refused with
    // `Initializing` and not with `NonInit`.
    CurrentState = State::Initializing;
    _pendingProduct.clear();
    StoreConfiguration configuration{.Products = StoreGoods::Products()};
    // The account id below comes from the user's data, which is read only once the game has been
    // initialized.
    co_await WaitUntil([] { return GameManager::IsInitialized; });
    configuration.ObfuscatedAccountId = ObfuscatedAccountIdOf(GetDataStore<UserDataStore>()->Id.Value());
    _store = New<Store>(this, std::move(configuration));
    _store->Initialize();
}

void PurchaserManager::OnInitialized(Ref<Store> store) {
    StorePurchaserInitializedList = store->Products();
    for (const StoreProduct& product : StorePurchaserInitializedList) {
        // Only products with a receipt and a transaction id are recorded; for the others this call
        // does nothing.
        UpdatePendingProduct(product, PurchaseProcessingResult::Pending);
    }
    _storeController = store;
    CurrentState = State::Suceess;
    IsInitializeProcess = true;
}

void PurchaserManager::OnInitializeFailed(InitializationFailureReason reason) {
    // `_storeController` stays empty, so later purchases are refused with `NonInit`.
    CurrentState = State::Failure;
    IsInitializeProcess = true;
}

Task<bool> PurchaserManager::BuyProductID(MasterData::Tier tier) {
    const Promise<bool> isBought;
    // Refusal by the birth date or the limit also arrives through `BuyFailure`, with `None`, and
    // gives false like any other.
    BuyProductID(tier, Fulfilling(this, isBought));
    return isBought.GetTask();
}

Task<BuyFailureResult> PurchaserManager::BuyProductID(MasterData::Tier tier, Callbacks callbacks) {
    // Drops the queue of orders that were delivered again, so the new purchase starts with an
    // empty list and a count of 0.
    if (_presenter) {
        _presenter->ResetTask();
    }
    if (!co_await ShowBirthDataDialog() || !co_await ShowAgePurchaseLimit(tier.Japanese())) {
        IsPurchasesing = false;
        callbacks.BuyFailure(BuyFailureResult::None);
        co_return BuyFailureResult::None;
    }
    const Disposable indicator = LoadingManager::CreateConnectingTypeView();
    co_return BuyProductID(tier.Id(), callbacks);
}

BuyFailureResult PurchaserManager::BuyProductID(int tierId, const Callbacks& callbacks) {
    // Product ids are tier ids in decimal: tier 12 is asked for as "12", and the presenter turns
    // the id back into a number.
    return BuyProductID(std::to_string(tierId), callbacks);
}

BuyFailureResult PurchaserManager::BuyProductID(const std::string& id, const Callbacks& callbacks) {
    if (const BuyFailureResult obstacle = WhyNotOnSale(id, callbacks); obstacle != BuyFailureResult::None) {
        callbacks.BuyFailure(obstacle);
        return obstacle;
    }
    // The callbacks and the flag must be in place before the store is asked, since `HandOver`
    // looks for both when the answer comes.
    _callbacks = callbacks;
    IsPurchasesing = true;
    _storeController->InitiatePurchase(id);
    if (Presenter()) {
        // Not awaited: the block on the screen lasts until the store answers, while this method
        // returns at once.
        _presenter->WaitForPurchased();
    }
    return BuyFailureResult::None;
}

// Tests in order the callbacks, the set-up and the product, and gives the first obstacle.
// `NonInit` covers a set-up that never began and one that failed; `UnkownItem` covers a product
// that is missing and one that cannot be bought now.
BuyFailureResult PurchaserManager::WhyNotOnSale(const std::string& id, const Callbacks& callbacks) const {
    if (!callbacks.Success || !callbacks.Failure) {
        return BuyFailureResult::NonReceiveMessage;
    }
    if (!IsInitialized()) {
        if (CurrentState == State::Initializing) {
            return BuyFailureResult::Initializing;
        }
        return CurrentState == State::Suceess ? BuyFailureResult::Unkown : BuyFailureResult::NonInit;
    }
    const StoreProduct* product = _storeController->WithId(id);
    return product && product->AvailableToPurchase() ? BuyFailureResult::None : BuyFailureResult::UnkownItem;
}

bool PurchaserManager::IsBuyFailureResultFailedFlag(BuyFailureResult result) {
    return result == BuyFailureResult::NonSupport || result == BuyFailureResult::NonInit;
}

PurchaseProcessingResult PurchaserManager::ProcessPurchase(const StoreProduct& product) {
    // Any delivery ends the wait on the screen, even one that is not handed over below.
    if (Presenter()) {
        _presenter->Purchased();
    }
    // The server would refuse an order that is delivered again before there is a birth date.
    if (IsPurchasesing || GetDataStore<UserDataStore>()->IsBirthDate.Value() != 0) {
        HandOver(product);
    }
    // The order stays open in the store until `ConfirmPendingPurchase`, so it survives if the
    // server cannot be reached now.
    return PurchaseProcessingResult::Pending;
}

void PurchaserManager::HandOver(const StoreProduct& product) {
    // Comes before the product is recorded, so that an order still to be paid is not listed by
    // this call among those to restore.
    if (product.IsDeferred) {
        return Fail(product, PurchaseFailureReason::ExistingPurchasePending);
    }
    // Recorded before the next two checks, so an order that fails them can still be sent by
    // `RestoreIfneeded`.
    UpdatePendingProduct(product, PurchaseProcessingResult::Pending);
    if (product.Id.empty()) {
        return Fail(product, PurchaseFailureReason::ProductUnavailable);
    }
    if (!Presenter()) {
        return Fail(product, PurchaseFailureReason::Unknown);
    }
    // Taken before the receipt goes out, because `ShowPurchaseBonusCampaignDialog` needs the state
    // from before the reply.
    _userHavePurchaseBonusCampaign = GetDataStore<HomeDataStore>()->UserPurchaseBonusCampaign;
    // The store delivers by itself what was ordered earlier.
    const auto announce = [this](const StoreProduct& goods) {
        // `insert` reports true only for a new id, so an order delivered twice is announced once.
        if (_announcedOrders.insert(goods.TransactionId).second) { // Its first delivery may have been under way still.
            _restoredGoods.push_back(goods.LocalizedTitle);
            Restored.Send();
        }
    };
    const Callbacks callbacks = IsPurchasesing ? std::exchange(_callbacks, {}) : Callbacks{.Success = {this, announce}};
    _presenter->PurchaseTask({product, callbacks.Success, callbacks.Failure});
}

void PurchaserManager::Fail(const StoreProduct& product, PurchaseFailureReason reason) {
    IsPurchasesing = false;
    // The member is emptied before the call, so a callback that starts another purchase does not
    // have its new callbacks wiped.
    std::exchange(_callbacks, {}).Failure(product, reason);
}

void PurchaserManager::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
    // Releases the screen and the back key first; otherwise `WaitForPurchased` would go on
    // blocking them under the notice.
    if (Presenter()) {
        _presenter->Purchased();
    }
    ShowStoreFailure(product, reason);
}

void PurchaserManager::ResetTask() {
    IsPurchasesing = false;
    // Dropping the callbacks cancels a buyer who still awaits the promise behind them. The
    // recorded unfinished orders are kept.
    _callbacks = {};
    if (_presenter) {
        _presenter->ResetTask();
    }
}

Ref<PurchasePresenter> PurchaserManager::Presenter() {
    // Each selling scene has its own presenter, so it is looked up again whenever the remembered
    // one is gone.
    if (!_presenter) {
        _presenter = FindComponent<PurchasePresenter>();
    }
    return _presenter;
}

} // namespace Quor
