/*
 * Runs the purchase and the refresh for a dialog that sells one currency. Opening it resets IsBuy
 * and builds the rows; a purchase goes through the opener's callbacks and then rebuilds them.
 */
#include "outgame/shop/currency_shop_dialog.h"

#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "persistence/stores/user_data_store.h"

namespace Quor {

CurrencyShopDialogView::CurrencyShopDialogView() = default;

void CurrencyShopDialogView::SetParameters(Shared<CurrencyShopDialogParameter> param) {
    IsBuy = false;
    UpdateList();
    ResetScroll(_scrollRect);
}

Task<> CurrencyShopDialogView::Buy(Shared<Models::ShopPack> pack) {
    // A copy keeps the opener's callbacks alive across the waits below, even if _param changes
    // meanwhile.
    const Shared<CurrencyShopDialogParameter> opener = _param;
    if (!co_await opener->Buy(pack)) {
        // Crystals may have been bought on the way.
        UpdateCurrency();
        co_return;
    }
    IsBuy = true;
    // With no fetch callback the rows are rebuilt at once. If the fetch fails, the old rows and
    // balances stay.
    if (!opener->GetShopPackList || co_await opener->GetShopPackList()) {
        UpdateList();
    }
}

void CurrencyShopDialogView::UpdateList() {
    UpdateCurrency();
    for (Node* row : _shopListRect->Children()) {
        // Hidden first, so that old rows cannot show beside the new ones should their destruction
        // be delayed.
        row->SetActive(false);
    }
    _shopListRect->DestroyChildren();
    CreateRows(_shopListRect);
}

void CurrencyShopDialogView::UpdateCurrency() {
    const auto user = GetDataStore<UserDataStore>();
    _crystalNum->SetText(std::to_string(user->AllCrystal.Value()));
    _goldNum->SetText(std::to_string(user->AllGold.Value()));
}

} // namespace Quor
