#pragma once

#include "framework/core/singleton.h"
#include "protocol/schema/tiers.h"

namespace Quor {

/// Buys from the platform's store.
// TODO(purchases): the store, the age check and the notices. Until then every purchase fails.
class PurchaserManager final : public Singleton<PurchaserManager> {
public:
    void Initialize() {}
    /// Forgets the purchases that were under way.
    void ResetTask() {}
    bool IsFailed() const { return false; }
    Task<> ShowFailed() { return {}; }

    /// Finishes when the store has answered and the server has granted the product; false if either refused.
    Task<bool> BuyProductID(MasterData::Tier tier) { co_return false; }

    /// Says that store purchases are stopped.
    static Task<> ShowPurchaseStopDialog();
    /// True when a date of birth is registered afterwards.
    Task<bool> ShowBirthDataDialog() { co_return false; }
    Task<> ShowPurchaseBonusCampaignDialog() { return {}; }
};

} // namespace Quor
