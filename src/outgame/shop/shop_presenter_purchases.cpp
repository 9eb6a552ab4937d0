/*
 * Runs each purchase of the shop from confirmation to last notice. A flow asks the player, pays in
 * the store or on the server, and stops quietly if either step returns false. After that come the
 * finish message, a fresh catalogue with rebuilt sections, and last the purchase bonus. Each step
 * is awaited, so the dialogs follow one another instead of piling up.
 */
#include "outgame/shop/shop_presenter.h"

#include "app/game_manager.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/shops.h"
#include "outgame/characters/chara_unlock_result_dialog.h"
#include "outgame/shop/pack_buy_confirm_dialog.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/shop_model.h"
#include "outgame/shop/shop_pack_data.h"
#include "outgame/shop/shop_view.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/veyras.h"
#include "purchases/purchaser_manager.h"
#include "widgets/characters/special_move_stage.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

/// The most lines that a confirmation of each size holds.
struct ConfirmationRoom {
    std::size_t Small;
    std::size_t Medium;
};
// Paying with crystals leaves less room for content lines, so the same pack may need a larger
// dialog.
constexpr ConfirmationRoom RoomWithCrystalRows{1, 7};
constexpr ConfirmationRoom RoomWithoutCrystalRows{3, 10};

// With crystals, 1 line is Small, 2 to 7 are Medium and 8 are Large. With other payment, 3 lines
// are still Small, 4 to 10 are Medium and 11 are Large. An empty list is Small.
Size ConfirmationSize(const Models::ShopPack& pack) {
    const std::size_t lines = MasterUtility::GetShopItemList(pack.ShopItemGroupKey).size();
    const auto room = Utility::IsCurrencyCrystal(pack.PaymentItemId1) ? RoomWithCrystalRows : RoomWithoutCrystalRows;
    if (lines > room.Medium) {
        return Size::Large;
    }
    return lines > room.Small ? Size::Medium : Size::Small;
}

Task<> ShowFinish(std::string message) {
    // The overflow check comes first, so the finish message appears only after it is done.
    co_await GameManager::CheckItemStackLimitOverDialog();
    co_await QuorDialogUtility::ShowBuyFinishDialog(message);
}

Task<> ShowLevelUp() {
    if (!GetDataStore<UserDataStore>()->IsLevelUp()) {
        co_return;
    }
    co_await QuorDialogUtility::ShowUserLevelDialog();
    // Unlocked equipment is shown only after a level-up, and after its dialog.
    co_await GameManager::ShowUnlockEquipDialog();
}

Task<> ShowPurchaseBonus() {
    return PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
}

} // namespace

Task<bool> ShopPresenter::ConfirmBuyPack(Pack shopPack) {
    return PackBuyConfirmDialogView::Ask(shopPack, ConfirmationSize(*shopPack));
}

Task<> ShopPresenter::DoResoucePackShopPurchase(Pack shopPack) {
    if (!co_await ConfirmBuyPack(shopPack)) {
        co_return;
    }
    // A tier above 0 means the pack is paid with money in the store; otherwise the server takes
    // the payment for one pack.
    if (co_await (shopPack->TierId > 0 ? ShopModel::PurchaseInStore(shopPack) : PurchaseOne(shopPack))) {
        co_await ResoucePackShopPurchase(shopPack);
    }
}

Task<> ShopPresenter::ResoucePackShopPurchase(Pack shopPack) {
    co_await ShowFinish(BuyFinishMessage(*shopPack));
    co_await ShowLevelUp();
    // The purchase is already complete here. If the fetch fails, the sections keep their old
    // state, but the bonus below is still shown.
    if (co_await _model->RequestGetShopList()) {
        _view->UpdateResoucePack();
        UpdateUseItemContent();
    }
    co_await ShowPurchaseBonus();
}

Task<bool> ShopPresenter::DoCrystalShopPurchase(Pack shopPack) {
    // The || stops at the first refusal, so the store is never opened for a pack that the player
    // did not confirm.
    if (!co_await ConfirmBuyPack(shopPack) || !co_await ShopModel::PurchaseInStore(shopPack)) {
        co_return false;
    }
    co_await CrystalShopPurchase(shopPack);
    co_return true;
}

Task<> ShopPresenter::CrystalShopPurchase(Pack shopPack) {
    co_await ShowFinish(CrystalFinishMessage(*shopPack));
    if (co_await _model->RequestGetShopList()) {
        // The effect and the rebuild wait for the new catalogue; without it neither happens.
        _view->PlayCrystalEffect();
        _view->UpdateCrytalShop();
        UpdateUseItemContent();
    }
    co_await ShowPurchaseBonus();
}

// Pays on the server, whereas DoPaidShopPurchase pays in the store. Both end in
// PaidShopPurchaseEnd.
Task<> ShopPresenter::PaidShopPurchase(Pack shopPack) {
    if (co_await ConfirmBuyPack(shopPack) && co_await PurchaseOne(shopPack)) {
        co_await PaidShopPurchaseEnd(shopPack);
    }
}

Task<> ShopPresenter::DoPaidShopPurchase(Pack shopPack) {
    if (co_await ConfirmBuyPack(shopPack) && shopPack->TierId > 0 && co_await ShopModel::PurchaseInStore(shopPack)) {
        co_await PaidShopPurchaseEnd(shopPack);
    }
}

Task<> ShopPresenter::PaidShopPurchaseEnd(Pack shopPack) {
    co_await ShowFinish(BuyFinishMessage(*shopPack));
    co_await ShowLevelUp();
    if (co_await _model->RequestGetShopList()) {
        _view->PlayCrystalEffect();
        _view->UpdateCrytalShop();
        UpdateUseItemContent();
    }
    // The agent's move comes after the finish and level-up dialogs and plays even when the fetch
    // above failed.
    co_await OugiEffect(shopPack);
    co_await ShowPurchaseBonus();
}

Task<> ShopPresenter::DoSystemVoiceShopPurchase(Shared<ShopPackData> shopPackData) {
    const Pack pack = shopPackData->Data;
    const bool costsCrystals = shopPackData->ConsumType == ShopPackConsumType::Stone;
    const bool costsMoney = shopPackData->ConsumType == ShopPackConsumType::Purchase;
    // A player short of crystals is offered the crystal shop at once and never sees the
    // confirmation. With a price of 300 and a balance of 200, this branch is taken.
    if (costsCrystals && !Utility::CanBuy(pack->PaymentItemId1, pack->PaymentItemQuantity1)) {
        co_await _view->OfferCrystalShop();
    } else if (co_await ConfirmBuyPack(pack) && (costsCrystals || costsMoney) &&
               co_await (costsMoney ? ShopModel::PurchaseInStore(pack) : PurchaseOne(pack))) {
        // The flag passed on is true for a pack paid with money and false for one paid with
        // crystals.
        co_await SuccessSystemVoiceShopPurchase(pack, costsMoney);
    }
}

Task<> ShopPresenter::SuccessSystemVoiceShopPurchase(Pack shopPack, bool isStone) {
    co_await ShowFinish(BuyFinishMessage(*shopPack));
    // The request stands on the left of the &&, so the catalogue is fetched for both ways of
    // payment, while the sections are rebuilt only when the flag is true.
    if (co_await _model->RequestGetShopList() && isStone) {
        UpdateUseItemContent();
    }
    co_await ShowPurchaseBonus();
}

Task<> ShopPresenter::OugiEffect(Pack shopPack) {
    const auto veyra = MasterUtility::GetVeyraByShopItems(MasterUtility::GetShopItemList(shopPack->ShopItemGroupKey));
    // A pack whose contents hold no agent ends here without any effect.
    if (veyra.IsValid()) {
        co_await OugiEffect(veyra.Id(), {});
    }
}

Task<> ShopPresenter::OugiEffect(int veyraId, std::function<void(bool)> callBack) {
    // The agent is announced only if the stage returns true. The callback may be empty, as it is
    // when the pack overload calls this.
    if (co_await SpecialMoveStage::Play(veyraId, {.SetScreenVisible = callBack})) {
        co_await CharaUnlockResultDialogView::Show(veyraId);
    }
}

} // namespace Quor
