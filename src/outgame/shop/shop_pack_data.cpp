/*
 * Joins a pack with the player's record of it and derives the way of payment and the advertisement
 * views left. Both results are kept in fields, so they can grow old until Initialize runs again,
 * whereas the purchase limit is worked out at each call.
 */
#include "outgame/shop/shop_pack_data.h"

#include "framework/utility/utility.h"
#include "rules/shop_catalogue.h"

namespace Quor {

// The pointer is copied, not moved, because the second argument reads the pack through it.
ShopPackData::ShopPackData(Shared<Models::ShopPack> shopPack)
    : ShopPackData(shopPack, ShopCatalogue::RecordOf(*shopPack)) {}

ShopPackData::ShopPackData(Shared<Models::ShopPack> shopPack, Shared<Models::UserShopPack> userShopPack)
    : Data(std::move(shopPack)), UserShopPack(std::move(userShopPack)) {
    Initialize();
}

void ShopPackData::Initialize() {
    ADCount = CulcCurrentADCount();
    ConsumType = GetConsumType();
}

bool ShopPackData::IsLimitPurchase() const {
    return ShopCatalogue::IsLimitReached(*Data, UserShopPack);
}

int ShopPackData::CulcCurrentADCount() const {
    // Without a record the count is 0, which makes IsAdView false even for an AD pack.
    return UserShopPack
               ? ShopCatalogue::AdViewsLeft(Data->AdsenseTimes, Data->AdsenseInterval, UserShopPack->AdRecoveredAt)
               : 0;
}

ShopPackConsumType ShopPackData::GetConsumType() const {
    using enum ShopPackConsumType;
    // The order of the tests decides: a pack with 3 advertisement views and tier 5 is AD, not
    // Purchase.
    if (Data->AdsenseTimes > 0) {
        return AD;
    }
    if (Data->TierId > 0) {
        return Purchase;
    }
    if (Utility::IsCurrencyCrystal(Data->PaymentItemId1)) {
        return Stone;
    }
    return Utility::IsCurrencyGold(Data->PaymentItemId1) ? Gold : Other;
}

} // namespace Quor
