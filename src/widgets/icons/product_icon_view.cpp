/*
 * Shows a shop product or a box gacha prize on a tile and binds what a click and a long press do.
 * Both SetData overloads go through ShowItem, which picks the equipment or item icon, and
 * BindIcon, which replaces the earlier handlers. _shopPack tells the two uses apart: with a shop
 * product IconUpdate can redo price and mask at a later time, and with a prize it is null and
 * IconUpdate does nothing. The line view fills a fixed row of tiles and hides those without
 * content.
 */
#include "widgets/icons/product_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/long_press.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "rules/queries/texts.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(ProductIconView);
REGISTER_COMPONENT(ProductItemLineContentView);

namespace {

constexpr float ProductTipOffset = 150;

} // namespace

void ProductIconView::OnCreate() {
    if (_maskButton) {
        // _whyNotSold is read at the click, so the balloon gives the reason that SetMask stored
        // last.
        _maskButton->OnClick().Subscribe(this, [this] { ShowBalloon(_whyNotSold, _itemIcon->GetNode()->Position()); });
    }
}

void ProductIconView::SetData(Shared<Models::ShopPack> product, Ref<BalloonTipView> balloonTipView,
                              LongClickAction onLongClickIcon, ClickAction onClickIcon) {
    _balloonTipView = balloonTipView;
    const MasterData::ShopItem first = MasterUtility::GetShopItemFirst(product->ShopItemGroupKey);
    // A group without a first item leaves the tile as it was, apart from the balloon view stored
    // above.
    if (!first.IsValid()) {
        return;
    }
    _shopPack = product;
    // ShowItem returns the button of the icon it has just activated, so the handlers land on the
    // visible one.
    BindIcon(ShowItem(MasterUtility::GetItem(first.ItemId()), first.ItemQuantity()),
             MasterUtility::GetConstInt("long_press_icon_time"), std::move(onLongClickIcon), std::move(onClickIcon));
    // SetImage and IconUpdate both read _shopPack, so they have to follow its assignment.
    SetImage();
    IconUpdate();
    GetNode()->SetActive(true);
}

void ProductIconView::SetData(const BoxGachaItem& product, Ref<BalloonTipView> balloonTipView,
                              LongClickAction onLongClickIcon, ClickAction onClickIcon, bool isBallonTip) {
    _balloonTipView = balloonTipView;
    // Clears the product of an earlier use, so that a later IconUpdate cannot replace the counter
    // with a price. The counter uses the price text: 3 of 10 reads "3/10".
    _shopPack = nullptr;
    _consumption->SetText(Format("{0}/{1}", product.CurrentCount, product.MaxCount));
    const Ref<Button> button = ShowItem(product.ShowItem, product.DrawQuantity);
    BindIcon(button, 0, std::move(onLongClickIcon), std::move(onClickIcon));
    if (isBallonTip) {
        // Has to come after BindIcon, which clears _iconActions. It runs in addition to
        // onClickIcon, and the id is copied because the product reference may be gone by the time
        // of the click.
        _iconActions += button->OnClick().Subscribe(
            this, [this, button, id = product.ShowItem.Id()] { OnclickItemIcon(id, button->GetNode()->Position()); });
    }
    GetNode()->SetActive(true);
}

void ProductIconView::IconUpdate() {
    if (_shopPack) {
        SetConsumptionText(_shopPack->PaymentItemId1, _shopPack->PaymentItemQuantity1);
        SetMask();
    }
}

void ProductIconView::SetTimeText(std::string timeText) {
    if (_remainTimeText) {
        // Tested before the next line moves the text away. An empty text hides the label.
        _remainTimeText->GetNode()->SetActive(!timeText.empty());
        _remainTimeText->SetText(std::move(timeText));
    }
}

void ProductIconView::OnclickItemIcon(int itemId, Vector3 position) {
    ShowBalloon(ItemExtensions::GetDescription(itemId), position);
}

Ref<Button> ProductIconView::ShowItem(const MasterData::Item& item, int itemCount) {
    const bool isEquipment = item.Category() == LocalAppConst::ItemCategory::EquipmentId;
    _equipIcon->GetNode()->SetActive(isEquipment);
    _itemIcon->GetNode()->SetActive(!isEquipment);
    if (isEquipment) {
        // The count is not passed on for equipment; it reaches only the item icon below.
        _equipIcon->RefreshIcon(item, MasterUtility::GetEquipment(item.Id()), /*level=*/1, /*isViewStar=*/false);
        _equipIcon->InteractableIconButton(true);
        return _equipIcon->EquipIconButton();
    }
    _itemIcon->RefreshIcon(item.Id(), itemCount);
    _itemIcon->InteractableIconButton(true);
    return _itemIcon->ItemIconButton();
}

void ProductIconView::BindIcon(Ref<Button> button, int pressTime, LongClickAction onLongClickIcon,
                               ClickAction onClickIcon) {
    // Without this a reused tile would also run the handlers of the product it showed before.
    _iconActions.Clear();
    if (onLongClickIcon) {
        _iconActions += LongPress::Of(button, pressTime).Subscribe(this, [button, onLongClickIcon] {
            // The position is read when the press fires, so it is right even if the tile has moved
            // since binding.
            onLongClickIcon(button->GetNode()->Position());
        });
    }
    if (onClickIcon) {
        _iconActions += button->OnClick().Subscribe(this, std::move(onClickIcon));
    }
}

void ProductIconView::SetImage() {
    // Without a valid payment item the picture stays unchanged.
    if (_consumptionImage && MasterUtility::GetItem(_shopPack->PaymentItemId1).IsValid()) {
        GameManager::IconLoader().LoadItemIcon(_consumptionImage, _shopPack->PaymentItemId1);
    }
}

void ProductIconView::SetConsumptionText(int itemId, int payCount) {
    const auto held = GetDataStore<UserItemsDataStore>()->GetUserItemByItemId(itemId);
    // Holding exactly the price is enough: 10 held for a price of 10 is not red. Without a record
    // of the item the price is red.
    _consumption->SetText(Format(held && held->ItemCount >= payCount ? "{0}" : "<color=red>x{0}</color>", payCount));
}

void ProductIconView::SetMask() {
    // A PurchaseLimit of 0 or less means no limit, and the purchase record is then not looked up.
    const bool isSoldOut =
        _shopPack->PurchaseLimit > 0 && ShopCatalogue::IsLimitReached(*_shopPack, ShopCatalogue::RecordOf(*_shopPack));
    const bool isOwned = ShopCatalogue::HoldsOwnedAgent(*_shopPack);
    // Owned wins over sold out when both hold, here and in the mask's label below.
    _whyNotSold = TextManager::Get(isOwned ? "veyra_pack_already_have_veyra_mes_text" : "exchange_limit_text");
    if (_mask) {
        _mask->SetActive(isSoldOut || isOwned);
        _maskText->SetKey(isOwned ? "ShopOwned" : "ShopSoldOut");
    }
}

void ProductIconView::ShowBalloon(std::string text, Vector3 position) {
    _balloonTipView->SetMoucePointerShow(std::move(text), position, ProductTipOffset);
}

void ProductItemLineContentView::SetData(const std::vector<BoxGachaItem>& prizes, Ref<BalloonTipView> balloonTipView) {
    // Walks the tiles and not the prizes. With 5 tiles and 3 prizes the last two tiles are hidden,
    // and prizes beyond the last tile are not shown.
    for (std::size_t index = 0; index < _productIconList.size(); ++index) {
        const Ref<Node> tile = _productIconList[index];
        tile->SetActive(index < prizes.size() && SetProductIcon(tile, prizes[index], balloonTipView));
    }
}

void ProductItemLineContentView::SetData(const std::vector<Shared<Models::ItemObject>>& items) {
    for (std::size_t index = 0; index < _productIconList.size(); ++index) {
        const Ref<Node> tile = _productIconList[index];
        // The bounds test has to stand first, because && then skips reading items[index] past the
        // end.
        tile->SetActive(index < items.size() && SetGachaIcon(tile, *items[index]));
    }
}

bool ProductItemLineContentView::SetProductIcon(Ref<Node> tile, const BoxGachaItem& prize,
                                                Ref<BalloonTipView> balloonTipView) {
    // False makes the caller hide the tile, which then keeps its earlier content unseen.
    if (!prize.ShowItem.IsValid()) {
        return false;
    }
    tile->GetComponent<ProductIconView>()->SetData(prize, balloonTipView);
    return true;
}

bool ProductItemLineContentView::SetGachaIcon(Ref<Node> tile, const Models::ItemObject& item) {
    if (item.ItemId < 1) {
        return false;
    }
    // Inactive ones are included because the caller activates the tile only after this returns,
    // and a search of active nodes alone could miss the icon of a hidden tile.
    tile->GetComponentInChildren<EquipIconView>(Inactive::Include)
        ->RefreshIcon(MasterUtility::GetItem(item.ItemId), MasterUtility::GetEquipment(item.ItemId), /*level=*/1,
                      /*isViewStar=*/true, /*isViewMaxLevel=*/false, /*isShowLevel=*/true, item.ItemCount,
                      /*useItemIcon=*/true);
    return true;
}

} // namespace Quor
