/*
 * Runs a gacha play from the tap to the redrawn shop. PlayTreasureBox notes the category and event
 * in the model, finds the offer, and takes it through the crystal check, the confirmation, the
 * advertisement, the server's draw and the result dialog; a refusal before the draw ends the play.
 * Initialize fills the rows from the shop list and binds them once, while the event panels call
 * PlayTreasureBox themselves.
 */
#include "outgame/gacha/treasure_box_content_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "engine/scene/lookup.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/gacha/gacha_buy_confirm_dialog.h"
#include "outgame/gacha/panels/treasure_box_list_item_view.h"
#include "outgame/gacha/treasure_box_content_model.h"
#include "outgame/gacha/treasure_box_data.h"
#include "outgame/shell/base_home_presenter.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shell/shell_links.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "purchases/ads_manager.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxContentPresenter);

namespace {

using LocalAppConst::ItemId;

/// Paid crystals make up for free ones, so a price in free crystals is named as both.
std::string PayItemName(int itemId) {
    const bool isMixCrystal = itemId == ItemId::FreeCrystal;
    return TextManager::Get(isMixCrystal ? "item_name_mix_crystal" : MasterUtility::GetItem(itemId).Name());
}

std::string QuestionAbout(const TreasureBoxData& offer) {
    return TextManager::Format("shop_buy_check_type", TextManager::Get(offer.Data->Name)) + "\n";
}

std::string GetTreasureBoxConfirmDialogText(const TreasureBoxData& offer, bool isUseAd, int count) {
    const std::string question = QuestionAbout(offer);
    // Names the total for all plays: 10 plays at a PayItemNum of 30 give 300.
    const auto cost = [&](const char* key) {
        return TextManager::Format(key, PayItemName(offer.PayItemId), count * offer.PayItemNum);
    };
    switch (offer.GetConsumType(isUseAd)) {
    case TreasureBoxConsumType::AD:
        return question + TextManager::Get("shop_buy_check_ad");
    case TreasureBoxConsumType::Item:
        return question +
               cost(offer.PayItemId == ItemId::RouletteItemId ? "shop_buy_check_consum_3" : "shop_buy_check_consum_2");
    default:
        return question + cost("shop_buy_check_consum_1");
    }
}

Task<bool> OpenGachaBuyConfirmCommonDialog(std::string text) {
    return CommonDialog::ShowConfirmDialog(TextManager::Get("shop_buy_check_title"), std::move(text), {}, Size::Small);
}

// Blocks taps on the main canvas for as long as the result is held, so the caller has to keep it
// in a named variable. The shell is checked again on release, because it may be gone by then.
Disposable BlockShell() {
    const auto shell = FindComponent<BaseHomeView>();
    shell->SetBlockRaycastsForMainCanvas(false);
    return Disposable([shell] {
        if (shell) {
            shell->SetBlockRaycastsForMainCanvas(true);
        }
    });
}

} // namespace

void TreasureBoxContentPresenter::Initialize() {
    const auto shopList = GetDataStore<ShopListDataStore>()->GetShopListResponse();
    // Leaves before IsInitialized is set, so a later call that finds a list still binds the rows.
    if (!shopList || !shopList->Gachas) {
        return;
    }
    GetDataStore<GachaResultDataStore>()->InitUserGachaData(shopList->UserGachas, shopList->Gachas);
    SetUIGachaData();
    // The rows are redrawn at every call but bound once, or one tap would start several plays.
    if (!std::exchange(IsInitialized, true)) {
        BindRow(_goldTreasureBox);
        BindRow(_specialTreasureBox);
        BindRow(_specialTenShotTreasureBox);
    }
}

void TreasureBoxContentPresenter::BindRow(Ref<TreasureBoxListItemView> row) {
    row->OnClickPlay().Subscribe(this, [this, row](bool isUseAd) {
        // Reads the offer at the tap, as a refresh replaces the object in the row. An event id of
        // 0 clears the one left by an event's play.
        PlayTreasureBox(row->BoxData()->Category(), isUseAd, /*eventId=*/0, row->BoxData()->PayItemId, /*count=*/1,
                        nullptr);
    });
    row->OnClickInfoButton().Subscribe(this,
                                       [this, row] { ShowProbabilityWebView(row->BoxData()->Data->ProvideList); });
}

void TreasureBoxContentPresenter::SetUIGachaData() {
    _model->Refresh();
    _goldTreasureBox->Initialize(_model->GoldGachaData);
    _specialTreasureBox->Initialize(_model->SpecialGachaData);
    _specialTenShotTreasureBox->Initialize(_model->SpecialTenShotGachaData);
    _model->EventShopInitialize();
}

bool TreasureBoxContentPresenter::IsFreeTreasureBox() const {
    return _model->IsNotTakenFreeTreasureBox();
}

Task<> TreasureBoxContentPresenter::PlayTreasureBox(int category, bool isUseAd, int eventId, int paidItemId, int count,
                                                    Offer gacha) {
    // Held to the end of the coroutine, so each co_return below gives the taps back.
    const Disposable noTaps = BlockShell();
    // Set before CurrentData, which finds the offer by these two when gacha is null. The
    // advertisement's place depends on the category as well.
    _model->SetCategory(category);
    _model->SetEventId(eventId);
    const Play play{isUseAd, Utility::IsPaidCrystal(paidItemId), count, gacha};
    // This reference keeps the played offer alive while the refresh after the draw puts new
    // objects into the model.
    const Offer offer = _model->CurrentData(gacha);
    if (!offer || !offer->Data || !co_await CheckCrystal(offer, play)) {
        co_return;
    }

    const bool isFree = offer->GetConsumType(isUseAd) == TreasureBoxConsumType::AD;
    // Applies to free plays alone: a player who skips advertisements still confirms a play that
    // costs something.
    const bool isSkipAd = isFree && GetDataStore<UserDataStore>()->IsSkipAd();
    if (!isSkipAd && !co_await CheckPlayTreasureBox(offer, isUseAd, count)) {
        co_return;
    }
    // Taken after the confirmation, so the back key is not blocked there but is during the
    // advertisement, the draw and the result.
    const Disposable noBackKey = InputGuard::BlockBackKey();
    if (isFree && !co_await ShowADView(isSkipAd)) {
        co_return;
    }

    // Asked before the draw, whose reply updates the stores and may change the answer.
    const bool isFirst = offer->IsFirstGacha();
    if (co_await RequestTreasureBox(offer, count, isUseAd, isSkipAd)) {
        co_await ShowTreasureBoxResultDialog(offer, play, isFirst);
    }
    // Runs after a failed request too, but not after a play given up earlier.
    RefreshAfterPlay();
}

Task<bool> TreasureBoxContentPresenter::CheckCrystal(Offer offer, Play play) {
    const auto canBuy = play.IsOnlyPaidStone ? Utility::CanOnlyPaidBuy : Utility::CanBuy;
    if (offer->GetConsumType(play.IsUseAd) != TreasureBoxConsumType::Normal ||
        canBuy(offer->PayItemId, offer->PayItemNum)) {
        co_return true;
    }
    // This play ends whatever the answer. Agreeing scrolls the shop to the offer's ChargeShopId,
    // and the player has to tap play again.
    if (co_await ShellLinks::AskForCrystals(play.IsOnlyPaidStone)) {
        FindComponent<ShopPresenter>()->ScrollShop(offer->Data->ChargeShopId);
    }
    co_return false;
}

Task<bool> TreasureBoxContentPresenter::CheckPlayTreasureBox(Offer offer, bool isUseAd, int count) {
    std::string text = GetTreasureBoxConfirmDialogText(*offer, isUseAd, count);
    // A play for an advertisement has no payment to show, so a plain question will do. Otherwise
    // the dialog gets the item and the total: a PayItemNum of 5 and 10 plays give a payCount of
    // 50.
    if (isUseAd && offer->GetConsumType(isUseAd) != TreasureBoxConsumType::Item) {
        return OpenGachaBuyConfirmCommonDialog(std::move(text));
    }
    const auto parameter = Share(GachaBuyConfirmDialogParameter{
        .DialogText = std::move(text),
        .payItemId = offer->PayItemId,
        .payCount = offer->PayItemNum * count,
    });
    return CustomDialog<GachaBuyConfirmDialogView>::Show(parameter, &GachaBuyConfirmDialogView::OnAnswer);
}

Task<bool> TreasureBoxContentPresenter::DisplayGachaItemBuyConfirmDialog(bool isMultiple, int maxCount) const {
    // Relies on an earlier SetCategory and on an offer being found, as the result is read without
    // a check.
    const Offer offer = _model->CurrentData(nullptr);
    const std::string itemName = TextManager::Get(MasterUtility::GetItem(offer->PayItemId).Name());
    return OpenGachaBuyConfirmCommonDialog(
        QuestionAbout(*offer) + TextManager::Format("shop_buy_check_consum_2", itemName, isMultiple ? maxCount : 1));
}

Task<bool> TreasureBoxContentPresenter::ShowADView(bool isSkipAd) {
    // The short circuit counts a skipped advertisement as seen.
    co_return isSkipAd || co_await AdsManager::Instance()->ShowAD(_model->CurrentGachaAdPlaceId());
}

Task<bool> TreasureBoxContentPresenter::RequestTreasureBox(Offer offer, int count, bool isUseAd, bool isSkipAd) {
    const bool wasDrawn = co_await _model->RequestPlayGacha(
        {.GachaId = offer->Data->Id, .Count = count, .CurrencyPrice = 0, .IsUseAd = isUseAd, .IsSkipAd = isSkipAd});
    if (wasDrawn) {
        SetUIGachaData();
    }
    co_return wasDrawn;
}

void TreasureBoxContentPresenter::RefreshAfterPlay() {
    FindComponent<BaseHomePresenter>()->UpdateEquipBadge();
    FindComponent<EquipPresenter>()->UpdateSynthesisBadge();
    FindComponent<ShopPresenter>()->UpdateUseItemContent();
}

} // namespace Quor
