/*
 * Turns the battle's wishes into model calls and leads the player through the purchases that need
 * dialogs. Calls that answer with a code are reduced to a bool, while the transaction id and the
 * battle state stay in the model and are only passed through. The gold and crystal dialogs get
 * callbacks that lead through BattleManager, not straight to the methods here. A purchase runs
 * from the price check or confirmation to the model, and each step that fails or is declined ends
 * it with false.
 */
#include "battle/flow/battle_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_model.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "outgame/shop/crystal_shop_dialog.h"
#include "outgame/shop/gold_shop_dialog.h"
#include "outgame/shop/pack_buy_confirm_dialog.h"
#include "outgame/shop/shop_buy_confirm_dialog.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/shop_catalog.h"
#include "protocol/schema/items.h"
#include "purchases/purchaser_manager.h"
#include "rules/growth_utility.h"
#include "rules/text/text_manager.h"

namespace Quor {

namespace {

// Success is the code 0. Which failure it was is lost here, so a caller that must tell failures
// apart has to ask the model itself.
Task<bool> Succeeded(Task<int> call) {
    co_return co_await call == 0;
}

// Looks at the first payment item only.
bool CanAfford(const Models::ShopPack& shopPack) {
    return Utility::CanBuy(shopPack.PaymentItemId1, shopPack.PaymentItemQuantity1);
}

// A payment item without an icon is what marks a pack as paid by watching an advertisement.
bool IsPaidByAdvertisement(const Models::ShopPack& shopPack) {
    return MasterUtility::GetItem(shopPack.PaymentItemId1).Icon().empty();
}

// The manager is looked up anew at each call, so the dialog holds no reference to it. Only the
// pointer to the buying method is captured.
CurrencyShopDialogParameter SellingBy(Task<bool> (BattleManager::*buy)(Shared<Models::ShopPack>)) {
    return {
        .Buy = [buy](Shared<Models::ShopPack> pack) { return ((*BattleManager::Instance()).*buy)(std::move(pack)); },
        .GetShopPackList = [] { return BattleManager::Instance()->GetShopPackList(); },
    };
}

} // namespace

REGISTER_COMPONENT(BattlePresenter);

// The flag is set last, so a model that throws while initializing leaves the presenter
// uninitialized. A second call after a success throws.
void BattlePresenter::Initialize() {
    if (IsInitialized) {
        throw std::logic_error("初期化済みです。");
    }
    _model->Initialize();
    IsInitialized = true;
}

std::string BattlePresenter::GetTransactionId() const {
    return _model->TransactionId;
}

void BattlePresenter::SetTransactionId(std::string id) {
    _model->TransactionId = std::move(id);
}

APIBattleState BattlePresenter::GetBattleState() const {
    return _model->BattleState;
}

Task<bool> BattlePresenter::StartBattle() {
    return Succeeded(_model->RequestStartBattle());
}

Task<> BattlePresenter::ShowStartError() {
    return CommonDialog::ShowErrorDialog(TextManager::Get("battle_start_error_title"),
                                         TextManager::Get("battle_start_error_text"));
}

Task<bool> BattlePresenter::FinishBattle(int stageNumber, Shared<Models::BattleLog> battleLog) {
    return Succeeded(_model->RequestFinishBattle(stageNumber, std::move(battleLog)));
}

Task<bool> BattlePresenter::RetreatBattle(int stageNumber, Shared<Models::BattleLog> battleLog) {
    return Succeeded(_model->RequestRetreatBattle(stageNumber, std::move(battleLog)));
}

Task<bool> BattlePresenter::ReviveBattle(int costType, bool isSkipAd) {
    return Succeeded(_model->RequestReviveBattle(costType, isSkipAd));
}

Task<bool> BattlePresenter::FinishNpc(int stageNumber, int waveRouletteType, int stageRouletteType) {
    return Succeeded(_model->RequestReceiveNpcItem(stageNumber, waveRouletteType, stageRouletteType));
}

Task<bool> BattlePresenter::PurchaseNpcItem(int stageNumber, int shopPackId) {
    return Succeeded(_model->PurchaseNpcItem(stageNumber, shopPackId));
}

Task<bool> BattlePresenter::GetShopPackList() {
    return _model->RequestGetShopList();
}

Task<bool> BattlePresenter::PurchaseGold(Shared<Models::ShopPack> shopPack, bool isSkipAd) {
    // Gold needs no store receipt, hence the empty receipt and signature, and is bought one pack
    // at a time.
    return _model->PurchaseItem(std::move(shopPack), 1, "", "", isSkipAd);
}

// The steps run from price to earnings to payment. A player who is short of the price gets a
// notice and no confirmation dialog, and the earnings must have been fetched before anything is
// bought.
Task<bool> BattlePresenter::BuyGoldShop(Shared<Models::ShopPack> shopPack) {
    if (!CanAfford(*shopPack)) {
        co_await CommonDialog::ShowHasCrystalNoticeDialog(TextManager::Get("shop_deficit_crystal_title"),
                                                          TextManager::Get("shop_deficit_buy_gold"));
        co_return false;
    }
    if (!co_await _model->RequestGetEarnGoldInfo(shopPack->Id, 1)) {
        co_return false;
    }
    // With the skip pass, an advertisement pack is bought at once, without the confirmation and
    // without the advertisement. The true tells the server that the pass was used.
    if (GetDataStore<UserDataStore>()->IsSkipAd() && IsPaidByAdvertisement(*shopPack)) {
        co_return co_await PurchaseGold(shopPack, true);
    }
    co_return co_await ConfirmAndBuyGold(shopPack);
}

Task<bool> BattlePresenter::ConfirmAndBuyGold(Shared<Models::ShopPack> shopPack) {
    const auto dialog = co_await CustomDialog<ShopBuyConfirmDialogView>::Open(
        Share(ShopBuyConfirmDialogParameter{.ShopPack = shopPack}));
    bool isAgreed = co_await dialog->Answer();
    // The confirmation stays open while crystals are bought, then asks again. With a price of 100
    // and 60 crystals, agreeing opens the crystal shop; at 120 the next agreement leaves the loop,
    // at 80 it opens the shop again. Declining ends it too. Advertisement packs skip the loop,
    // since they cost nothing that could run short.
    while (isAgreed && !dialog->IsShowAD && !CanAfford(*shopPack)) {
        co_await ShowBuyCrystalDialog();
        isAgreed = co_await dialog->Answer();
    }
    // An advertisement that ShowAds answers with false counts as a refusal, so nothing is bought.
    if (isAgreed && dialog->IsShowAD) {
        isAgreed = co_await GoldShopDialogView::ShowAds();
    }
    // The purchase runs only after agreement, but the dialog is closed on both outcomes, and only
    // once the purchase has been answered.
    const bool isBought = isAgreed && co_await PurchaseGold(shopPack, false);
    co_await dialog->Close();
    co_return isBought;
}

Task<bool> BattlePresenter::BuyConfirmCrystalShop(Shared<Models::ShopPack> shopPack) {
    return PackBuyConfirmDialogView::Ask(Share(PackBuyConfirmDialogParameter{
        .ShopPack = shopPack,
        .BuyItemCountList = GrowthUtility::GetBuyItemCountList(*shopPack, false),
    }));
}

// Confirmation comes first, then the birth date, then the payment. Cancelling at the confirmation
// therefore never leads to the birth date dialog.
Task<bool> BattlePresenter::BuyCrystalShop(Shared<Models::ShopPack> shopPack) {
    if (!co_await BuyConfirmCrystalShop(shopPack)) {
        co_return false;
    }
    // 0 means that no birth date is stored. The purchase ends here even when the player enters one
    // in the dialog, and has to be started again.
    if (GetDataStore<UserDataStore>()->IsBirthDate.Value() == 0) {
        co_await PurchaserManager::Instance()->ShowBirthDataDialog();
        co_return false;
    }
    if (!co_await _model->DoCrystalShopPurchase(shopPack)) {
        co_return false;
    }
    // Reached only after a completed purchase, and awaited before the caller hears of the success.
    co_await PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
    co_return true;
}

Task<bool> BattlePresenter::ShowBuyCrystalDialog() {
    // The right side runs only when purchases are available, so the shop does not open otherwise.
    co_return co_await PurchaserManager::CheckAvailablePurchase() &&
        co_await CrystalShopDialogView::Show(SellingBy(&BattleManager::BuyCrystalShop));
}

Task<> BattlePresenter::ShowBuyGoldDialog() {
    return GoldShopDialogView::Show(SellingBy(&BattleManager::BuyGoldShop));
}

} // namespace Quor
