/*
 * Keeps one account's orders as a JSON list behind a digest, and builds the signed receipts for
 * them. The constructor loads the list, and each change alters it in memory and then rewrites the
 * file. An object does not notice what another one saves for the same account, so it should be
 * used briefly and not kept.
 */
#include "platform/services/store_orders.h"

#include "base/crypto.h"
#include "base/files.h"
#include "protocol/store_receipt.h"
#include "protocol/wire/formatter.h"

#include <algorithm>

namespace Quor {
namespace {

// Twelve bytes give 24 hexadecimal digits after the prefix.
constexpr std::size_t OrderIdBytes = 12;

// `JsonKeys` gives the names in the order of the `RECORD` list, so the two must change together.
struct SignedPayload {
    std::string PurchaseData;
    std::string Signature;
    RECORD(PurchaseData, Signature)
    static constexpr std::string_view JsonKeys = "json, signature";
};

struct Receipt {
    std::string Store = "StandIn";
    std::string TransactionId;
    std::string Payload;
    RECORD(Store, TransactionId, Payload)
    static constexpr std::string_view JsonKeys = "Store, TransactionID, Payload";
};

/// Not from the engine's chance: a run with the same seed would repeat the id, and its order would count as granted.
std::string NewOrderId() {
    return "STAND-IN." + ToHex(Crypto::SecureRandom(OrderIdBytes));
}

/// Files of earlier versions begin with the list. Without a digest a wrong byte might sell another product.
bool HasDigest(ByteView file) {
    return !AsText(file).starts_with('[');
}

} // namespace

StoreOrders::StoreOrders(std::string obfuscatedAccountId) : _accountId(std::move(obfuscatedAccountId)) {
    File().Read([&](ByteView file) {
        const ByteView json = HasDigest(file) ? CheckDigest(file, DigestPlace::Front) : file;
        _orders = Json::Deserialize<SharedList<StoreOrder>>(std::string(AsText(json))).Items();
        return HasDigest(file);
    });
}

std::optional<StoreOrder> StoreOrders::Find(std::string_view productId) const {
    // The first match is returned as a copy, which later changes to the list do not touch.
    const auto order = std::ranges::find(_orders, productId, &StoreOrder::ProductId);
    return order != _orders.end() ? std::optional(*order) : std::nullopt;
}

void StoreOrders::Place(std::string productId, bool isDeferred) {
    _orders.push_back({.OrderId = NewOrderId(), .ProductId = std::move(productId), .IsDeferred = isDeferred});
    Save();
}

void StoreOrders::PayDeferred() {
    // Set-up calls this every time, so the file is left alone when nothing is deferred.
    if (std::ranges::none_of(_orders, &StoreOrder::IsDeferred)) {
        return;
    }
    for (StoreOrder& order : _orders) {
        order.IsDeferred = false;
    }
    Save();
}

void StoreOrders::Remove(std::string_view orderId) {
    std::erase_if(_orders, [&](const StoreOrder& order) { return order.OrderId == orderId; });
    Save();
}

std::string StoreOrders::ReceiptOf(const StoreOrder& order) const {
    // The receipt is JSON within JSON: the purchase data is a string in the payload, and the
    // payload a string in the receipt. The signature is made from the exact text of `data`, so
    // that same text must go into the payload and not a second serialization.
    const std::string data = Json::Serialize(StorePurchaseData{order.OrderId, order.ProductId, _accountId});
    const std::string payload = Json::Serialize(SignedPayload{data, StoreSignatureOf(data)});
    return Json::Serialize(Receipt{.TransactionId = order.OrderId, .Payload = payload});
}

TwinFile StoreOrders::File() const {
    // For the account "abc" this is "stand_in_store/abc.json" in the data folder.
    return {DataFolder() + "/stand_in_store/" + _accountId + ".json", ".copy", DataFolder() + "/damaged"};
}

void StoreOrders::Save() const {
    // An account without orders has no file, rather than one with an empty list.
    if (_orders.empty()) {
        File().Delete();
    } else {
        File().Write(AddDigest(AsBytes(Json::Serialize(SharedList<StoreOrder>(_orders))), DigestPlace::Front));
    }
}

} // namespace Quor
