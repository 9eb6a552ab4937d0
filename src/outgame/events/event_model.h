#pragma once

#include "app/network/network_model_base.h"
#include "framework/core/initialization_guard.h"

namespace Quor {

/// The server calls of the event tab. Each is true on success.
class EventModel final : public NetworkModelBase {
public:
    void Initialize() override;

    /// False at once while another such request is under way.
    Task<bool> RequestGetEventList();
    Task<bool> PurchaseItem(Shared<Models::ShopPack> shopPack, int count, std::string receipt, std::string signature);
    Task<bool> ShopPresentItem(int presentId, int count);
    Task<bool> GachaUnlockNextBoxGachaPost(int gachaId);
    /// 0 or the result code.
    Task<int> RequestGetHomeInfo();

private:
    InitializationGuard _initializing;
    bool _isRequest = false;
};

} // namespace Quor
