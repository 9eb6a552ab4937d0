/*
 * Turns a gacha record and the player's own record of it into one offer, with its price and free
 * plays fixed at construction. With a null record the constructor stops early and the fields keep
 * their defaults.
 */
#include "outgame/gacha/treasure_box_data.h"

#include "framework/utility/utility.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/gacha_price.h"
#include "rules/shop_catalogue.h"

namespace Quor {

TreasureBoxData::TreasureBoxData(Shared<Models::Gacha> gacha) : Data(std::move(gacha)) {
    if (!Data) {
        return;
    }
    UserGacha = GetUserGacha(Data->Id);
    ADCount = CountFreePlays();
    const auto held = GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(Data->PayItemId1);
    // The price depends on how many of the first pay item the player holds; no inventory record
    // counts as 0.
    const GachaPrice price = GachaPrice::Of(*Data, held ? held->ItemCount : 0);
    PayItemId = price.ItemId;
    PayItemNum = price.Quantity;
}

Shared<Models::UserGacha> TreasureBoxData::GetUserGacha(int gachaId) {
    return GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->UserGachas.Find(
        [gachaId](const auto& record) { return record->GachaId == gachaId; });
}

TreasureBoxConsumType TreasureBoxData::GetConsumType(bool isUseAd) const {
    // Uses the stored `ADCount`: with 2 left an advertisement play is free, with 0 it falls
    // through to the item price.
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
    // Without a player record there are no free plays, whatever the offer allows.
    return UserGacha ? ShopCatalogue::AdViewsLeft(Data->AdsenseTimes, Data->AdsenseInterval, UserGacha->AdRecoveredAt)
                     : 0;
}

TimeSpan TreasureBoxData::TimeToNextFreePlay() const {
    // Call it only when `UserGacha` and its recovery time exist, as `IsRecovering` checks.
    return ShopCatalogue::TimeToNextAdView(Data->AdsenseTimes, Data->AdsenseInterval, UserGacha->AdRecoveredAt.value());
}

} // namespace Quor
