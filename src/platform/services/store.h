#pragma once

#include "engine/engine.h"

#include <string>
#include <vector>

namespace Quor {

enum class ProductType { Consumable, NonConsumable, Subscription };
enum class PurchaseProcessingResult { Complete, Pending };
enum class InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable };

enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown,
};

/// Something that the store sells, with its unfinished order if it has one.
struct StoreProduct {
    /// The game's name for it.
    std::string Id;
    /// The store's. Without one it is not on sale.
    std::string StoreSpecificId;
    ProductType Type = ProductType::Consumable;
    std::string LocalizedTitle;
    std::string LocalizedPriceString;

    std::string TransactionId;
    /// JSON. Its "Payload" is a text of JSON, whose "json" and "signature" are for the game's server.
    std::string Receipt;
    /// Ordered, but not paid yet.
    bool IsDeferred = false;

    bool AvailableToPurchase() const { return !StoreSpecificId.empty(); }
    bool HasReceipt() const { return !Receipt.empty(); }
};

struct StoreConfiguration {
    /// A real store knows titles and prices. The stand-in has to be told.
    std::vector<StoreProduct> Products;
    std::string ObfuscatedAccountId;
};

class Store;

/// Hears the store's answers.
class StoreListener {
public:
    virtual void OnInitialized(Ref<Store> store) = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
    /// An order that is answered `Pending` comes again after every set-up, until it is confirmed.
    virtual PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) = 0;

protected:
    ~StoreListener() = default;
};

/// Stands in for the phone's store: a sheet that takes no money. It never answers before the call has returned.
class Store final : public Object {
public:
    /// The listener owns the store.
    Store(StoreListener* listener, StoreConfiguration configuration);

    /// Fails while the device is offline. Otherwise it goes on to deliver the unconfirmed orders, all paid by now.
    Task<> Initialize();

    std::vector<StoreProduct> Products() const;
    /// Null for an unknown id.
    const StoreProduct* WithId(std::string_view id) const;

    /// Shows the sheet, unless the product has an unconfirmed order: that is delivered instead of charging again.
    Task<> InitiatePurchase(std::string productId);
    void ConfirmPendingPurchase(const StoreProduct& product);

private:
    StoreProduct WithOrder(StoreProduct product) const;
    void Deliver(const StoreProduct& product);

    StoreListener* _listener;
    StoreConfiguration _configuration;
};

} // namespace Quor
