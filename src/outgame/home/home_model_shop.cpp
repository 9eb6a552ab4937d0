/*
 * Leads the player to the parts of the shop and runs the daily pack dialog, from loading the list
 * to buying a pack. Each successful daily pack reply goes through UpdateDailyPackList, and the
 * dialog is fed from StoredDailyPacks, so the list is loaded before the dialog opens.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/shops.h"
#include "network/endpoints/shop.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shop/daily/daily_pack_dialog.h"
#include "outgame/shop/shop_view.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/shop_items.h"
#include "rules/growth_utility.h"
#include "rules/pack_request.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

Shared<Models::GetDailyPackListResponse> StoredDailyPacks() {
    return GetDataStore<DailyPackListDataStore>()->GetDailyPackListResponse();
}

QuorDialogUtility::Items ContentsOf(const Models::ShopPack& pack) {
    return GrowthUtility::GetShopItemObjects(MasterUtility::GetShopItemList(pack.ShopItemGroupKey));
}

} // namespace

void HomeModel::TransitionShop() {
    FindComponent<FooterModel>()->SelectShop();
}

// Scrolls straight to the shop tab by its index, where the other transitions go through the
// footer's SelectShop.
void HomeModel::TransitionCrystalShop() {
    FindComponent<BaseHomeView>()->MoveScroll(BaseHomeModel::GetIndexByObjectType(BaseHomeModel::ObjectType::Shop));
    FindComponent<ShopView>()->ScrollCrystalShop();
}

void HomeModel::EventShopButton() {
    TransitionShop();
    FindComponent<ShopView>()->ScrollVeyraGacha();
}

void HomeModel::TransitionSystemVoiceShop() {
    TransitionShop();
    FindComponent<ShopView>()->ScrollSystemVoiceShop();
}

Task<> HomeModel::ShowDailyPack() {
    if (!co_await GetDailyPackList()) {
        co_return;
    }
    const auto parameter = MakeShared<DailyPackDialogParameter>();
    parameter->DailyPacks = StoredDailyPacks();
    const auto dialog = co_await CustomDialog<DailyPackDialogView>::Open(parameter);
    parameter->OnChangeDailyPack.Subscribe(this, [this, view = dialog.View()] { RefreshDailyPackList(view); });

    // Close is mapped to an empty Pack so that both events share one type. An empty result fails
    // the condition and skips the shop, while a pack from ShopDisp leads to its own item group
    // there.
    const auto closed = dialog->OnClickClose().MapTo(ShopCatalogue::Pack());
    if (const ShopCatalogue::Pack sought = co_await closed.Merge(dialog->ShopDisp)) {
        TransitionShop();
        FindComponent<ShopView>()->ScrollResoucePack(sought->ShopItemGroupKey);
    }
    // The badge is read from the dialog before it closes, whichever way the wait ended.
    GetDataStore<HomeDataStore>()->SetIsBadgeDailyPack(dialog->IsNotTakenFreeDailyPack());
    co_await dialog->Close();
}

Task<bool> HomeModel::GetDailyPackList() {
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopGetDailyPackListPost);
    if (ok) {
        UpdateDailyPackList(response.Data);
    }
    co_return ok;
}

Task<> HomeModel::RefreshDailyPackList(Ref<DailyPackDialogView> dialog) {
    dialog->StopAdRecoverTimeCount();
    // The result is not checked: after a failed request the dialog is refreshed from the list
    // stored earlier.
    co_await GetDailyPackList();
    // The player may close the dialog during the request, and then it is left alone.
    if (dialog->State() == DialogState::Open) {
        dialog->RefreshDailyPackParameter(StoredDailyPacks());
    }
}

Task<bool> HomeModel::PurchaseItem(DailyPackContent dailyPackContent, bool isSkipAd) {
    const auto request = PackRequest<Models::PurchaseDailyPackRequest>(*dailyPackContent.ShopPack, "", "", isSkipAd);
    const auto [response, ok] = co_await CallApi(Server::Shop::ShopPurchaseDailyPackPost, request);
    if (!ok) {
        co_return false;
    }
    // Possessions and the pack list are applied before any dialog is awaited, so local data is
    // current while the reward dialogs are up.
    UpdatePossessions(*response.Data);
    UpdateDailyPackList(response.Data);
    // A renewal meanwhile has replaced the row.
    if (dailyPackContent.ContentView) {
        dailyPackContent.ContentView->SetData(dailyPackContent, response.Data->UserShopPacks);
    }
    co_await QuorDialogUtility::ShowDetailGetDialog(ContentsOf(*dailyPackContent.ShopPack));
    co_await GameManager::ShowUnlockEquipDialog();
    co_return true;
}

} // namespace Quor
