#include "outgame/shop/sections/resouce_pack_list_item_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/weapons.h"
#include "outgame/shop/pack_display.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/veyras.h"
#include "rules/growth_utility.h"
#include "rules/queries/texts.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {

REGISTER_COMPONENT(ResoucePackListItemView);

namespace {

constexpr float ShortRowBalloonOffset = -50;
constexpr float FullRowBalloonOffset = -25;

} // namespace

void ResoucePackListItemView::SetData(Shared<Models::ShopPack> shopPack, bool isPaidShop) {
    _shopPack = shopPack;
    _itemNameText->SetText(TextManager::Get(shopPack->Name));
    _descriptionText->SetText(DescriptionOf(*shopPack));
    ShowPictures();
    CreateItemListContents(MasterUtility::GetShopItemList(shopPack->ShopItemGroupKey));
    ShowPrice(isPaidShop);
    _mask->SetActive(isPaidShop && ShopCatalogue::IsLimitReached(*shopPack, ShopCatalogue::RecordOf(*shopPack)));
}

Stream<Shared<Models::ShopPack>> ResoucePackListItemView::OnClickBuy() const {
    return _buyButton->OnClick().Map([this] { return _shopPack; });
}

void ResoucePackListItemView::ShowPictures() {
    const MasterData::ShopPack row = MasterUtility::GetShopPackID(_shopPack->Id);
    GameManager::BgLoader().GetBackgroundByResourceImages(_panelImage, row.ResourceImage());
    GameManager::BgLoader().GetBackgroundByResourceImages(_namePanelImage, row.NameResourceImage());
    ShowIcon(_packImage, _shopPack->IconImage);
}

void ResoucePackListItemView::ShowPrice(bool isPaidShop) {
    const Models::ShopPack& pack = *_shopPack;
    const bool costsItems = isPaidShop && pack.TierId < 1;
    ShowIcon(_advertisemenIcon, costsItems ? MasterUtility::GetItem(pack.PaymentItemId1).Icon() : "");
    if (costsItems) {
        _priceText->SetText(Utility::GetItemText(pack.PaymentItemId1, pack.PaymentItemQuantity1));
    } else if (pack.TierId > 0) {
        _priceText->SetText(ShopCatalogue::StorePriceText(pack));
    } else {
        _priceText->SetText(TextManager::GetUiText("ShopButtonFreeOpenText"));
    }
}

void ResoucePackListItemView::CreateItemListContents(const std::vector<MasterData::ShopItem>& items) {
    _iconClicks.Clear();
    HideAll(_itemIconList);
    HideAll(_equipIconList);
    HideAll(_charaIconList);
    HideAll(_spaceIconList);
    const int itemCount = static_cast<int>(items.size());
    _iconSecondArea->SetActive(itemCount > MaxColumn);
    for (int index = 0; index < itemCount; ++index) {
        const MasterData::Item item = MasterUtility::GetItem(items[index].ItemId());
        const Slot slot = SlotOf(index, itemCount);
        switch (item.Category()) {
        case LocalAppConst::ItemCategory::EquipmentId:
            SetEquipIcon(item, slot);
            break;
        case LocalAppConst::ItemCategory::VeyraId:
            SetCharaIcon(item, slot);
            break;
        default:
            SetItemIcon(items[index], slot);
        }
    }
    SetSpaceIcon(itemCount);
}

ResoucePackListItemView::Slot ResoucePackListItemView::SlotOf(int index, int itemCount) const {
    const float offset = itemCount < MaxColumn ? ShortRowBalloonOffset : FullRowBalloonOffset;
    if (index < MaxColumn) {
        return {_iconFirstArea, RewardBalloon::TailFor(index, std::min(itemCount, MaxColumn)), offset};
    }
    const int column = index - MaxColumn + 1;
    const bool isCentred = column == itemCount / 2 && column % 2 == 1;
    return {_iconSecondArea,
            isCentred ? BalloonTipView::TailPosition::Center : RewardBalloon::TailFor(column - 1, MaxColumn), offset};
}

void ResoucePackListItemView::SetItemIcon(const MasterData::ShopItem& line, const Slot& slot) {
    const Ref<ItemIconView> icon = TakeFromPool(_itemIconList, _itemIconOrigin, slot.Row);
    icon->RefreshIcon(line.ItemId(), GrowthUtility::GetShopItemValue(line, line.ItemQuantity()));
    icon->InteractableIconButton(true);
    BindBalloon(icon->OnClickItemIconButton(), icon->GetNode(), ItemExtensions::GetTip(line.ItemId()), slot);
}

void ResoucePackListItemView::SetEquipIcon(const MasterData::Item& item, const Slot& slot) {
    const Ref<EquipIconView> icon = TakeFromPool(_equipIconList, _equipIconOrigin, slot.Row);
    icon->RefreshIcon(item, MasterUtility::GetEquipment(item.Id()));
    icon->InteractableIconButton(true);
    BindBalloon(icon->OnClickEquipIconButton(), icon->GetNode(), ItemExtensions::GetTip(item.Id()), slot);
}

void ResoucePackListItemView::SetCharaIcon(const MasterData::Item& item, const Slot& slot) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(item.Value1());
    if (veyra.IsValid()) {
        const Ref<CharaIconView> icon = TakeFromPool(_charaIconList, _charaIconOrigin, slot.Row);
        icon->RefreshIcon(veyra, [] {});
        BindBalloon(icon->OnClickCharaIconButton(), icon->GetNode(), VeyraExtensions::GetName(veyra), slot);
    }
}

void ResoucePackListItemView::SetSpaceIcon(int itemCount) {
    if (itemCount > MaxColumn) {
        for (int place = itemCount; place < 2 * MaxColumn; ++place) {
            TakeFromPool(_spaceIconList, _spaceIconOrigin, _iconSecondArea);
        }
    }
}

void ResoucePackListItemView::BindBalloon(Stream<> clicks, Ref<Node> icon, std::string text, const Slot& slot) {
    _iconClicks += clicks.Subscribe(
        this, [=, this] { _balloonTip->Show(text, icon->Position(), {0, slot.BalloonOffset}, slot.Tail); });
}

} // namespace Quor
