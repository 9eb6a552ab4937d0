/*
 * Shows one gold pack as a tile and, for an advertisement pack, keeps its views and recovery time
 * up to date. Initialize may be called again for another pack: it replaces the data, listeners and
 * timer. On each tick CountDown refreshes the shared ShopPackData; a gained view redraws the tile
 * and may ask the shop to update, otherwise the time text alone changes.
 */
#include "outgame/shop/gold/gold_shop_list_item_view.h"

#include "engine/reactive/streams.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/shop_presenter.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "rules/growth_utility.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(GoldShopListItemView);

void GoldShopListItemView::Initialize(Shared<ShopPackData> shopPackData) {
    _shopPackData = shopPackData;
    _buyButton->RemoveAllListeners();
    const Models::ShopPack& pack = *shopPackData->Data;
    const MasterData::ShopItem gold = MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey);
    _goldValueText->SetText(std::to_string(GrowthUtility::GetShopItemValue(gold, gold.ItemQuantity())));
    ShowIcon(_itemIcon, pack.IconImage);
    ShowIcon(_priceItemIcon, MasterUtility::GetItem(pack.PaymentItemId1).PurchaseIcon());
    SetPriceText();
    ShowAdViews();

    // Disposed whatever the new pack is, so that a tile turned from an advertisement to crystals
    // stops ticking and one set twice has a single timer.
    _countdown.Dispose();
    if (IsConsumType(ShopPackConsumType::AD)) {
        _countdown = Streams::IntervalUnscaled(_updateIntervalTime).Subscribe(this, [this] { CountDown(); });
    }
}

void GoldShopListItemView::SetPriceText() {
    _priceText->SetText(ShopCatalogue::CurrencyPriceText(*_shopPackData->Data));
}

Stream<> GoldShopListItemView::OnClickBuyButton() const {
    // The filter runs at each click, not at subscription, so it follows the view count as the
    // countdown changes it.
    return _buyButton->OnClick().Filter([this] { return IsAdView() || IsConsumType(ShopPackConsumType::Stone); });
}

void GoldShopListItemView::ShowAdViews() {
    const bool isAd = IsConsumType(ShopPackConsumType::AD);
    const bool isUsedUp = isAd && !IsAdView();
    _consumeItemRoot->SetActive(!isAd);
    _adObjectRoot->SetActive(isAd);
    _adCountRoot->SetActive(IsAdView());
    _adCountText->SetText(std::to_string(_shopPackData->ADCount));
    _adEnableObject->SetActive(isUsedUp);
    _buyButton->Interactable = !isUsedUp;
    ShowAdCaption(_adIconObject, _adText, TextManager::GetUiText("ShopButtonFreeOpenText"));
    SetADRecoverTimeText();
}

void GoldShopListItemView::SetADRecoverTimeText() {
    const auto remaining = ShopCatalogue::AdRecoveryTime(*_shopPackData->Data, _shopPackData->UserShopPack);
    _adRecoverRoot->SetActive(remaining.has_value());
    if (remaining) {
        _adRecoverText->SetText(ShopCatalogue::AdRecoveryText(*remaining));
    }
}

void GoldShopListItemView::CountDown() {
    const int viewsBefore = _shopPackData->ADCount;
    _shopPackData->Initialize();
    // From 0 views to 1 the tile is redrawn; from 1 to 1, just the time text is set.
    if (_shopPackData->ADCount <= viewsBefore) {
        return SetADRecoverTimeText();
    }
    ShowAdViews();
    // The tile can also stand in a dialog, so the presenter may not be found. It is tested first,
    // so that TryBegin is not called without a shop to update.
    if (const auto shop = FindComponent<ShopPresenter>(); shop && _renewalPause.TryBegin()) {
        shop->UpdateShopUI(true);
    }
}

} // namespace Quor
