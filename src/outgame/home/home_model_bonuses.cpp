/*
 * Opens the purchase, time and login bonus dialogs from the home tab. The time and login dialogs
 * also bring their badge in the home data store up to date once the player is done with them. The
 * purchase campaign dialog only informs, and its button leads to the crystal shop.
 */
#include "outgame/home/home_model.h"

#include "app/assets/background_sprite_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/shops.h"
#include "outgame/bonuses/login/login_bonus_dialog.h"
#include "outgame/bonuses/time/time_bonus_dialog.h"
#include "persistence/stores/home_data_store.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "widgets/dialogs/common_bonus_dialog.h"

namespace Quor {

Task<> HomeModel::ShowPurchaseBonusCampaignDialog() {
    // Looks for a campaign whose bonus is still to be taken. Without one, id 0 is looked up, and
    // an invalid row ends the method with an empty task.
    const auto record = GetDataStore<HomeDataStore>()->UserPurchaseBonusCampaign.Find(
        [](const auto& each) { return each->IsGetBonus != LocalAppConst::On; });
    const auto bonus = MasterUtility::GetPurchaseBonusCampaign(record ? record->PurchaseBonusCampaignId : 0);
    if (!bonus.IsValid()) {
        return {};
    }
    const auto parameter = CommonBonusDialogParameter::For(bonus, bonus.DialogHomeText());
    parameter->BannerKey = BackgroundSpriteLoader::GetBgString(bonus.BannerId());
    parameter->ButtonCallBack = TransitionCrystalShop;
    return CommonBonusDialogView::Show(parameter);
}

Task<> HomeModel::ShowTimeBonusDialog(bool isShowTips) {
    const Ref<TimeBonusDialogPresenter> presenter = FindComponent<TimeBonusDialogPresenter>();
    // The presenter is set up again on each showing, before its current parameter is handed to the
    // dialog.
    presenter->SubInitialize();
    if (isShowTips) {
        ShowTriggerTips(LocalAppConst::TriggerHelpScene::TimeBonus);
    }
    const auto dialog = co_await CustomDialog<TimeBonusDialogView>::Open(presenter->CurrentParameter());
    dialog->ShowPurchaseBattlePassDialog = [this] { return ShowPurchaseBattlePassDialog(); };
    co_await dialog->OnClickClose();
    // Read between the click and the closing, while the dialog can still tell what is left to
    // take.
    GetDataStore<HomeDataStore>()->SetIsBadgeTimeBonus(dialog->IsHasNotBeenTakenTimeBonus());
    co_await dialog->Close();
}

Task<> HomeModel::ShowLoginBonusDialog(bool isHomeTransition) {
    co_await CustomDialog<LoginBonusDialogView>::Show(Share(LoginBonusDialogParameter{.GetStamp = isHomeTransition}));
    GetDataStore<HomeDataStore>()->SetIsBadgeLoginBonus(false);
}

} // namespace Quor
