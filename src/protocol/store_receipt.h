#pragma once

#include "base/record.h"

#include <cstdint>
#include <string>

namespace Quor {

/// The server's verdict on one receipt.
enum class PurchaseResponceState { Non = 0, Succese = 1, Allready = 2, Failed = 3, OldReceipt = 5 };

/// What the store says of one order. As JSON, it is the "receipt" of every request that pays with money.
struct StorePurchaseData {
    std::string OrderId;
    /// A tier's `AndProductId`.
    std::string ProductId;
    std::string ObfuscatedAccountId;
    RECORD(OrderId, ProductId, ObfuscatedAccountId)
    static constexpr std::string_view JsonKeys = "orderId, productId, obfuscatedAccountId";
};

/// A plain digest: it shows that a receipt was damaged, but anyone can forge it.
std::string StoreSignatureOf(std::string_view receipt);

/// The name under which the store knows a player.
std::string ObfuscatedAccountIdOf(std::int64_t userId);

} // namespace Quor
