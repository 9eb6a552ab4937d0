#pragma once

#include "protocol/models/fwd.h"
#include "protocol/models/shop_catalog.h"

namespace Quor {

enum class ShopPackConsumType { Purchase, Stone, Gold, AD, Other };

/// A pack with the player's record of it: how it is paid, and how many advertisement views were left when it was made.
class ShopPackData {
public:
    /// Takes the record from the stored catalogue.
    explicit ShopPackData(Shared<Models::ShopPack> shopPack);
    ShopPackData(Shared<Models::ShopPack> shopPack, Shared<Models::UserShopPack> userShopPack);

    /// Brings the count up to date.
    void Initialize();

    bool IsAdView() const { return ConsumType == ShopPackConsumType::AD && ADCount > 0; }
    bool IsLimitPurchase() const;

    Shared<Models::ShopPack> Data;
    /// Null when the server sent none.
    Shared<Models::UserShopPack> UserShopPack;
    int ADCount = 0;
    ShopPackConsumType ConsumType = ShopPackConsumType::Other;

private:
    int CulcCurrentADCount() const;
    ShopPackConsumType GetConsumType() const;
};

} // namespace Quor
