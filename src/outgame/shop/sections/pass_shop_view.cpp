/*
 * Offers one pass at a time from a stored list, in which the pager's index picks the pass to show
 * and to buy. Initialize has to supply the purchase call before the buy button is clicked.
 */
#include "outgame/shop/sections/pass_shop_view.h"

#include "engine/ui/graphics/text.h"
#include "outgame/bonuses/season_pass_item_view.h"
#include "outgame/shop/sections/pack_pager.h"
#include "persistence/stores/user_data_store.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(PassShopView);

void PassShopView::OnCreate() {
    _switchingArrowArea->OnTurn.Subscribe(this, [this] { SetPass(); });
    _skipAdPassItemView->OnClickBuyButton().Subscribe(this, [this] { _purchaseSkipAdPass(CurrentPass()); });
}

void PassShopView::SetSeasonData() {
    _seasonPassItemView->GetNode()->SetActive(false);
    GetNode()->SetActive(false);
}

void PassShopView::SetSkipAdPassData(ShopCatalogue::Packs skipAdShopPackList) {
    _skipAdShopPackList = std::move(skipAdShopPackList);
    // An empty list has to leave here, since CurrentPass would index into it with at().
    if (_skipAdShopPackList.empty() || GetDataStore<UserDataStore>()->IsSkipAd()) {
        CloseAdShop();
        return;
    }
    _switchingArrowArea->SetPages(static_cast<int>(_skipAdShopPackList.size()), _switchingArrowArea->Index());
    // SetPages does not fire OnTurn, so the pass is drawn by a direct call.
    SetPass();
    _skipAdPassContent->SetActive(true);
}

void PassShopView::SetPass() {
    _adSkipPasstitleText->SetText(TextManager::Get(CurrentPass()->Name));
    _skipAdPassItemView->SetShopPack(*CurrentPass());
}

// Looked up afresh on each call, so a click buys the pass of the current page.
ShopCatalogue::Pack PassShopView::CurrentPass() const {
    return _skipAdShopPackList.at(_switchingArrowArea->Index());
}

} // namespace Quor
