#pragma once

#include "app/network/network_model_base.h"
#include "platform/services/store.h"
#include "protocol/store_receipt.h"

namespace Quor {

/// Hands the store's receipts to the server, and the goods of its replies to the data stores.
class PurchaseModel final : public NetworkModelBase {
public:
    static constexpr const char* Currency = "JPY";

    /// The server's verdicts. There are none when the tier is unknown or the call has failed.
    using States = RecordList<Models::PurchaseState>;

    Task<States> PurchaseShopItemProccese(int tierId, StoreProduct product);
    Task<States> ShopPurchaseDailyPackProccese(int tierId, StoreProduct product);
    Task<States> SeasonPurchaseBattlePassPostProccese(int tierId, StoreProduct product);
    Task<States> CharacterPurchaseVeyraProccese(int tierId, StoreProduct product);
    Task<States> PurchaseGachaPlayProccese(int tierId, StoreProduct product);
    Task<PurchaseResponceState> PurchaseReStoreProccese(StoreProduct product);

    /// 0 when store purchases are stopped for this player. A failed call gives its result code, which is never 0.
    Task<int> RequestGetAvailablePurchase();
    Task<bool> RequestBirthData(int year, int month, int day);
    /// The agents with what they wear, which the reply to an agent's purchase leaves out.
    Task<> FetchVeyras();

    /// The store has answered, with a product or a failure.
    bool IsPurchased = false;

private:
    /// Adds the receipt and the price to the request, and applies what every paid reply has. Null on failure.
    template <class Reply, class Request>
    Task<Shared<Reply>> Pay(Server::Endpoint<Reply, Request> endpoint, std::type_identity_t<Request> request,
                            int tierId, StoreProduct product);
    /// The replies for a pass and for an agent have no room for the items of a purchase bonus.
    Task<> FetchItems();
};

} // namespace Quor
