/*
 * Turns a click on a daily pack row into an outcome: a free or advertisement pack is taken through
 * HomePresenter, a store pack is bought after a question, and a shop pack is passed on through
 * ShopDisp. OnClickPackButton starts these tasks without awaiting them. The tasks are static and
 * get the content by value, so none of them touches the dialog's own fields. When the balance
 * check fails, the gold or crystal shop opens instead.
 */
#include "outgame/shop/daily/daily_pack_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "framework/utility/utility.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shop/crystal_shop_dialog.h"
#include "outgame/shop/gold/gold_shop_content.h"
#include "outgame/shop/gold_shop_dialog.h"
#include "outgame/shop/pack_buy_confirm_dialog.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/shop_model.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/reply_stores.h"
#include "purchases/ads_manager.h"
#include "purchases/purchaser_manager.h"
#include "widgets/dialogs/shop_buy_finish_dialog.h"

namespace Quor {
namespace {

Task<bool> BuyGold(ShopCatalogue::Pack pack) {
    return FindComponent<GoldShopContentPresenter>(Inactive::Include)->BuyGoldShop(std::move(pack));
}

Task<bool> BuyCrystals(ShopCatalogue::Pack pack) {
    return FindComponent<ShopPresenter>()->DoCrystalShopPurchase(std::move(pack));
}

Task<> ShowDailyFinish(std::string message) {
    const auto dialog =
        co_await CustomDialog<ShopBuyFinishDialogView>::Open(Share(ShopBuyFinishDialogParameter{.Message = message}));
    co_await GameManager::CheckItemStackLimitOverDialog();
    co_await dialog->OnClickClose();
    co_await dialog->Close();
}

} // namespace

void DailyPackDialogView::OnClickPackButton(DailyPackContent content, LocalAppConst::ShopPackType shopPackType) {
    switch (shopPackType) {
        using enum LocalAppConst::ShopPackType;
    case Free:
        // No advertisement is shown on this path: a free pack goes straight to the step that
        // AdPlayAsync reaches after a view.
        WatchedRewardAd(content, false);
        break;
    case AD:
        AdPlayAsync(content);
        break;
    case Coin:
        ShowShopBuyConfirm(content);
        break;
    case MoveShop:
        ShopDisp.Send(content.ShopPack);
        break;
    case Bought:
    case AddRewardGet:
        break;
    }
}

Task<> DailyPackDialogView::ShowShopBuyConfirm(DailyPackContent content) {
    const int currencyId = content.ShopPack->PaymentItemId1;
    return Utility::CanBuy(currencyId, content.ShopPack->PaymentItemQuantity1)
               ? BuyDailyPackShopAsync(content)
               : OpenCurrency(Utility::IsCurrencyGold(currencyId));
}

Task<> DailyPackDialogView::BuyDailyPackShopAsync(DailyPackContent content) {
    const ShopCatalogue::Pack pack = content.ShopPack;
    // The checks short-circuit: a refusal in the dialog means that the store is not asked, and
    // either failure ends here, before the finish dialog and the redraw.
    if (!co_await PackBuyConfirmDialogView::Ask(pack) || !co_await ShopModel::PurchaseInStore(pack)) {
        co_return;
    }
    co_await ShowDailyFinish(BuyFinishMessage(*pack));
    if (content.ContentView) {
        // The records are read from the store here, after the purchase, because the row works out
        // its limit and button from them.
        content.ContentView->SetData(content,
                                     GetDataStore<DailyPackListDataStore>()->GetDailyPackListResponse()->UserShopPacks);
    }
    co_await PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
}

Task<> DailyPackDialogView::OpenCurrency(bool isGold) {
    if (isGold) {
        co_await GoldShopDialogView::Show({.Buy = BuyGold});
    } else if (co_await PurchaserManager::CheckAvailablePurchase()) {
        co_await CrystalShopDialogView::Show({.Buy = BuyCrystals});
    }
}

Task<> DailyPackDialogView::AdPlayAsync(DailyPackContent content) {
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(AdsPlace::Pack);
    if (isEarned) {
        co_await WatchedRewardAd(content, isSkipAd);
    }
}

Task<> DailyPackDialogView::WatchedRewardAd(DailyPackContent content, bool isSkipAd) {
    co_await FindComponent<HomePresenter>()->BuyDailyPackShop(content, isSkipAd);
    co_await GameManager::CheckItemStackLimitOverDialog();
}

} // namespace Quor
