/*
 * Lists the voice packs of the catalogue as pooled rows and passes on their purchase clicks.
 * UpdateSystemVoiceShop rebuilds the section: it drops the old click subscriptions, hides the
 * rows, then takes, fills and subscribes one row per pack. A click travels from the row's button
 * or icon through the row's subject to the section's own.
 */
#include "outgame/shop/sections/system_voice_shop_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/shop_pack_data.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(SystemVoiceShopListItemView);
REGISTER_COMPONENT(SystemVoiceShopView);

void SystemVoiceShopListItemView::OnCreate() {
    _buyButton->OnClick().Merge(_itemIconView->OnClickItemIconButton()).Subscribe(this, [this] {
        // Checked at the click against the latest data, since Refresh leaves the icon button
        // interactable even when the limit is reached.
        if (!_shopPackData->IsLimitPurchase()) {
            OnClickBuyButton.Send(_shopPackData);
        }
    });
}

void SystemVoiceShopListItemView::Refresh(Shared<ShopPackData> data) {
    _shopPackData = data;
    _voiceNameText->SetText(TextManager::Get(data->Data->Name));
    // The icon stands for the first line of the pack's group and is given an amount of 1.
    _itemIconView->RefreshIcon(MasterUtility::GetShopItemFirst(data->Data->ShopItemGroupKey).ItemId(), 1);
    _itemIconView->InteractableIconButton(true);
    _dissableScreen->SetActive(data->IsLimitPurchase());
    SetPriceText(*data);
}

void SystemVoiceShopListItemView::SetPriceText(const ShopPackData& data) {
    _stoneIcon->SetActive(data.ConsumType == ShopPackConsumType::Stone);
    switch (data.ConsumType) {
    case ShopPackConsumType::Stone:
        return _priceText->SetText(ShopCatalogue::CurrencyPriceText(*data.Data));
    case ShopPackConsumType::Purchase:
        return _priceText->SetText(ShopCatalogue::StorePriceText(*data.Data));
    default:
        // Clears the text, so that a reused row does not keep the price of its former pack.
        return _priceText->SetText({});
    }
}

void SystemVoiceShopView::UpdateSystemVoiceShop() {
    constexpr auto Type = LocalAppConst::ShopType::SystemVoiceShop;
    GetNode()->SetActive(static_cast<bool>(ShopCatalogue::FirstShop(Type)));
    // Rows outlive an update. If their old subscriptions stayed, a reused row would send each
    // click once more after every update.
    _rowClicks.Clear();
    // Hidden rows are the ones TakeFromPool hands out again, and those left over stay hidden when
    // the shelf has shrunk.
    HideAll(_systemVoiceShopListItems);
    for (const ShopCatalogue::Pack& pack : ShopCatalogue::Shelf(Type)) {
        const auto row = TakeFromPool(_systemVoiceShopListItems, _baseSystemVoiceShopListItemView, GetNode());
        row->Refresh(MakeShared<ShopPackData>(pack));
        _rowClicks += row->OnClickBuyButton.Subscribe(
            this, [this](Shared<ShopPackData> chosen) { OnClickSystemVoiceBuyButton.Send(chosen); });
    }
}

Stream<> SystemVoiceShopView::OnClickTipsButton() const {
    return _tipsButton->OnClick();
}

} // namespace Quor
