/*
 * Shows the crystal packs in a dialog and reports whether the player bought any. Show opens it and
 * waits for the close button, while the base class refreshes balances and rows and handles a
 * purchase through the opener's callback. This part supplies the rows and covers the dialog while
 * the store is busy.
 */
#include "outgame/shop/crystal_shop_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "protocol/schema/shop_items.h"
#include "purchases/purchaser_manager.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(CrystalShopListItemView);
REGISTER_COMPONENT(CrystalShopDialogView);

void CrystalShopListItemView::Initialize(const Models::ShopPack& pack) {
    const int crystals = MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey).ItemQuantity();
    // A negative tag value counts as no bonus: 500 crystals with -1 show as 500, and with 50 as
    // 550.
    const int bonus = std::max(pack.TagValue1, 0);
    ShowIcon(_itemIcon, pack.IconImage);
    _crystalCountText->SetText(TextManager::Format("crystal_shop_count_format_text", crystals + bonus));
    _description->SetText(TextManager::Get(pack.Description));
    _priceText->SetText(ShopCatalogue::StorePriceText(pack));
}

Stream<> CrystalShopListItemView::OnClickBuyButton() const {
    return _buyButton->OnClick();
}

Task<bool> CrystalShopDialogView::Show(CrystalShopDialogParameter parameter) {
    const auto dialog = co_await CustomDialog<CrystalShopDialogView>::Open(Share(std::move(parameter)));
    co_await dialog->OnClickClose();
    co_await dialog->Close();
    // Still valid after closing, because IsBuy is reset only when parameters are set for a new
    // opening.
    co_return dialog->IsBuy;
}

void CrystalShopDialogView::Initialize() {
    PurchaserManager::Instance()->IsStoreBusy.Subscribe(this, [this](bool isBusy) { SetMask(isBusy); });
}

void CrystalShopDialogView::CreateRows(Ref<Node> list) {
    for (const ShopCatalogue::Pack& pack : ShopCatalogue::Shelf(LocalAppConst::ShopType::CrystalShop)) {
        const Ref<CrystalShopListItemView> row = CloneWhileOpen(_crystalShopListItemObj, list);
        row->Initialize(*pack);
        // The pack is captured by value, so the handler keeps its own hold on it when the
        // catalogue is replaced.
        row->OnClickBuyButton().Subscribe(this, [this, pack] { Buy(pack); });
    }
}

} // namespace Quor
