/*
 * Draws one pack on a large panel. SetData stores the pack, and the helpers it calls read that
 * stored pack to fill the pictures, the reward icons and the price. The panel is meant to be
 * refilled: OnCreate sets the balloon rule once, and the click stream looks up the pack anew for
 * each click.
 */
#include "outgame/shop/sections/resouce_pack_list_item_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/layout_groups.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shop_packs.h"
#include "rules/growth_utility.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/reward_icons_view.h"
#include "widgets/reward_balloon.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ResoucePackListItemView);

namespace {

constexpr float ShortRowBalloonOffset = -50;
constexpr float FullRowBalloonOffset = -25;
constexpr int MaxColumn = 4;

BalloonTipView::TailPosition TailFor(int index, int count) {
    if (index < MaxColumn) {
        // The tail is worked out for the row's real length: with 3 items, index 2 is placed as 2
        // of 3, and with 6 items as 2 of 4.
        return RewardBalloon::TailFor(index, std::min(count, MaxColumn));
    }
    // Columns of the second row count from 1, so index 4 is column 1. Outside the centred case it
    // is placed as 0 of 4, as if the row were full.
    const int column = index - MaxColumn + 1;
    const bool isCentred = column == count / 2 && column % 2 == 1;
    return isCentred ? BalloonTipView::TailPosition::Center : RewardBalloon::TailFor(column - 1, MaxColumn);
}

} // namespace

void ResoucePackListItemView::OnCreate() {
    _itemIcons->OpeningOf = [](int index, int count) {
        // The offset depends on the total: 3 items use -50, while 4 or more use -25 in both rows.
        const float offset = count < MaxColumn ? ShortRowBalloonOffset : FullRowBalloonOffset;
        return RewardIconsView::Opening{TailFor(index, count), offset};
    };
}

void ResoucePackListItemView::SetData(Shared<Models::ShopPack> shopPack, bool isPaidShop) {
    // Stored first, because the helpers below take the pack from this field and not from an
    // argument.
    _shopPack = shopPack;
    _itemNameText->SetText(TextManager::Get(shopPack->Name));
    _descriptionText->SetText(TextManager::Get(shopPack->Description));
    ShowPictures();
    CreateItemListContents();
    ShowPrice(isPaidShop);
    _mask->SetActive(isPaidShop && ShopCatalogue::IsLimitReached(*shopPack, ShopCatalogue::RecordOf(*shopPack)));
}

Stream<Shared<Models::ShopPack>> ResoucePackListItemView::OnClickBuy() const {
    // The field is read when the click arrives, so one subscription goes on working after SetData
    // has changed the pack.
    return _buyButton->OnClick().Map([this] { return _shopPack; });
}

void ResoucePackListItemView::ShowPictures() {
    // The two panel backgrounds come from the master data row with the pack's id, the pack's own
    // picture from the model.
    const MasterData::ShopPack row = MasterUtility::GetShopPackID(_shopPack->Id);
    GameManager::BgLoader().GetBackgroundByResourceImages(_panelImage, row.ResourceImage());
    GameManager::BgLoader().GetBackgroundByResourceImages(_namePanelImage, row.NameResourceImage());
    ShowIcon(_packImage, _shopPack->IconImage);
}

void ResoucePackListItemView::ShowPrice(bool isPaidShop) {
    const Models::ShopPack& pack = *_shopPack;
    // With a TierId of 0, a paid shop asks for items and other shops show the free text. A TierId
    // of 3 shows the store price in both.
    const bool costsItems = isPaidShop && pack.TierId < 1;
    // The empty name hides the icon for store prices and free packs, also when the panel showed an
    // item price before.
    ShowIcon(_advertisemenIcon, costsItems ? MasterUtility::GetItem(pack.PaymentItemId1).Icon() : "");
    if (costsItems) {
        _priceText->SetText(Utility::GetItemText(pack.PaymentItemId1, pack.PaymentItemQuantity1));
    } else if (pack.TierId > 0) {
        _priceText->SetText(ShopCatalogue::StorePriceText(pack));
    } else {
        _priceText->SetText(TextManager::GetUiText("ShopButtonFreeOpenText"));
    }
}

void ResoucePackListItemView::CreateItemListContents() {
    const auto contents =
        GrowthUtility::GetShopItemObjects(MasterUtility::GetShopItemList(_shopPack->ShopItemGroupKey));
    // A short row is centred, and a second one starts under the first.
    _itemIcons->GetComponent<Grid>()->SetColumns(std::min(contents.Count(), MaxColumn));
    _itemIcons->SetRewards(contents);
}

} // namespace Quor
