#pragma once

#include "base/nullable_text.h"
#include "base/ordered_map.h"
#include "engine/reactive/stream.h"
#include "framework/core/singleton.h"
#include "persistence/stores/data_store.h"
#include "protocol/schema/tiers.h"
#include "purchases/purchase_callbacks.h"

#include <set>

namespace Quor {

class PurchasePresenter;

/// The gateway to the platform's store, which sells one product for each row of `Tiers`. It grants nothing itself: an
/// order stays unfinished in the store until the server has accepted its receipt.
class PurchaserManager final : public Singleton<PurchaserManager>, public StoreListener {
public:
    enum class State { NonInit, Initializing, Suceess, Failure };

    /// Why a purchase did not reach the store. `None` is also what the birth date and the monthly limit stop it with.
    enum class BuyFailureResult {
        None,
        NonInit,
        Initializing,
        UnkownItem,
        NonReceiveMessage,
        NonNetwork,
        NonSupport,
        CannotMakePayments,
        Unkown,
    };

    /// A purchase ends in exactly one of these.
    struct Callbacks {
        OnCallbackSuccessEvent Success;
        OnCallbackFailureEvent Failure;
        /// May be left out.
        Delegate<BuyFailureResult> BuyFailure;
    };

    /// What the server needs of a store's receipt. A part that the receipt lacks is null.
    struct ReceiptParts {
        NullableText Receipt = "";
        NullableText Signature = "";
    };

    /// Sets the store up anew, which then delivers the unfinished orders again.
    void Initialize();
    bool IsInitialized() const { return static_cast<bool>(_storeController); }
    static bool IsCanMakePayments() { return true; }

    /// The whole purchase: birth date, monthly limit, the store's sheet and the server. True when the goods have been
    /// granted and the data stores hold them. On false there is nothing left to tell the player.
    Task<bool> BuyProductID(MasterData::Tier tier);
    /// Finishes when the store has been asked; the outcome comes through the callbacks.
    Task<BuyFailureResult> BuyProductID(MasterData::Tier tier, Callbacks callbacks);
    /// These two ask for no birth date and check no limit.
    BuyFailureResult BuyProductID(int tierId, const Callbacks& callbacks);
    BuyFailureResult BuyProductID(const std::string& id, const Callbacks& callbacks);
    static bool IsBuyFailureResultFailedFlag(BuyFailureResult result);

    /// Forgets the purchases that were under way.
    void ResetTask();
    /// After a store failure other than a cancel, for the rest of the run.
    bool IsFailed() const { return _isFailed; }

    // Unfinished orders

    std::vector<StoreProduct> GetPendingProducts() const;
    void UpdatePendingProduct(const StoreProduct& product, PurchaseProcessingResult result);
    /// Finishes an order that the server has accepted. False while the store is not set up.
    bool ConfirmPendingPurchase(const StoreProduct& product);
    BuyFailureResult RestorePurchases(const OnCallbackRestoreEvent& callbackRestore) const;
    /// Sends the unfinished orders to the server's restore. True when it confirmed any.
    Task<bool> RestoreIfneeded();

    static ReceiptParts AnalysisReceipt(const StoreProduct& product);
    static NullableText GetOrderId(const std::string& receipt);

    // Dialogs

    /// Whether the server has the store open. Otherwise it says that purchases are stopped.
    static Task<bool> CheckAvailablePurchase();
    /// True when a date of birth is registered afterwards.
    Task<bool> ShowBirthDataDialog();
    /// True when the player may spend so many more yen this month. Otherwise it says how many are left.
    Task<bool> ShowAgePurchaseLimit(int price);
    static Task<> ShowFailed();
    static Task<> ShowPurchaseStopDialog();
    /// Tells, once, of all the goods that `Restored` has announced.
    Task<> ShowRestored();
    /// Shows the purchase bonus that the latest purchase has paid, if any, and only once.
    Task<> ShowPurchaseBonusCampaignDialog();

    // The store's answers

    void OnInitialized(Ref<Store> store) override;
    void OnInitializeFailed(InitializationFailureReason reason) override;
    PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override;
    void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override;

    // What screens follow

    /// True while the store has a purchase in hand, and the screen must not take taps.
    Property<bool> IsStoreBusy;
    /// An unfinished order's goods have come. The home tab finds the moment for `ShowRestored`.
    Subject<> Restored;

    State CurrentState = State::NonInit;
    /// A set-up has ended, well or badly.
    bool IsInitializeProcess = false;
    /// A purchase that the player started is under way, as opposed to an order that is delivered again.
    bool IsPurchasesing = false;
    /// The server has refused a receipt for a limit.
    bool Purchaselimit = false;
    std::vector<StoreProduct> StorePurchaserInitializedList;

private:
    /// Empty in a scene that sells nothing.
    Ref<PurchasePresenter> Presenter();
    Task<> SetUpStore();
    BuyFailureResult WhyNotOnSale(const std::string& id, const Callbacks& callbacks) const;
    void HandOver(const StoreProduct& product);
    /// For what is ordered and to be paid later.
    int YenOwed() const;
    void Fail(const StoreProduct& product, PurchaseFailureReason reason);
    Task<> ShowStoreFailure(StoreProduct product, PurchaseFailureReason reason);

    Owned<Store> _store;
    /// The store, once it has been set up.
    Ref<Store> _storeController;
    Ref<PurchasePresenter> _presenter;
    /// Those of the purchase in flight, or else the restore notice.
    Callbacks _callbacks;
    /// By transaction id.
    OrderedMap<std::string, StoreProduct> _pendingProduct;
    /// The home's list as it stood before the latest purchase.
    RecordList<Models::UserPurchaseBonusCampaign> _userHavePurchaseBonusCampaign;
    bool _isFailed = false;
    /// Those that `Restored` has announced, by transaction id.
    std::set<std::string> _announcedOrders;
    /// The names of what `Restored` has announced and the player has not read yet.
    std::vector<std::string> _restoredGoods;
};

} // namespace Quor
