#include "outgame/gacha/treasure_box_data.h"

#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/master_utility.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/gacha_price.h"

namespace Quor {
namespace {

/// It serves for the seconds of a minute too.
int MinutesPerHour() {
    return MasterUtility::GetConstInt("revive_count_hour_to_minute");
}

} // namespace

TreasureBoxData::TreasureBoxData(Shared<Models::Gacha> gacha) : Data(std::move(gacha)) {
    if (!Data) {
        return;
    }
    UserGacha = GetUserGacha(Data->Id);
    ADCount = CountFreePlays();
    const auto held = GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(Data->PayItemId1);
    const GachaPrice price = GachaPrice::Of(*Data, held ? held->ItemCount : 0);
    PayItemId = price.ItemId;
    PayItemNum = price.Quantity;
}

Shared<Models::UserGacha> TreasureBoxData::GetUserGacha(int gachaId) {
    return GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->UserGachas.Find(
        [gachaId](const auto& record) { return record->GachaId == gachaId; });
}

TreasureBoxConsumType TreasureBoxData::GetConsumType(bool isUseAd) const {
    if (isUseAd && IsExistsAd()) {
        return TreasureBoxConsumType::AD;
    }
    return Utility::IsCurrencyCrystal(PayItemId) ? TreasureBoxConsumType::Normal : TreasureBoxConsumType::Item;
}

bool TreasureBoxData::IsFirstGacha() const {
    return UserGacha && UserGacha->GachaId == static_cast<int>(TreasureBoxGachaID::FirstGacha);
}

bool TreasureBoxData::IsRecovering() const {
    return UserGacha && UserGacha->AdRecoveredAt && Data->AdsenseTimes > 0 && ADCount != Data->AdsenseTimes;
}

int TreasureBoxData::CountFreePlays() const {
    if (!UserGacha) {
        return 0;
    }
    if (!UserGacha->AdRecoveredAt) {
        return Data->AdsenseTimes;
    }
    return DateTimeUtility::GetCurrentPoint(ServerClock().Now(), *UserGacha->AdRecoveredAt,
                                            Data->AdsenseInterval * MinutesPerHour(), Data->AdsenseTimes);
}

TimeSpan TreasureBoxData::TimeToNextFreePlay() const {
    return DateTimeUtility::GetRecoveryTime(ServerClock().Now(), UserGacha->AdRecoveredAt.value(),
                                            Data->AdsenseInterval * MinutesPerHour() * MinutesPerHour(),
                                            Data->AdsenseTimes);
}

} // namespace Quor
