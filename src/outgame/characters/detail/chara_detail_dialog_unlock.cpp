/*
 * Covers how an agent that is not owned can be got: the price or note shown, the choice of route,
 * and the purchase itself. An unlock tap leads to the gacha if the agent is a prize there now,
 * otherwise offers a pack that is on sale, and otherwise opens the unlock dialog. That dialog is
 * asked again and again until the agent is bought or the attempt ends, and a purchase is followed
 * by the effect, a redraw and the result dialog. A store purchase also raises _isPurchaceVeyra,
 * which makes the next FetchAfterStorePurchase reload the agent list once.
 */
#include "outgame/characters/detail/chara_detail_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/characters/chara_price_view.h"
#include "outgame/characters/chara_roster_view.h"
#include "outgame/characters/chara_unlock_dialog.h"
#include "outgame/characters/chara_unlock_result_dialog.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shell/shell_links.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/gacha.h"
#include "protocol/models/shop.h"
#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/items.h"
#include "protocol/schema/veyras.h"
#include "purchases/purchaser_manager.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/terms.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/characters/chara_release_effect.h"
#include "widgets/characters/special_move_stage.h"
#include "widgets/icons/chara_icon_view.h"

#include <algorithm>

namespace Quor {
namespace {

using LocalAppConst::VeyraSaleType;

// Searches the prize sets of the agent gachas in the last stored reply. A prize matches when its
// item is of the agent category and Value1 holds the id; with no reply stored the answer is false.
bool IsGachaVeyra(int veyraId) {
    const auto isAgent = [&](const MasterData::GachaItemSet& prize) {
        const MasterData::Item item = MasterUtility::GetItem(prize.ItemId());
        return item.Category() == LocalAppConst::ItemCategory::VeyraId && item.Value1() == veyraId;
    };
    const auto offers = GetDataStore<GachaResultDataStore>()->PlayGachaResponse();
    return offers && std::ranges::any_of(offers->Gachas.View(), [&](const auto& gacha) {
               return gacha->Category == LocalAppConst::GachaCategory::VeyraGacha &&
                      std::ranges::any_of(MasterUtility::GetGachaItemSet(gacha->ItemSetsGroupId), isAgent);
           });
}

// The pack has to be in the stored shop list and on offer as well. Without a list no pack counts
// as available.
bool IsPackAvailable(int shopPackId) {
    const auto shop = GetDataStore<ShopListDataStore>()->GetShopListResponse();
    const auto pack = shop ? shop->ShopPacks.Find([&](const auto& each) { return each->Id == shopPackId; }) : nullptr;
    return pack && ShopCatalogue::IsOnOffer(*pack);
}

bool ChackVeyraPack(const MasterData::Veyra& veyra) {
    return std::ranges::any_of(MasterUtility::GetShopPackIdsByVeyra(veyra), IsPackAvailable);
}

Task<bool> AskForPack() {
    return CommonDialog::Ask(
        Share(CommonDialogParameter{.Title = TextManager::Get("veyra_pack_confirm_title_text"),
                                    .Message = TextManager::Get("veyra_pack_confirm_mes_text"),
                                    .NegativeButtonText = TextManager::Get("common_dialog_negative_button_text"),
                                    .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text")}));
}

void ShowVeyraGach() {
    FindComponent<FooterModel>()->SelectShop();
    FindComponent<ShopPresenter>()->ScrollVeyraGacha();
}

// Only crystal prices are checked here; other price types pass and are dealt with in
// RunUnlockDialog. At a price of 300, holding 250 leads to the crystal shop and false, while
// exactly 300 passes. The row is taken by value, so the coroutine keeps its own across a wait.
Task<bool> CheckEnoughCrystalCount(MasterData::Veyra veyra) {
    if (Utility::IsCurrencyCrystal(veyra.RequirePriceType()) &&
        GetDataStore<UserDataStore>()->AllCrystal.Value() < veyra.RequirePriceValue()) {
        co_await ShellLinks::OfferCrystalShop();
        co_return false;
    }
    co_return true;
}

Task<bool> CheckOnSale(MasterData::Veyra veyra) {
    if (MasterUtility::IsCheckLimitTimeAndCountry(veyra.StartAt(), veyra.EndAt(), veyra.EventManagementId())) {
        co_return true;
    }
    co_await CommonDialog::ShowCommonDialog(TextManager::GetUiText("confirmationText"),
                                            TextManager::Get("shop_veyra_offhourstext"), Size::Small);
    co_return false;
}

} // namespace

void CharaDetailDialogView::SetSealType() {
    const MasterData::Veyra veyra = FocusRow();
    const auto saleType = veyra.SaleType();
    // Shown only if all three hold: sold by pack, not owned yet, and at least one of its packs on
    // offer.
    _veyraPackButton->GetNode()->SetActive(saleType == VeyraSaleType::ShopPack &&
                                           !CharacterUtility::GetUserVeyra(veyra.Id()) && ChackVeyraPack(veyra));
    const bool isPrize = saleType == VeyraSaleType::Gacha;
    // Only a gacha agent can lose its unlock button, namely while no stored gacha offers it. The
    // note below reads the same flag to pick its text.
    _unlockButton->Interactable = !isPrize || IsGachaVeyra(veyra.Id());
    if (isPrize) {
        _price->SetNote(TextManager::Get(_unlockButton->Interactable ? "charadetaildialog_release_period"
                                                                     : "charadetaildialog_not_release_period"));
    } else {
        _price->SetPriceText(veyra);
    }
}

Task<> CharaDetailDialogView::OnClickUnlock() {
    if (IsGachaVeyra(FocusId())) {
        ShowVeyraGach();
    } else if (ChackVeyraPack(FocusRow()) && co_await AskForPack()) {
        ShowVeyraPack();
    } else if (co_await CheckEnoughCrystalCount(FocusRow())) {
        co_await ShowCharaUnlockDialog();
    }
}

void CharaDetailDialogView::ShowVeyraPack() const {
    FindComponent<FooterModel>()->SelectShop();
    FindComponent<ShopPresenter>()->ScrollVeyraShop(FocusId());
}

Task<> CharaDetailDialogView::ShowCharaUnlockDialog() {
    auto dialog =
        co_await CustomDialog<CharaUnlockDialogView>::Open(Share(CharaUnlockDialogParameter{.CharacterId = FocusId()}));
    const bool isBought = co_await RunUnlockDialog(dialog.View());
    co_await dialog->Close();
    // Closed and disposed of before the effect starts, since the burst plays on the roster icon of
    // the dialog beneath.
    dialog.Dispose();
    if (isBought) {
        co_await PlayReleaseCharacterEffect();
        co_await PurchaserManager::Instance()->ShowPurchaseBonusCampaignDialog();
    }
}

Task<bool> CharaDetailDialogView::RunUnlockDialog(Ref<CharaUnlockDialogView> dialog) {
    // The order matters: the player answers, the server time is fetched, and only then is the sale
    // period checked. The first of these to give false ends the loop without a purchase.
    while (co_await dialog->OnAnswer() && co_await _param->OnGetServerTime() && co_await CheckOnSale(FocusRow())) {
        if (dialog->IsEnough()) {
            // Price type 0 goes through the platform store, every other type through the server
            // call.
            co_return co_await (FocusRow().RequirePriceType() != 0 ? _param->OnPurchaseVeyra(FocusId()) : BuyVeyra());
        }
        // Reached when the player cannot pay. True from the shop offer ends the loop with nothing
        // bought, while false goes back to wait for the next answer.
        if (co_await (dialog->IsCrystal() ? ShellLinks::OfferCrystalShop()
                                          : ShellLinks::OfferGoldShop("shop_deficit_gold"))) {
            break;
        }
    }
    co_return false;
}

Task<bool> CharaDetailDialogView::BuyVeyra() {
    // Raised before the first wait, so that closing the dialog during the store call still fetches
    // the list.
    _isPurchaceVeyra = true;
    co_return co_await PurchaserManager::CheckAvailablePurchase() &&
        co_await PurchaserManager::Instance()->BuyProductID(MasterUtility::GetTier(FocusRow().RequirePriceValue()));
}

Task<> CharaDetailDialogView::PlayReleaseCharacterEffect() {
    // Held until this coroutine ends, so the content below stays blocked until the result dialog
    // has closed too.
    const Disposable input = ShellLinks::BlockInput(_canvasGroup);
    // The burst needs the icon that is still drawn as locked, so it has to play before
    // CreateVeyraIcons rebuilds the roster.
    co_await SpecialMoveStage::Play(FocusId(), {.OnLoaded = [this] { return PlayUnlockBurst(); }});
    RefreshVeyraUI();
    // Not awaited, so the result dialog does not have to wait for the model.
    LoadModel();
    CreateVeyraIcons();
    co_await ShowCharaUnlockResultDialog();
}

Task<> CharaDetailDialogView::PlayUnlockBurst() {
    // If the roster has no icon for the agent, the burst is skipped and the rest goes on.
    if (const Ref<CharaIconView> icon = _roster->IconOf(FocusId())) {
        icon->SetLockIconActive(false);
        icon->SetUnLockIconActive(true);
        co_await _charaReleaseEffect->ShowUnLockEffect();
        icon->SetUnLockIconActive(false);
    }
}

Task<> CharaDetailDialogView::ShowCharaUnlockResultDialog() {
    const auto dialog = co_await CustomDialog<CharaUnlockResultDialogView>::Open(
        Share(CharaUnlockResultDialogParameter{.CharacterId = FocusId()}));
    co_await dialog->OnClickClose();
    // Fetched while the result dialog still covers the screen. This also clears the flag, so
    // OnClose does not fetch a second time.
    co_await FetchAfterStorePurchase();
    co_await dialog->Close();
}

Task<> CharaDetailDialogView::FetchAfterStorePurchase() {
    // Read and cleared in one step before the wait, so a second call during the fetch finds
    // nothing to do.
    if (std::exchange(_isPurchaceVeyra, false)) {
        co_await _param->OnGetUserVeyraList();
    }
}

} // namespace Quor
