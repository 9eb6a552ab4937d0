#include "platform/services/store_orders.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "protocol/store_receipt.h"
#include "protocol/wire/formatter.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr std::size_t OrderIdBytes = 12;
/// Of a SHA-256 in hexadecimal digits.
constexpr std::size_t DigestSize = 64;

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

/// Behind a digest, without which a wrong byte might sell another product. Files of earlier versions have none.
std::vector<StoreOrder> ReadOrders(const std::string& path) {
    std::string text = Files::ReadText(path);
    if (!text.starts_with('[')) {
        const std::string digest = text.substr(0, DigestSize);
        text.erase(0, DigestSize);
        if (Crypto::Sha256Hex(text) != digest) {
            throw Json::ParseError("the store's orders do not match their digest");
        }
    }
    return Json::Deserialize<SharedList<StoreOrder>>(std::move(text)).Items();
}

} // namespace

StoreOrders::StoreOrders(std::string obfuscatedAccountId) : _accountId(std::move(obfuscatedAccountId)) {
    for (const std::string& path : {Path(), TwinPath()}) {
        if (!Files::Exists(path)) {
            continue;
        }
        try {
            _orders = ReadOrders(path);
            return;
        } catch (const Json::ParseError&) {
            Log::Warning("The store's orders are damaged, and have been set aside.");
            Files::Move(path, path + ".damaged");
        }
    }
}

std::optional<StoreOrder> StoreOrders::Find(std::string_view productId) const {
    const auto order = std::ranges::find(_orders, productId, &StoreOrder::ProductId);
    return order != _orders.end() ? std::optional(*order) : std::nullopt;
}

void StoreOrders::Place(std::string productId, bool isDeferred) {
    _orders.push_back({.OrderId = NewOrderId(), .ProductId = std::move(productId), .IsDeferred = isDeferred});
    Save();
}

void StoreOrders::PayDeferred() {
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
    const std::string data = Json::Serialize(StorePurchaseData{order.OrderId, order.ProductId, _accountId});
    const std::string payload = Json::Serialize(SignedPayload{data, StoreSignatureOf(data)});
    return Json::Serialize(Receipt{.TransactionId = order.OrderId, .Payload = payload});
}

std::string StoreOrders::Path() const {
    return DataFolder() + "/stand_in_store/" + _accountId + ".json";
}

std::string StoreOrders::TwinPath() const {
    return Path() + ".copy";
}

void StoreOrders::Save() const {
    if (_orders.empty()) {
        Files::Delete(TwinPath());
        Files::Delete(Path());
        return;
    }
    const std::string json = Json::Serialize(SharedList<StoreOrder>(_orders));
    for (const std::string& path : {Path(), TwinPath()}) {
        Files::Write(path, Crypto::Sha256Hex(json) + json);
    }
}

} // namespace Quor
