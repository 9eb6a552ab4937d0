/*
 * Refreshes the remaining shop sections and handles a tap on a pack. Most updates look up a shop
 * of their type and show, hide or fill a section by it; paid stone shops can be several and get a
 * cloned section apiece. Taps in those sections reach PaidShopIconAction, which either refuses,
 * announces an affordable purchase through an observable, or leads the player to a way of paying.
 * The follow-up question about a missing event ticket is asked separately, by
 * PaidShopItemMissingConfirmDialog.
 */
#include "outgame/shop/shop_view.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "framework/utility/utility.h"
#include "outgame/home/home_view.h"
#include "outgame/shop/gold/gold_shop_content.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/sections/costume_ticket_shop_list_item_view.h"
#include "outgame/shop/sections/paid_stone_shop_view.h"
#include "outgame/shop/sections/pass_shop_view.h"
#include "outgame/shop/sections/resouce_pack_shop_view.h"
#include "outgame/shop/shop_presenter.h"
#include "purchases/purchase_notice.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using LocalAppConst::ShopType;
using ShopCatalogue::FirstShop;

// Drops packs that are not on offer at the moment of the call. ShowPaidShop does not go through
// here, so its sections receive the packs unfiltered.
ShopCatalogue::Packs OfferedPacks(ShopType type) {
    ShopCatalogue::Packs packs = ShopCatalogue::PacksOf(FirstShop(type));
    std::erase_if(packs, [](const auto& pack) { return !ShopCatalogue::IsOnOffer(*pack); });
    return packs;
}

} // namespace

void ShopView::UpdateResoucePack() {
    _resoucePackRoot->SetData(OfferedPacks(ShopType::ResoucePack));
}

void ShopView::UpdateCostumeShop() {
    _costumeShopRoot->SetActive(static_cast<bool>(FirstShop(ShopType::CostumeShop)));
}

void ShopView::UpdatePass() {
    _passShopView->Initialize(PurchaseAdSkip);
    _passShopView->SetSeasonData();
    FindComponent<HomeView>(Inactive::Include)->BonusIconEvent.Send();
    // The shop's presence decides, not its packs: a shop whose packs are all off offer still
    // passes an empty list on, and the ad section is not closed.
    if (FirstShop(ShopType::ADSkip)) {
        _passShopView->SetSkipAdPassData(OfferedPacks(ShopType::ADSkip));
    } else {
        _passShopView->CloseAdShop();
    }
}

void ShopView::UpdateCostumeTicketShop() {
    HideAll(_costumeTicketShopListItems);
    _costumeTicketShopRoot->SetActive(static_cast<bool>(FirstShop(ShopType::CostumeTicketShop)));
}

void ShopView::UpdateCrytalShop() {
    // Nothing in this update shows the section again; it just makes sure that it is hidden.
    _crystalShopRoot->SetActive(false);
}

void ShopView::UpdatePaidStoneShop() {
    // Sections are kept between refreshes, so those of shops no longer listed must be hidden
    // first.
    for (const auto& [shopId, section] : _paidShopList) {
        section->GetNode()->SetActive(false);
    }
    for (const auto& shop : ShopCatalogue::ShopsOf(ShopType::PaidStoneShop)) {
        Ref<PaidStoneShopView>& section = _paidShopList[shop->Id];
        if (!section) {
            section = Clone(_paidStoneShop, _eventShopParentTransform);
            section->GetNode()->Name = Format("shop{0}", shop->Id);
            // Subscribed once, when the section is made. The event carries the tapped pack, so the
            // handler stays right after later refreshes change the data.
            section->OnClickBuy.Subscribe(this, [this](Pack pack) { PaidShopIconAction(pack); });
        }
        ShowPaidShop(section, shop);
    }
}

void ShopView::UpDataVeyraPackShop() {
    ShowPaidShop(_veyraPackShop, FirstShop(ShopType::VeyraShop));
}

void ShopView::ShowPaidShop(Ref<PaidStoneShopView> section, const Shared<Models::Shop>& shop) {
    const ShopCatalogue::Packs packs = ShopCatalogue::PacksOf(shop);
    // A shop without packs hides its section. The shop is dereferenced only when there are packs,
    // which matters because UpDataVeyraPackShop may pass null.
    section->GetNode()->SetActive(!packs.empty());
    if (!packs.empty()) {
        section->SetData(packs, *shop);
    }
}

void ShopView::UpdateGoldShop(GoldCall purchaseItem) {
    _goldShopPresenter->UpdateGoldShop(std::move(purchaseItem));
}

// The order of the checks is the rule here: leaving the event, then an agent already owned, then
// whether the player can pay. The pack is held by value across the waits.
Task<> ShopView::PaidShopIconAction(Pack pack) {
    if (co_await ChackEventLeaving()) {
        co_return;
    }
    if (ShopCatalogue::HoldsOwnedAgent(*pack)) {
        co_await ShowPurchaseNotice(TextManager::Get("veyra_pack_already_have_veyra_title_text"),
                                    TextManager::Get("veyra_pack_already_have_veyra_mes_text"));
        co_return;
    }
    if (Utility::CanItemBuy(pack->PaymentItemId1, pack->PaymentItemQuantity1)) {
        // This only announces the pack; the purchase itself is up to whoever listens.
        BuyPaidShopObservable.Send(pack);
        co_return;
    }
    // From here on the player cannot pay with what they hold. Listeners are told before any
    // purchase or offer below begins.
    ShopItemConfirmEventLockObservable.Send(pack);
    // A tier takes precedence over the payment item: with TierId 3 the store purchase starts even
    // if the item is a crystal, while TierId 0 with a crystal leads to the crystal shop. For any
    // other item nothing follows the event sent above.
    if (pack->TierId > 0) {
        co_await FindComponent<ShopPresenter>()->DoPaidShopPurchase(pack);
    } else if (Utility::IsCurrencyCrystal(pack->PaymentItemId1)) {
        co_await OfferCrystalShop();
    } else if (Utility::IsCurrencyGold(pack->PaymentItemId1)) {
        co_await OfferGoldShop();
    }
}

Task<> ShopView::PaidShopItemMissingConfirmDialog(Pack shopPack, bool isEventLocked) {
    if (shopPack->PaymentItemId1 != LocalAppConst::ItemId::EventPackTicket) {
        co_return;
    }
    const auto question = Share(CommonDialogParameter{
        .Title = TextManager::Get("event_quest_pack_confirm_title"),
        .Message = TextManager::Get("event_quest_pack_confirm_message"),
        .NegativeButtonText = TextManager::Get("common_dialog_negative_button_text"),
        .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text"),
        .IsInteractablePositiveButton = !isEventLocked,
        .IsShowEventPackTicket = true,
    });
    if (co_await CommonDialog::Ask(question)) {
        ShopItemConfirmObservable.Send(shopPack);
    }
}

} // namespace Quor
