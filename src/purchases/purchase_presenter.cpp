/*
 * Carries a delivered product from the store to the server and its verdict back to the buyer.
 * `PurchaseTask` runs the player's own purchase at once and queues other orders; both paths meet
 * in `PurchaseProduct`. From there `Redeem` sends the receipt through the model call that fits the
 * product's type, folds the replies into one verdict and finishes accepted orders, and
 * `PurchaseProductAsync` then calls one of the two callbacks. `IsPurchasesing` of the manager
 * steers much of this, so it has to keep its value until the verdict has been dealt with.
 */
#include "purchases/purchase_presenter.h"

#include "app/game_manager.h"
#include "app/input_guard.h"
#include "app/loading_manager.h"
#include "base/scope_guard.h"
#include "protocol/models/shop_catalog.h"
#include "purchases/purchase_model.h"
#include "purchases/purchase_notice.h"
#include "purchases/purchaser_manager.h"
#include "rules/text/text_manager.h"

#include <charconv>

namespace Quor {
namespace {

/// 0 for an id that is no number.
int TierIdOf(const StoreProduct& product) {
    // "12" gives 12. "12a" stops before the end and gives 0, and a number too big for an int
    // leaves the initial 0 untouched.
    int tierId = 0;
    const char* end = product.Id.data() + product.Id.size();
    return std::from_chars(product.Id.data(), end, tierId).ptr == end ? tierId : 0;
}

// The flag stays up for as long as the caller keeps the returned object, so dropping the result
// would lower it at once.
Disposable MarkStoreBusy() {
    const Ref<PurchaserManager> purchaser = PurchaserManager::Instance();
    purchaser->IsStoreBusy.Set(true);
    return Disposable([purchaser] {
        if (purchaser) {
            purchaser->IsStoreBusy.Set(false);
        }
    });
}

} // namespace

REGISTER_COMPONENT(PurchasePresenter);

void PurchasePresenter::Initialize() {
    _initialization.Begin();
    _model->Initialize();
    IsInitialized = true;
}

Task<> PurchasePresenter::WaitForPurchased() {
    const Disposable indicator = LoadingManager::CreateConnectingTypeView();
    const Disposable backKey = InputGuard::BlockBackKey();
    const Disposable busy = MarkStoreBusy();
    // The previous answer has left this true, and without the reset the wait would end
    // immediately.
    _model->IsPurchased = false;
    co_await WaitUntil([&] { return _model->IsPurchased; });
}

void PurchasePresenter::Purchased() {
    _model->IsPurchased = true;
}

void PurchasePresenter::PurchaseTask(Delivery delivery) {
    if (PurchaserManager::Instance()->IsPurchasesing) {
        PurchaseProduct(std::move(delivery));
    } else if (const Task<> task = PurchaseProductTask(std::move(delivery)); !task.IsDone()) {
        _taskList.push_back(task);
    }
}

void PurchasePresenter::ResetTask() {
    _taskList.clear();
    _taskCount = 0;
}

Task<> PurchasePresenter::PurchaseProductTask(Delivery delivery) {
    // Three orders delivered before any has finished get 0, 1 and 2: the first starts at once, and
    // the third awaits entry 1, the task of the second. The task is copied, since `ResetTask` may
    // clear the list during the wait.
    if (const int count = _taskCount++; count > 0) {
        co_await Task<>(_taskList.at(count - 1));
    }
    co_await PurchaseProduct(delivery);
    // `ResetTask` may have set the count to 0 while this order was running, which makes it -1
    // here; the reset brings it back to 0.
    if (--_taskCount <= 0) {
        ResetTask();
    }
}

/// It never fails, so that the products queued behind this one get their turn.
Task<> PurchasePresenter::PurchaseProduct(Delivery delivery) {
    try {
        co_await PurchaseProductAsync(delivery);
        // This runs after a refusal as well as a success, because no verdict comes back from the
        // call above. The callbacks have been called by then.
        if (StoreGoods::GetPurchaseType(TierIdOf(delivery.Product)) == PurchaseType::Veyra &&
            GameManager::GetCurrentSceneName() == SceneName::Home) {
            co_await _model->FetchVeyras();
        }
    } catch (const std::exception&) {
        Log::CurrentException("the end of a purchase");
    }
}

Task<> PurchasePresenter::PurchaseProductAsync(Delivery delivery) {
    const Disposable indicator = LoadingManager::CreateConnectingTypeView();
    const Ref<PurchaserManager> purchaser = PurchaserManager::Instance();
    // Lowers the flag on every way out, a throw included, but only after the notices below, which
    // still read it.
    const ScopeGuard endPurchase([purchaser] {
        if (purchaser) {
            purchaser->IsPurchasesing = false;
        }
    });

    const Verdict verdict = co_await Redeem(delivery.Product);
    if (verdict.IsSuccess) {
        delivery.Success(delivery.Product);
        co_return;
    }
    // An order that is delivered again comes without a `Failure` callback, and the
    // `IsPurchasesing` tests below keep its refusal quiet while the player is buying nothing.
    delivery.Failure(delivery.Product, PurchaseFailureReason::Unknown);
    // `OldReceipt` leaves `IsUnexplained` true as well, so this case must be tested first or the
    // buyer would get the general failure notice.
    if (verdict.IsOldReceipt && purchaser->IsPurchasesing) {
        co_await ShowPurchaseNotice(TextManager::Get("old_receipt_dialog_title_text"),
                                    TextManager::Get("old_receipt_dialog_body_text"));
    } else if (verdict.IsUnexplained && purchaser->IsPurchasesing) {
        co_await PurchaserManager::ShowFailed();
    }
}

/// An error is a failure like any other: the buyer is told, and the order comes again.
Task<PurchasePresenter::Verdict> PurchasePresenter::Redeem(StoreProduct product) {
    Verdict verdict;
    try {
        const PurchaseModel::States states = co_await SendReceipt(product);
        // Starts true if there are verdicts at all, and a single `Succese` or `Allready` clears it
        // for good. Without verdicts it stays false, and no notice is shown from here.
        verdict.IsUnexplained = static_cast<bool>(states);
        for (const auto& entry : states.View()) {
            const auto state = static_cast<PurchaseResponceState>(entry->State);
            // Unlike `||`, this calls the check for every entry, even after an earlier one has
            // succeeded.
            verdict.IsSuccess |= ProductConfirmCheck(product, state);
            verdict.IsOldReceipt |= state == PurchaseResponceState::OldReceipt;
            verdict.IsUnexplained &=
                state != PurchaseResponceState::Succese && state != PurchaseResponceState::Allready;
        }
    } catch (const std::exception&) {
        Log::CurrentException("a purchase");
    }
    co_return verdict;
}

Task<PurchaseModel::States> PurchasePresenter::SendReceipt(StoreProduct product) {
    const int tierId = TierIdOf(product);
    PurchaseModel::States states;
    switch (StoreGoods::GetPurchaseType(tierId)) {
    case PurchaseType::Veyra:
        states = co_await _model->CharacterPurchaseVeyraProccese(tierId, product);
        break;
    case PurchaseType::SeasonPass:
        states = co_await _model->SeasonPurchaseBattlePassPostProccese(tierId, product);
        break;
    case PurchaseType::Gacha:
        states = co_await _model->PurchaseGachaPlayProccese(tierId, product);
        // Awaited before the verdicts are returned, so the order is confirmed only once this has
        // finished.
        co_await GameManager::CheckItemStackLimitOverDialog();
        break;
    case PurchaseType::DailyPack:
        states = co_await _model->ShopPurchaseDailyPackProccese(tierId, product);
        co_await GameManager::CheckItemStackLimitOverDialog();
        break;
    case PurchaseType::ShopItem:
    case PurchaseType::ADSkip:
        states = co_await _model->PurchaseShopItemProccese(tierId, product);
        break;
    // Nothing is sent for these types. `Redeem` then finds no acceptance, and the order stays
    // unfinished in the store.
    case PurchaseType::Non:
    case PurchaseType::VeyraPack:
        break;
    }
    co_return states;
}

bool PurchasePresenter::ProductConfirmCheck(const StoreProduct& product, PurchaseResponceState state) {
    if (state != PurchaseResponceState::Succese && state != PurchaseResponceState::Allready) {
        return false;
    }
    const Ref<PurchaserManager> purchaser = PurchaserManager::Instance();
    purchaser->ConfirmPendingPurchase(product);
    // `Allready` during the player's own purchase finishes the order but returns false. With no
    // other verdict the buyer's `Failure` is called, without a notice from here.
    return state == PurchaseResponceState::Succese || !purchaser->IsPurchasesing;
}

// Restores one product at a time and finishes each accepted order before the next is sent. The
// list is taken by value because it must outlive the caller's across the waits.
Task<bool> PurchasePresenter::iOSReStorePurchaseProduct(std::vector<StoreProduct> products) {
    bool isAnyRestored = false;
    for (const StoreProduct& product : products) {
        const PurchaseResponceState state = co_await _model->PurchaseReStoreProccese(product);
        isAnyRestored |= ProductConfirmCheck(product, state);
    }
    co_return isAnyRestored;
}

} // namespace Quor
