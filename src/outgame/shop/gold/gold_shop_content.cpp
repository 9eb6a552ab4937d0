/*
 * Fills the gold section with rows and takes a click through to a finished purchase. The view
 * hands the clicked pack to the presenter's BuyGoldShop, which checks the balance, requests the
 * earn-gold info and then either buys at once or goes through a dialog, an advertisement or
 * crystals. Those paths end in PurchaseItem, which uses the call given to UpdateGoldShop and then
 * fetches the shop list again. The bool travels back to the view, which plays its effect on true.
 */
#include "outgame/shop/gold/gold_shop_content.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "network/endpoints/shop.h"
#include "outgame/shop/buy_item_effect.h"
#include "outgame/shop/gold/gold_shop_list_item_view.h"
#include "outgame/shop/gold_shop_dialog.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/shop_buy_confirm_dialog.h"
#include "outgame/shop/shop_presenter.h"
#include "outgame/shop/shop_view.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/shop.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(GoldShopContentModel);
REGISTER_COMPONENT(GoldShopContentView);
REGISTER_COMPONENT(GoldShopContentPresenter);

namespace {

constexpr auto GoldShop = LocalAppConst::ShopType::GoldShop;

bool CanAfford(const Models::ShopPack& pack) {
    return Utility::CanBuy(pack.PaymentItemId1, pack.PaymentItemQuantity1);
}

bool IsSkipAd() {
    return GetDataStore<UserDataStore>()->IsSkipAd();
}

} // namespace

Task<bool> GoldShopContentModel::RequestGetShopList() {
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetShopListPost);
    if (ok) {
        UpdateShopList(response.Data);
    }
    co_return ok;
}

Task<bool> GoldShopContentModel::RequestGetEarnGoldInfo(int shopPackId, int count) {
    const auto [response, ok] =
        co_await CallApi(Server::Shop::ShopGetEarnGoldInfoPost, {.ShopPackId = shopPackId, .Count = count});
    if (ok) {
        UpdateEarnGoldInfo(response.Data);
    }
    co_return ok;
}

void GoldShopContentView::Initialize(BuyCall onClickBuy) {
    _onClickBuyGold = std::move(onClickBuy);
    _goldShopRoot->SetActive(static_cast<bool>(ShopCatalogue::FirstShop(GoldShop)));
    // Rows are kept between rebuilds. Hiding them first means that, when the shelf shrinks from 6
    // packs to 4, the 2 left over stay out of sight.
    HideAll(_goldShopListItems);
    for (const ShopCatalogue::Pack& pack : ShopCatalogue::Shelf(GoldShop)) {
        const auto row = TakeFromPool(_goldShopListItems, _goldShopListItemObj, _goldShopListRect);
        row->Initialize(MakeShared<ShopPackData>(pack));
        // This must follow the row's Initialize, which clears the button's listeners: that drops
        // the handler of a reused row's former pack, and would drop this one too if it were added
        // earlier.
        row->OnClickBuyButton().Subscribe(this, [this, row, pack] { Buy(row, pack); });
    }
}

bool GoldShopContentView::IsNotTakenFreeGold() const {
    // Hidden rows still hold their former pack, so a row counts only while its node is active.
    return std::ranges::any_of(_goldShopListItems,
                               [](const auto& row) { return row->GetNode()->IsActiveSelf() && row->IsAdView(); });
}

void GoldShopContentView::ResouceTextUpdate() {
    for (const Ref<GoldShopListItemView>& row : _goldShopListItems) {
        row->SetPriceText();
    }
}

Task<> GoldShopContentView::Buy(Ref<GoldShopListItemView> row, Shared<Models::ShopPack> pack) {
    if (co_await _onClickBuyGold(pack)) {
        _effectView->PlayEffect(RectTransform::Of(*row->GetNode()), {});
    }
}

void GoldShopContentPresenter::UpdateGoldShop(PurchaseCall purchaseItem) {
    if (!_purchaseItem) {
        _purchaseItem = std::move(purchaseItem);
    }
    _view->Initialize(
        [self = Ref<GoldShopContentPresenter>(this)](Pack pack) { return self->BuyGoldShop(std::move(pack)); });
}

Task<bool> GoldShopContentPresenter::BuyGoldShop(Pack pack) {
    if (!CanAfford(*pack)) {
        co_await FindComponent<ShopView>()->OfferCrystalShop();
        co_return false;
    }
    if (!co_await _model->RequestGetEarnGoldInfo(pack->Id, 1)) {
        co_return false;
    }
    // A player who skips advertisements gets no question when the payment item has no icon;
    // otherwise the dialog decides between advertisement and crystals.
    if (IsSkipAd() && MasterUtility::GetItem(pack->PaymentItemId1).Icon().empty()) {
        co_return co_await PurchaseItem(pack, true);
    }
    co_return co_await ConfirmAndBuy(pack);
}

Task<bool> GoldShopContentPresenter::ConfirmAndBuy(Pack pack) {
    const auto dialog =
        co_await CustomDialog<ShopBuyConfirmDialogView>::Open(Share(ShopBuyConfirmDialogParameter{.ShopPack = pack}));
    const bool isAgreed = co_await dialog->Answer();
    // The advertisement runs while the dialog is still open, and the dialog closes before the
    // purchase. The crystal path below is the other way round: it buys first and closes after.
    if (isAgreed && dialog->IsShowAD) {
        const bool isWatched = co_await GoldShopDialogView::ShowAds();
        co_await dialog->Close();
        co_return (isWatched && co_await PurchaseItem(pack, false));
    }
    const bool isBought = isAgreed && co_await BuyForCrystals(pack);
    co_await dialog->Close();
    co_return isBought;
}

Task<bool> GoldShopContentPresenter::BuyForCrystals(Pack pack) {
    // The balance is checked again because a request and a dialog were awaited since BuyGoldShop
    // checked it.
    if (CanAfford(*pack)) {
        co_return co_await PurchaseItem(pack, false);
    }
    if (co_await CommonDialog::ShowConfirmDialog(TextManager::Get("shop_deficit_crystal_title"),
                                                 TextManager::Get("shop_deficit_crystal"), {}, Size::Small)) {
        FindComponent<ShopPresenter>()->ScrollCrystalShop();
    }
    co_return false;
}

Task<bool> GoldShopContentPresenter::BuyGoldShopADView(Pack pack) {
    if (IsSkipAd()) {
        co_return co_await PurchaseItem(pack, true);
    }
    const std::string message = TextManager::Format("shop_buy_check_type", TextManager::Get(pack->Name)) + "\n" +
                                TextManager::Get("shop_buy_check_ad");
    const bool isAgreed = co_await CommonDialog::ShowConfirmDialog(TextManager::GetUiText("BuyConfirmTitleText"),
                                                                   message, {}, Size::Small);
    co_return (isAgreed && co_await GoldShopDialogView::ShowAds() && co_await PurchaseItem(pack, false));
}

Task<bool> GoldShopContentPresenter::PurchaseItem(Pack pack, bool isSkipAd) {
    // Each step runs only if the one before it succeeded. An empty purchase call gives false,
    // which is what a caller gets before UpdateGoldShop has supplied one.
    if (!_purchaseItem || !co_await _purchaseItem(pack, isSkipAd) || !co_await _model->RequestGetShopList()) {
        co_return false;
    }
    FindComponent<ShopPresenter>()->UpdateUseItemContent();
    co_return true;
}

} // namespace Quor
