#include "outgame/shop/shop_pack_data.h"

#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/master_utility.h"
#include "persistence/stores/api_access_data_store.h"
#include "rules/shop_catalogue.h"

namespace Quor {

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
    if (!UserShopPack) {
        return 0;
    }
    if (!UserShopPack->AdRecoveredAt) {
        return Data->AdsenseTimes;
    }
    const int intervalMinutes = Data->AdsenseInterval * MasterUtility::GetConstInt("revive_count_hour_to_minute");
    return DateTimeUtility::GetCurrentPoint(ServerClock().Now(), *UserShopPack->AdRecoveredAt, intervalMinutes,
                                            Data->AdsenseTimes);
}

ShopPackConsumType ShopPackData::GetConsumType() const {
    using enum ShopPackConsumType;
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
