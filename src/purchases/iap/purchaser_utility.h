#pragma once

#include "framework/core/view_base.h"
#include "purchases/purchaser_manager.h"

namespace Quor::QuorIAP {

/// What became of one purchase. The first two let its order be finished; the names of the others are part of text keys.
enum class PurchaseProcessState {
    SuccessBuy = 1,
    AllreadyBought,
    OutsideSales,
    LimitBuy,
    InvalidProductionID,
    ReceiptOtherUser,
    BuyRestriction,
};

/// Entry points to the store for a scene that judges purchases itself, without a `PurchasePresenter`.
class PurchaserUtility final : public Component {
public:
    static void PurchaserManagerInitialize() { PurchaserManager::Instance()->Initialize(); }
    static void AnalysisReceipt(const StoreProduct& product, NullableText& receipt, NullableText& signature);

    static void RunPurchaseAtGooglePlay() { IsBusyRestoreProcess = true; }
    /// Finishes the order of a product that was granted, or says why it was refused.
    static Task<> AfterRunPurchaseAtStore(PurchaseProcessState state, StoreProduct product);
    /// Says whether an order has been finished since the last such notice.
    static Task<> ShowNotifyRestoreDialog();

    static inline bool IsBusyRestoreProcess = false;
    static inline bool IsNotifyRestored = false;

private:
    void OnCreate() override { IsBusyRestoreProcess = IsNotifyRestored = false; }
};

/// How one of the store's products is shown.
struct PurchaserData {
    std::string ProductID;
    int PlatformID = 0;
    std::string ImageID;
    std::string TitleText;
    std::string DescriptionText;
    std::string CountText;
    int PlusCount = 0;
    std::string LocalizedPriceString;
    bool IsSetup = false;

    /// An empty price keeps the earlier one, but counts as not set up.
    void Setup(std::string localizedPriceString);
};

/// Greys a product out.
class PurchaseView final : public Kestrel::ViewBase<> {
public:
    void SetActiveGrayScale(bool isActive);

    OptionalRef<Node> GrayScaleObject;

private:
    FIELDS(GrayScaleObject)
};

} // namespace Quor::QuorIAP
