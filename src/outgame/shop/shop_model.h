#pragma once

#include "app/network/network_model_base.h"
#include "framework/core/initialization_guard.h"

namespace Quor {

/// The server calls of the shop tab, and its way to the store.
class ShopModel final : public NetworkModelBase {
public:
    void Initialize() override;

    /// True when a new catalogue was stored. False at once while an earlier request is under way.
    Task<bool> RequestGetShopList();
    Task<bool> PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt, std::string signature,
                            bool isSkipAd);

    /// Buys the pack's tier in the store, or says that purchases are stopped.
    static Task<bool> PurchaseInStore(Shared<Models::ShopPack> shopPack);

    /// Offers an advertisement pass until it is bought (true) or declined.
    Task<bool> ShowPurchaseSkipAdPassDialog(Shared<Models::ShopPack> shopPack);
    Task<bool> PurchaseAdSkip(Shared<Models::ShopPack> shopPack);

private:
    InitializationGuard _initializing;
    bool _isLoading = false;
};

} // namespace Quor
