#pragma once

#include "framework/core/initialization_guard.h"
#include "framework/core/presenter_base.h"
#include "persistence/stores/data_store.h"
#include "protocol/store_receipt.h"
#include "purchases/purchase_callbacks.h"
#include "purchases/store_goods.h"

namespace Quor {

class PurchaseModel;

/// Takes each product that the store delivers to the server, and finishes its order if the server accepts it. Every
/// scene that sells for money holds one; screens buy through `PurchaserManager`.
class PurchasePresenter final : public Kestrel::PresenterBase {
public:
    /// A delivered product, and whom to tell what became of it.
    struct Delivery {
        StoreProduct Product;
        OnCallbackSuccessEvent Success;
        OnCallbackFailureEvent Failure;
    };

    void Initialize() override;

    /// Blocks the screen and the back key until `Purchased`.
    Task<> WaitForPurchased();
    void Purchased();

    /// The player's own purchase goes at once. Orders that are delivered again wait for one another.
    void PurchaseTask(Delivery delivery);
    void ResetTask();

    /// True when the server's restore confirmed at least one of them.
    Task<bool> iOSReStorePurchaseProduct(std::vector<StoreProduct> products);

    /// Finishes the order if the verdict allows it. True when that counts as a success: an order that had been granted
    /// before is none for a player who has just asked to buy.
    static bool ProductConfirmCheck(const StoreProduct& product, PurchaseResponceState state);

private:
    struct Verdict {
        bool IsSuccess = false;
        bool IsOldReceipt = false;
        /// The server has answered, but neither accepts the receipt nor says why. The order comes again.
        bool IsUnexplained = false;
    };

    Task<> PurchaseProductTask(Delivery delivery);
    Task<> PurchaseProduct(Delivery delivery);
    Task<> PurchaseProductAsync(Delivery delivery);
    Task<Verdict> Redeem(StoreProduct product);
    Task<RecordList<Models::PurchaseState>> SendReceipt(StoreProduct product);

    Ref<PurchaseModel> _model;
    FIELDS(_model)

    InitializationGuard _initialization;
    /// The queued tasks, and how many of them have not finished.
    std::vector<Task<>> _taskList;
    int _taskCount = 0;
};

} // namespace Quor
