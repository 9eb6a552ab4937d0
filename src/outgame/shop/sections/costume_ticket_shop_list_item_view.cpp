/*
 * Fills one tile from a shop pack: the ticket count comes from the pack's item group, the price
 * from the pack itself. Clicks leave as a bare stream, so the subscriber has to remember which
 * pack the tile shows.
 */
#include "outgame/shop/sections/costume_ticket_shop_list_item_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(CostumeTicketShopListItemView);

void CostumeTicketShopListItemView::Initialize(const Models::ShopPack& shopPack) {
    // The group needs at least one line, and only its first is shown.
    const int ticketCount = MasterUtility::GetShopItemList(shopPack.ShopItemGroupKey).at(0).ItemQuantity();
    _ticketValueText->SetText(TextManager::Format("item_count_format", ticketCount));
    _priceText->SetText(TextManager::Format("item_count_format", shopPack.PaymentItemQuantity1));
    ShowIcon(_ticketIcon, shopPack.IconImage);
    ShowIcon(_priceItemIcon, MasterUtility::GetItem(shopPack.PaymentItemId1).Icon());
}

Stream<> CostumeTicketShopListItemView::OnClickBuyButton() const {
    return _buyButton->OnClick();
}

// Initialize leaves listeners alone, so a tile reused for another pack keeps its old subscribers
// until this is called.
void CostumeTicketShopListItemView::RemoveButtonListener() {
    _buyButton->RemoveAllListeners();
}

} // namespace Quor
