/*
 * Shows what an agent costs, through one of two groups of nodes: one for items, one for real
 * money. Both methods set each group's visibility, so they can be called in any order on the same
 * view.
 */
#include "outgame/characters/chara_price_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/game_manager.h"
#include "base/format.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "protocol/schema/tiers.h"
#include "protocol/schema/veyras.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(CharaPriceView);

void CharaPriceView::SetPriceText(const MasterData::Veyra& veyra) {
    const int itemId = veyra.RequirePriceType();
    _gameCurrencyBuy->SetActive(itemId != 0);
    _realCurrencyBuy->SetActive(itemId == 0);
    // Price type 0 means real money. The price value is then the key of a tier that holds the yen
    // amount, and not the amount itself.
    if (itemId == 0) {
        _unlockRealCurrencyText->SetText(
            TextManager::FormatFixed("￥{0}", MasterUtility::GetTier(veyra.RequirePriceValue()).Japanese()));
        return;
    }
    _unlockRequireText->SetText(Utility::GetItemPriceText(itemId, veyra.RequirePriceValue()));
    // SetNote hides this icon, so it has to be switched on again here.
    _unlockRequireIcon->GetNode()->SetActive(true);
    GameManager::IconLoader().LoadItemIcon(_unlockRequireIcon, PurchaseIconOf(MasterUtility::GetItem(itemId)));
}

// Borrows the text of the item group and hides its icon, so the words stand alone.
void CharaPriceView::SetNote(std::string text) {
    _gameCurrencyBuy->SetActive(true);
    _realCurrencyBuy->SetActive(false);
    _unlockRequireIcon->GetNode()->SetActive(false);
    _unlockRequireText->SetText(std::move(text));
}

} // namespace Quor
