/*
 * Plays the part of a phone's store on top of an order file. A purchase asks the player through a
 * sheet, records the order in the background, reads it back and hands it to the listener. The
 * order stays in the file until the listener answers `Complete` or confirms it later. Set-up runs
 * the same delivery over the orders that are left, so an interrupted purchase comes up again
 * there. The store keeps no order in memory: each operation opens the file anew.
 */
#include "platform/services/store.h"

#include "base/files.h"
#include "engine/assets/templates.h"
#include "engine/async/background.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "platform/services/reachability.h"
#include "platform/services/stand_in.h"
#include "platform/services/store_orders.h"

#include <algorithm>

namespace Quor {

/// What is shown in place of the store's payment sheet.
class StandInStoreSheet final : public Component {
public:
    enum class Choice { Buy, PayLater, Cancel, Decline };

    static Task<Choice> Ask(StoreProduct product) {
        const Ref<Node> node = Templates::Spawn("ui/stand_in_store");
        // A scene change would otherwise take the sheet away while the purchase still waits for
        // its answer.
        node->KeepAcrossScenes();
        const Ref<StandInStoreSheet> sheet = node->GetComponent<StandInStoreSheet>();
        sheet->_productText->SetText(product.LocalizedTitle);
        sheet->_productIdText->SetText(product.StoreSpecificId);
        sheet->_productPriceText->SetText(product.LocalizedPriceString);
        const Choice choice = co_await sheet->Answer();
        node->Destroy();
        co_return choice;
    }

private:
    Task<Choice> Answer() {
        // Each handler keeps its own copy of the promise, because this function has returned by
        // the time a button is pressed.
        const Promise<Choice> answer;
        const auto offer = [&](Ref<Button> button, Choice choice) {
            button->OnClick().Subscribe(this, [answer, choice] { answer.SetResult(choice); });
        };
        offer(_storeBuyButton, Choice::Buy);
        offer(_storePayLaterButton, Choice::PayLater);
        offer(_storeCancelButton, Choice::Cancel);
        offer(_storeDeclineButton, Choice::Decline);
        return answer.GetTask();
    }

    Ref<Text> _productText;
    Ref<Text> _productIdText;
    Ref<Text> _productPriceText;
    Ref<Button> _storeBuyButton;
    Ref<Button> _storePayLaterButton;
    Ref<Button> _storeCancelButton;
    Ref<Button> _storeDeclineButton;
    FIELDS(_productText, _productIdText, _productPriceText, _storeBuyButton, _storePayLaterButton, _storeCancelButton,
           _storeDeclineButton)
};

REGISTER_COMPONENT(StandInStoreSheet);

namespace {

/// Gives the reason if no order was placed.
Task<std::optional<PurchaseFailureReason>> TakeOrder(StoreProduct product, std::string accountId) {
    using enum StandInStoreSheet::Choice;
    const auto choice = co_await StandInStoreSheet::Ask(product);
    // `PayLater` is no failure: it places an order too, marked as deferred.
    if (choice == Cancel || choice == Decline) {
        co_return choice == Cancel ? PurchaseFailureReason::UserCancelled : PurchaseFailureReason::PaymentDeclined;
    }
    try {
        // Opening the orders reads the file and `Place` writes it, so both happen in the
        // background, on copies of the ids. A file error comes back through the wait and becomes
        // an ordinary failure, so the listener still gets an answer.
        co_await RunInBackground([accountId, productId = product.StoreSpecificId, isDeferred = choice == PayLater] {
            StoreOrders(accountId).Place(productId, isDeferred);
        });
    } catch (const FileError&) {
        Log::CurrentException("the stand-in store");
        co_return PurchaseFailureReason::Unknown;
    }
    co_return std::nullopt;
}

} // namespace

Store::Store(StoreListener* listener, StoreConfiguration configuration)
    : _listener(listener), _configuration(std::move(configuration)) {}

Task<> Store::Initialize() {
    co_await NextFrame();
    // The listener owns the store and may have dropped it during that frame. It must not be called
    // after that.
    if (IsDestroyed()) {
        co_return;
    }
    if (!Reachability::IsReachable) {
        _listener->OnInitializeFailed(InitializationFailureReason::PurchasingUnavailable);
        co_return;
    }
    // This comes before the listener is told, so that neither the products it reads nor the orders
    // delivered below are still marked as deferred.
    StoreOrders(_configuration.ObfuscatedAccountId).PayDeferred();
    _listener->OnInitialized(this);
    // The loop runs over a snapshot, so an order that `Deliver` removes does not disturb it.
    for (const StoreProduct& product : Products()) {
        if (product.HasReceipt()) {
            Deliver(product);
        }
    }
}

std::vector<StoreProduct> Store::Products() const {
    std::vector<StoreProduct> products;
    for (const StoreProduct& product : _configuration.Products) {
        products.push_back(WithOrder(product));
    }
    return products;
}

// The result points into the store's configuration, so it lasts no longer than the store. It
// carries no order; `WithOrder` adds that to a copy.
const StoreProduct* Store::WithId(std::string_view id) const {
    const auto product = std::ranges::find(_configuration.Products, id, &StoreProduct::Id);
    return product != _configuration.Products.end() ? &*product : nullptr;
}

Task<> Store::InitiatePurchase(std::string productId) {
    co_await NextFrame();
    const StoreProduct* known = WithId(productId);
    // An unknown id becomes a product without a store id. It then fails as `ProductUnavailable`,
    // and the listener still learns which id was asked for.
    const StoreProduct product = known ? *known : StoreProduct{.Id = productId};
    std::optional<PurchaseFailureReason> failure;
    if (!product.AvailableToPurchase()) {
        failure = PurchaseFailureReason::ProductUnavailable;
    } else if (!WithOrder(product).HasReceipt()) {
        // With an unconfirmed order this is skipped, `failure` stays empty, and the old order is
        // delivered below.
        failure = co_await TakeOrder(product, _configuration.ObfuscatedAccountId);
    }
    if (IsDestroyed()) {
        co_return;
    }
    if (failure) {
        _listener->OnPurchaseFailed(product, *failure);
    } else {
        // `product` was copied before the order was placed, so the order is looked up again.
        Deliver(WithOrder(product));
    }
}

// The order is found by its transaction id, so the product must be one that has been through
// `WithOrder`.
void Store::ConfirmPendingPurchase(const StoreProduct& product) {
    StoreOrders(_configuration.ObfuscatedAccountId).Remove(product.TransactionId);
}

// Without an order the product comes back unchanged. `HasReceipt` then tells the two cases apart.
StoreProduct Store::WithOrder(StoreProduct product) const {
    const StoreOrders orders(_configuration.ObfuscatedAccountId);
    if (const auto order = orders.Find(product.StoreSpecificId)) {
        product.TransactionId = order->OrderId;
        product.Receipt = orders.ReceiptOf(*order);
        product.IsDeferred = order->IsDeferred;
    }
    return product;
}

void Store::Deliver(const StoreProduct& product) {
    // A deferred order goes to the listener as well, with its mark set, and the answer decides
    // whether it stays on file.
    if (product.IsDeferred) {
        StandIn::Announce("Payment pending. It clears when you next enter the home screen.");
    }
    if (_listener->ProcessPurchase(product) == PurchaseProcessingResult::Complete) {
        ConfirmPendingPurchase(product);
    }
}

} // namespace Quor
