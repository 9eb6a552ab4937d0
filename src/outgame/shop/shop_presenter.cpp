/*
 * Connects the shop's view with its model. Purchase wishes arrive from the view as observables and
 * start the matching purchase, while gold and exchange sections receive callbacks that lead back
 * to PurchaseItem. A refresh fetches the catalogue first if asked and then has the view rebuild
 * its sections from the stored data. Scrolling and the free-item question are handed on to the
 * view.
 */
#include "outgame/shop/shop_presenter.h"

#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "outgame/events/event_content_view.h"
#include "outgame/events/event_view.h"
#include "outgame/shop/shop_model.h"
#include "outgame/shop/shop_view.h"
#include "purchases/purchaser_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ShopPresenter);

void ShopPresenter::Initialize() {
    _initializing.Begin();
    _view->Initialize();
    _model->Initialize();
    _view->BuyResoucePackObservable.Subscribe(this, [this](Pack pack) { DoResoucePackShopPurchase(pack); });
    // Crystals and costume tickets share one handler, so both are confirmed, bought in the store
    // and announced in the same way.
    _view->BuyCrystalObservable.Merge(_view->BuyCostumeTicketObservable).Subscribe(this, [this](Pack pack) {
        DoCrystalShopPurchase(pack);
    });
    _view->BuyPaidShopObservable.Subscribe(this, [this](Pack pack) { PaidShopPurchase(pack); });
    _view->ShopItemConfirmEventLockObservable.Subscribe(this, [this](Pack pack) { ShowShopItemConfirmDialog(pack); });
    _view->ShopItemConfirmObservable.Subscribe(this, [](Pack pack) { ShopItemConfirmDialog(pack); });
    // A restored purchase did not pass through the handlers above, so the catalogue is fetched
    // again before the sections are rebuilt.
    PurchaserManager::Instance()->Restored.Subscribe(this, [this] { UpdateShopUI(/*isGetShopList=*/true); });
    // The view gets the pass purchase as a function whose bool tells it whether the pass was
    // bought.
    _view->PurchaseAdSkip = [model = _model](Pack pack) { return model->ShowPurchaseSkipAdPassDialog(pack); };
    _view->SetShopObjects();
    IsInitialized = true;
}

void ShopPresenter::UpdateContent() {
    _view->UpdateResoucePack();
    _view->UpdateCostumeShop();
    _view->UpdatePass();
    _view->UpdateCostumeTicketShop();
    _view->UpdateCrytalShop();
    UpdateUseItemContent();
    // The order is set anew after the rebuild, as a fresh catalogue may bring other shops or
    // priorities.
    _view->SetShopObjects();
}

Task<> ShopPresenter::UpdateShopUI(bool isGetShopList) {
    // With false the || ends at once and the stored catalogue is shown without a request. With
    // true, a request that fails or is refused because another is running leaves the sections as
    // they are.
    if (!isGetShopList || co_await _model->RequestGetShopList()) {
        UpdateContent();
    }
}

// The purchase flows call this by itself after a fetch, because a changed balance affects these
// sections. It does not reorder the sections; only UpdateContent does that.
void ShopPresenter::UpdateUseItemContent() {
    _view->UpdateTreasureBox();
    _view->UpdatePaidStoneShop();
    _view->UpDataVeyraPackShop();
    _view->UpdateEventShop();
    UpdateGoldShop();
    UpdateVeyraGachaShop();
}

void ShopPresenter::UpdateGoldShop() {
    _view->UpdateGoldShop([self = Ref<ShopPresenter>(this)](Pack pack, bool isSkipAd) {
        // Going through the presenter rather than straight to the model adds the stack overflow
        // check to gold purchases.
        return self->PurchaseItem(std::move(pack), 1, "", "", isSkipAd);
    });
}

void ShopPresenter::UpdateVeyraGachaShop() {
    _view->UpdateVeyraGachaShop(
        [self = Ref<ShopPresenter>(this)](Pack pack, int count, std::string receipt, std::string signature) {
            return self->ExchangeItem(std::move(pack), count, std::move(receipt), std::move(signature));
        });
}

bool ShopPresenter::IsFreeShopItem() const {
    return _view->IsNotTakenFreeShopItem();
}

void ShopPresenter::ScrollShop(int chargeShopId) {
    // The id is looked up among the gold shops first and then among the crystal shops. An id found
    // in neither leaves the scroll position alone.
    const auto hasThatId = [chargeShopId](const auto& shop) { return shop->Id == chargeShopId; };
    if (std::ranges::any_of(ShopCatalogue::ShopsOf(LocalAppConst::ShopType::GoldShop), hasThatId)) {
        ScrollGoldShop();
    } else if (std::ranges::any_of(ShopCatalogue::ShopsOf(LocalAppConst::ShopType::CrystalShop), hasThatId)) {
        ScrollCrystalShop();
    }
}

void ShopPresenter::ScrollGoldShop() {
    _view->ScrollGoldShop();
}

void ShopPresenter::ScrollCrystalShop() {
    _view->ScrollCrystalShop();
}

void ShopPresenter::ScrollVeyraShop(int veyraId) {
    _view->ScrollVeyraShop(veyraId);
}

void ShopPresenter::ScrollVeyraGacha() {
    _view->ScrollVeyraGacha();
}

Task<bool> ShopPresenter::PurchaseItem(Pack shopPack, int count, std::string receipt, std::string signature,
                                       bool isSkipAd) {
    if (!co_await _model->PurchaseItem(shopPack, count, receipt, signature, isSkipAd)) {
        co_return false;
    }
    // The check runs only after a successful purchase and is awaited, so a caller resumes once it
    // has finished.
    co_await GameManager::CheckItemStackLimitOverDialog();
    co_return true;
}

Task<bool> ShopPresenter::ExchangeItem(Pack shopPack, int count, std::string receipt, std::string signature) {
    return PurchaseItem(std::move(shopPack), count, std::move(receipt), std::move(signature), false);
}

void ShopPresenter::ShowShopItemConfirmDialog(Pack shopPack) {
    // The event view may be inactive while the shop is open, so inactive nodes are searched too.
    // If the view or the event's row is not found, no dialog opens.
    const auto events = FindComponent<EventView>(Inactive::Include);
    if (const auto row = events ? events->GetEventContentView(shopPack->EventManagementId) : nullptr) {
        _view->PaidShopItemMissingConfirmDialog(shopPack, row->IsEventLocked());
    }
}

Task<> ShopPresenter::ShopItemConfirmDialog(Pack shopPack) {
    const auto events = FindComponent<EventView>(Inactive::Include);
    // The event list must be brought up to date before the box gacha is opened from it, so this
    // step is awaited.
    co_await events->UpdateEventListContents();
    events->ShowBoxGachaEvent(shopPack->EventManagementId);
}

} // namespace Quor
