#pragma once

#include "base/record.h"
#include "base/shared_list.h"
#include "base/twin_file.h"

#include <optional>
#include <string>

namespace Quor {

struct StoreOrder {
    std::string OrderId;
    std::string ProductId;
    bool IsDeferred = false;
    RECORD(OrderId, ProductId, IsDeferred)
};

/// One account's unconfirmed orders. They belong to the store, so they lie outside the game's saves and outlast them.
/// Every change is on the disk when the call returns.
class StoreOrders {
public:
    explicit StoreOrders(std::string obfuscatedAccountId);

    std::optional<StoreOrder> Find(std::string_view productId) const;
    void Place(std::string productId, bool isDeferred);
    void PayDeferred();
    void Remove(std::string_view orderId);

    std::string ReceiptOf(const StoreOrder& order) const;

private:
    TwinFile File() const;
    void Save() const;

    std::string _accountId;
    std::vector<StoreOrder> _orders;
};

} // namespace Quor
