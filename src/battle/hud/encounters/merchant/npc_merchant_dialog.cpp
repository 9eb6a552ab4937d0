/*
 * Offers a random part of a merchant's stock and leads the player through buying from it. The
 * dialog view draws the packs and hands them to its rows together with two callbacks. A row
 * confirms and buys its pack, then reports through these callbacks, so that the view can refresh
 * the balances and write the battle's record. That record locks the packs already bought when the
 * offer is shown again, and closing the dialog marks the merchant as gone.
 */
#include "battle/hud/encounters/merchant/npc_merchant_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "base/format.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_presenter.h"
#include "battle/hud/encounters/merchant/merchant_buy_confirm_dialogs.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/weapons.h"
#include "persistence/quor_save_utility.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/equipments.h"
#include "rules/queries/player_holdings.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(NPCMerchantDialogShopListItemView);
REGISTER_COMPONENT(NPCMerchantDialogView);

namespace {

constexpr int MaxPossessionCount = 9999;

/// The battle's own record, which it saves too: a second copy would undo one or the other's changes.
LocalBattleNpcSaveData& NpcRecord() {
    return *BattleManager::Instance()->LocalNpcData;
}

Task<> OpenCurrency(bool isGold) {
    const auto battle = FindComponent<BattlePresenter>();
    // Anything but gold leads to the crystal dialog, so callers need to test for gold alone.
    if (isGold) {
        co_await battle->ShowBuyGoldDialog();
    } else {
        co_await battle->ShowBuyCrystalDialog();
    }
}

} // namespace

void NPCMerchantDialogShopListItemView::Start() {
    // Clicks on either icon act like the buy button. The kind of item is tested at the click and
    // not here, so this one subscription stays right when Initialize gives the row another pack.
    const Stream<> iconClicks = _itemIcon->OnClickItemIconButton().Merge(_equipIcon->OnClickEquipIconButton());
    _buyConfrimButton->OnClick().Merge(iconClicks).Subscribe(this, [this] {
        if (IsEquipment()) {
            OpenBuyItemListDialog<MerchantBuyEquipConfirmDialogView>();
        } else {
            OpenBuyItemListDialog<MerchantBuyItemConfirmDialogView>();
        }
    });
}

void NPCMerchantDialogShopListItemView::Initialize(MasterData::ShopPack shopPack, bool canBuy,
                                                   std::function<void()> confirmDialogCloseAction,
                                                   std::function<void(int)> finishedBuyAction) {
    // The order matters: the line is found through the pack, the item through the line, and the
    // display calls below read these members. The price is not set here but by UpdatePrice, which
    // the dialog view calls once its rows are filled.
    _shopPack = std::move(shopPack);
    _shopItem = MasterUtility::GetShopItemFirst(_shopPack.ShopItemGroupKey());
    _item = MasterUtility::GetItem(_shopItem.ItemId());
    _confirmDialogCloseAction = std::move(confirmDialogCloseAction);
    _finishedBuyAction = std::move(finishedBuyAction);

    ShowIcon();
    _itemNameText->SetKey(_shopPack.Name());
    _stoneImage->SetActive(Utility::IsCurrencyCrystal(_shopPack.PaymentItemId1()));
    _coinImage->SetActive(Utility::IsCurrencyGold(_shopPack.PaymentItemId1()));
    SetPossessionCountText();
    SetEnableBuyButtons(canBuy);
}

bool NPCMerchantDialogShopListItemView::IsEquipment() const {
    return _item.Category() == LocalAppConst::ItemCategory::EquipmentId;
}

void NPCMerchantDialogShopListItemView::ShowIcon() {
    // Exactly one of the two icons is visible, and the hidden one is not refreshed.
    _equipIcon->GetNode()->SetActive(IsEquipment());
    _itemIcon->GetNode()->SetActive(!IsEquipment());
    if (IsEquipment()) {
        _equipIcon->RefreshIcon(_item, MasterUtility::GetEquipment(_item.Value1()));
    } else {
        _itemIcon->RefreshIcon(_shopItem.ItemId(), _shopItem.ItemQuantity());
    }
}

void NPCMerchantDialogShopListItemView::UpdatePrice() {
    _priceText->SetText(Utility::GetItemPriceText(_shopPack.PaymentItemId1(), _shopPack.PaymentItemQuantity1()));
}

void NPCMerchantDialogShopListItemView::SetPossessionCountText() {
    const int count = GetPossessionCount(_item);
    // A count of 9999 is shown as it is, and 10000 becomes 9999+.
    _possessionCountText->SetText(count > MaxPossessionCount ? Format("{0}+", MaxPossessionCount)
                                                             : std::to_string(count));
}

// Locks the button and both icons together, because a click on an icon opens the same
// confirmation.
void NPCMerchantDialogShopListItemView::SetEnableBuyButtons(bool isEnable) {
    _buyConfrimIconLock->SetActive(!isEnable);
    _buyConfrimButton->Interactable = isEnable;
    _itemIcon->InteractableIconButton(isEnable);
    _equipIcon->InteractableIconButton(isEnable);
}

template <class TConfirmView>
Task<> NPCMerchantDialogShopListItemView::OpenBuyItemListDialog() {
    const auto dialog = co_await CustomDialog<TConfirmView>::Open(
        Share(MerchantBuyConfirmDialogParameter{.ShopPack = _shopPack, .ShopItem = _shopItem, .Item = _item}));
    // Asks until the player declines or a purchase has been tried. Without enough funds, the
    // answer leads to the dialog for the missing currency, the new balance is shown, and the same
    // confirmation waits again. After a try the loop ends whatever its result.
    while (co_await dialog->OnAnswer()) {
        if (Utility::CanBuy(_shopPack.PaymentItemId1(), _shopPack.PaymentItemQuantity1())) {
            co_await BuyItem();
            break;
        }
        co_await OpenCurrency(Utility::IsCurrencyGold(_shopPack.PaymentItemId1()));
        dialog->UpdatePrice();
    }
    // Runs after a refusal too, since the player may have bought currency before declining. The
    // list behind is refreshed before the confirmation disappears.
    _confirmDialogCloseAction();
    co_await dialog->Close();
}

Task<> NPCMerchantDialogShopListItemView::BuyItem() {
    const bool isBought = co_await BattleManager::Instance()->PurchaseNpcItem(_shopPack.Id());
    if (isBought) {
        // Enters the pack in the record and asks for it to be saved, so it must come before the
        // wait for the write below.
        _finishedBuyAction(_shopPack.Id());
        co_await QuorSaveUtility::Written(); // Once it shows as sold, not even a kill may offer it again.
    }
    // Locks the row after a failed purchase as well. Such a pack is not entered in the record.
    SetEnableBuyButtons(false);
    if (isBought) {
        co_await GameManager::CheckItemStackLimitOverDialog();
        SetPossessionCountText();
    }
}

void NPCMerchantDialogView::Initialize() {
    // The close button has to give an answer, because NPC::OfferWares shows the dialog with
    // `Answer` as the result to wait for.
    OnClickClose().Subscribe(this, [this] { GiveAnswer(false); });
}

void NPCMerchantDialogView::SetParameters(Shared<NPCMerchantDialogParameter> param) {
    Introduce(param->NpcId);
    const std::vector<int> offer = DrawOffer();
    // Rows without a pack are switched off first. With 4 rows and a stock of 3, the last one is
    // hidden, and UpdateBalanceAndPrices later passes over it.
    for (std::size_t row = 0; row < _listItemViews.size(); ++row) {
        _listItemViews[row]->GetNode()->SetActive(row < offer.size());
    }
    for (std::size_t row = 0; row < offer.size(); ++row) {
        const MasterData::ShopPack& pack = param->ShopPackList.at(offer[row]);
        // A pack that the record already holds for this merchant and kind of appearance is shown,
        // but locked.
        const bool canBuy = !NpcRecord().ExistValue(param->NpcId, param->AppearType, pack.Id());
        _listItemViews[row]->Initialize(
            pack, canBuy, [this] { UpdateBalanceAndPrices(); }, [this](int shopPackId) { SaveBuyInfo(shopPackId); });
    }
    UpdateBalanceAndPrices();
}

/// Different indices into the stock, one for each row.
std::vector<int> NPCMerchantDialogView::DrawOffer() const {
    const std::size_t stockSize = _param->ShopPackList.size();
    std::vector<int> offer;
    // Repeated indices are drawn again until enough different ones are found. The smaller of the
    // two sizes keeps the loop finite: a stock of 2 for 3 rows ends at 2, as there is no third
    // index to find. The draws come from the lottery that NPC::Meet seeds, so another draw put
    // before them would change a resumed offer.
    while (offer.size() < std::min(stockSize, _listItemViews.size())) {
        const int index = BattleManager::Instance()->SeedLottery.Range(0, static_cast<int>(stockSize));
        if (std::ranges::count(offer, index) == 0) {
            offer.push_back(index);
        }
    }
    return offer;
}

Task<> NPCMerchantDialogView::OnClose() {
    // The departure is recorded before the closing starts, so it does not depend on the dialog
    // getting to its end.
    SaveLeaveData();
    return NpcDialogView::OnClose();
}

void NPCMerchantDialogView::UpdateBalanceAndPrices() {
    _haveStoneText->SetText(std::to_string(MasterUtility::GetCurrency(false)));
    _haveGoldText->SetText(std::to_string(MasterUtility::GetCurrency(true)));
    for (const auto& row : _listItemViews) {
        // A hidden row may never have been given a pack, so it has no price to show.
        if (row->GetNode()->IsActiveSelf()) {
            row->UpdatePrice();
        }
    }
}

void NPCMerchantDialogView::SaveBuyInfo(int shopPackId) {
    NpcRecord().AddValue(_param->NpcId, _param->AppearType, shopPackId);
    // With 3 rows, the third purchase marks the merchant as gone at once, without waiting for the
    // dialog to close. The count includes packs bought before the battle was resumed.
    if (NpcRecord().GetValueCount(_param->NpcId, _param->AppearType) >= std::ssize(_listItemViews)) {
        NpcRecord().Leave(_param->NpcId, _param->AppearType);
    }
    NpcRecord().Save();
}

void NPCMerchantDialogView::SaveLeaveData() {
    NpcRecord().Leave(_param->NpcId, _param->AppearType);
    NpcRecord().Save();
}

} // namespace Quor
