/*
 * Shows the season reward dialog and sells the season pass from it. ShowSeasonDialog hands the
 * request methods to the dialog as callbacks, and these apply the server's reply to local data
 * only when the call succeeded. _seasonPoint holds the points last noted and serves to detect that
 * the season must be fetched again. Buying goes through ShowPurchaseBattlePassDialog, whose Sell
 * callback runs RequestPurchaseBattlePass.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/shops.h"
#include "network/endpoints/season.h"
#include "outgame/bonuses/season/season_reward_dialog.h"
#include "outgame/bonuses/season_reward_buy_pass_confirm_dialog.h"
#include "outgame/shell/base_home_model.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/seasons.h"
#include "purchases/purchaser_manager.h"
#include "rules/season_progress.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

/// The empty row outside a season, and once the pass is bought.
MasterData::Tier PassOnOffer() {
    const bool isBought = GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass();
    return isBought ? MasterData::Tier() : MasterUtility::GetTier(SeasonProgress::Season().PassPrice());
}

Task<> ShowOutOfSale() {
    return CommonDialog::ShowNoticeDialog(TextManager::Get("not_possession_character_title"),
                                          TextManager::Get("pass_purchase_out_of_sale_item") + "\n" +
                                              TextManager::Get("pass_credit_out_cancel"));
}

} // namespace

void HomeModel::InitializeSeasonPoint() {
    _seasonPoint = SeasonProgress::Points();
}

Task<> HomeModel::ShowSeasonDialog(std::function<void()> callBack) {
    // A drop in points marks the local data as stale: with 120 remembered and 30 now, 120 > 30 and
    // the season is fetched again. Equal or higher points need no request.
    const bool isStale = _seasonPoint > SeasonProgress::Points();
    // Without a user season, or when the reload fails, the dialog does not open and callBack is
    // not run.
    if (!GetDataStore<UserSeasonDataStore>()->UserSeason || (isStale && !co_await RequestGetSeasonData())) {
        co_return;
    }
    const auto dialog = co_await CustomDialog<SeasonRewardDialogView>::Open(Share(SeasonRewardDialogParameter{
        .PurchaseBattlePassButton = [this] { return ShowPurchaseBattlePassDialog(); },
        .RequestReceiveSeasonBonus = [this](int id, int target) { return RequestReceiveSeasonBonus(id, target); },
        .RequestUnlockSeasonStep = [this] { return RequestUnlockSeasonStep(); },
    }));
    co_await dialog->OnClickClose().Merge(dialog->OnMoveShop);
    GetDataStore<HomeDataStore>()->SetIsBadgeSeasonBonus(dialog->IsRefreshBadge());
    // Noted again because the points may have changed while the dialog was up, and the next
    // opening compares against this value.
    InitializeSeasonPoint();
    if (callBack) {
        callBack();
    }
    co_await dialog->Close();
}

Task<bool> HomeModel::RequestGetSeasonData() {
    const auto [response, ok] = co_await CallApi(Server::Season::SeasonGetUserSeasonInfoPost);
    if (ok) {
        UpdateUserSeason(response.Data->UserSeason);
        UpdateUserSeasonReward(response.Data->UserSeasonRewards);
    }
    co_return ok;
}

Task<bool> HomeModel::RequestReceiveSeasonBonus(int rewardId, int receiveTarget) {
    const auto [response, ok] = co_await CallApi(Server::Season::SeasonReceiveSeasonBonusPost,
                                                 {.SeasonRewardId = rewardId, .ReceiveTarget = receiveTarget});
    if (ok) {
        UpdateUserSeasonReward(response.Data->UserSeasonReward);
        UpdatePossessions(*response.Data);
    }
    co_return ok;
}

Task<bool> HomeModel::RequestUnlockSeasonStep() {
    const auto [response, ok] = co_await CallApi(Server::Season::SeasonUnlockSeasonStepPost);
    if (ok) {
        UpdateUserSeason(response.Data->UserSeason);
        UpdateUser(response.Data->User);
    }
    co_return ok;
}

// Returns true only once the pass is bought. Without a valid tier, as when the pass is already
// owned, it ends before a dialog opens.
Task<bool> HomeModel::ShowPurchaseBattlePassDialog() {
    const MasterData::Tier tier = PassOnOffer();
    if (!tier.IsValid()) {
        co_return false;
    }
    const auto offer = Share(SeasonRewardBuyPassConfirmDialogParameter{
        .Price = tier.Japanese(), .SeasonRewardRemaining = SeasonRemainingTime(), .Banner = "season_pass_banner"});
    const auto dialog = co_await CustomDialog<SeasonRewardBuyPassConfirmDialogView>::Open(offer);
    if (!co_await dialog->Sell([this] { return RequestPurchaseBattlePass(); })) {
        co_return false;
    }
    // Reached only after a completed purchase. The shop and the listeners are told first, ahead of
    // the two awaited dialogs.
    FindComponent<BaseHomeModel>()->UpdateShopContent();
    SeasonpassAction.Send();
    co_await QuorDialogUtility::ShowBuyFinishDialog(TextManager::Get("buy_battlepass_result"));
    co_await PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
    co_return true;
}

Task<bool> HomeModel::RequestPurchaseBattlePass() {
    // Looked up afresh because the confirm dialog may have been open for long, so the offer and
    // the sales term are judged at the moment of buying.
    const MasterData::Tier tier = PassOnOffer();
    const MasterData::Season season = SeasonProgress::Season();
    if (!tier.IsValid()) {
        co_return false;
    }
    if (!ServerClock().IsInTerm(season.PassPurchaseStartAt(), season.PassPurchaseEndAt())) {
        co_await ShowOutOfSale();
        co_return false;
    }
    // The && stops at a failed availability check, and BuyProductID is then not started.
    co_return co_await PurchaserManager::CheckAvailablePurchase() &&
        co_await PurchaserManager::Instance()->BuyProductID(tier);
}

} // namespace Quor
