/*
 * Offers the gold shelf in a dialog that builds on the shared currency shop: CreateRows makes a
 * tile for each pack, and a click that can buy goes to Buy.
 */
#include "outgame/shop/gold_shop_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "outgame/shop/gold/gold_shop_list_item_view.h"
#include "purchases/ads_manager.h"
#include "rules/shop_catalogue.h"

namespace Quor {

REGISTER_COMPONENT(GoldShopDialogView);

Task<> GoldShopDialogView::Show(GoldShopDialogParameter parameter) {
    return CustomDialog<GoldShopDialogView>::Show(Share(std::move(parameter)));
}

Task<bool> GoldShopDialogView::ShowAds() {
    return AdsManager::Instance()->ShowAD(AdsPlace::Gold);
}

void GoldShopDialogView::CreateRows(Ref<Node> list) {
    for (const ShopCatalogue::Pack& pack : ShopCatalogue::Shelf(LocalAppConst::ShopType::GoldShop)) {
        const Ref<GoldShopListItemView> row = CloneWhileOpen(_goldShopListItemObj, list);
        // Initialize clears the button's listeners, so it has to come before the subscription
        // below.
        row->Initialize(MakeShared<ShopPackData>(pack));
        row->OnClickBuyButton().Subscribe(this, [this, pack] { Buy(pack); });
    }
}

} // namespace Quor
