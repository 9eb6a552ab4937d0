/*
 * Splits the packs of a shop into tiles for single items and a paged panel for bundles. SetData
 * sorts the packs, fills the tiles and rebuilds the bundle list. ShowMultiPack then draws the
 * bundle at the pager's index, so the pager has to be set before it runs. Clicks from the tiles
 * and from the panel both leave through OnClickBuy, carrying the pack.
 */
#include "outgame/shop/sections/paid_stone_shop_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "outgame/shop/sections/pack_pager.h"
#include "outgame/shop/sections/resouce_pack_list_item_view.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/veyras.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(PaidStoneShopListItemView);
REGISTER_COMPONENT(PaidStoneShopView);

namespace {

using ShopCatalogue::EndOf;
using ShopCatalogue::Pack;
using ShopCatalogue::Packs;
using ShopCatalogue::RecordOf;

/// Those that are sold out go last, and those without a record are left out.
Packs SortPaidShopList(Packs packs) {
    // This comes before the partition, so that IsLimitReached is not handed a missing record.
    std::erase_if(packs, [](const Pack& pack) { return !RecordOf(*pack); });
    // Being stable, it keeps the given order within both halves: A, B, C with A sold out becomes
    // B, C, A.
    std::ranges::stable_partition(
        packs, [](const Pack& pack) { return !ShopCatalogue::IsLimitReached(*pack, RecordOf(*pack)); });
    return packs;
}

// Counts the lines of the group, not the quantities: one line of 50 pieces is still a single item.
bool IsMultiPack(const Models::ShopPack& pack) {
    return MasterUtility::GetShopItemList(pack.ShopItemGroupKey).size() > 1;
}

} // namespace

void PaidStoneShopListItemView::Initialize(Pack shopPack, std::function<void(Pack)> action) {
    _nameText->SetText(TextManager::Get(shopPack->Name));
    SetItemIcon(*shopPack);
    ShowIcon(_priceItemIcon, MasterUtility::GetItem(shopPack->PaymentItemId1).Icon());
    _priceText->SetText(shopPack->TierId > 0
                            ? ShopCatalogue::StorePriceText(*shopPack)
                            : Utility::GetItemText(shopPack->PaymentItemId1, shopPack->PaymentItemQuantity1));
    const auto record = RecordOf(*shopPack);
    _mask->SetActive(record && record->TotalPurchaseCount > 0);
    // Tiles are reused, and a listener left from an earlier pack would send that pack along with
    // the new one.
    _buyButton->RemoveAllListeners();
    _buyButton->OnClick().Subscribe(this, [shopPack, action] { action(shopPack); });
}

void PaidStoneShopListItemView::SetItemIcon(const Models::ShopPack& pack) {
    const MasterData::ShopItem line = MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey);
    // A pack with its own picture shows no quantity. Otherwise the first line supplies both icon
    // and quantity, such as x5 for 5 pieces.
    const bool hasPicture = !pack.IconImage.Text().empty();
    ShowIcon(_itemIcon, hasPicture ? pack.IconImage.Text() : MasterUtility::GetItem(line.ItemId()).Icon());
    _itemQuantityText->SetText(hasPicture ? "" : Format("x{0}", line.ItemQuantity()));
}

void PaidStoneShopView::OnCreate() {
    _curentMultiPack->OnClickBuy().Subscribe(this, [this](Pack pack) { OnClickBuy.Send(pack); });
    _pager->OnTurn.Subscribe(this, [this] { ShowMultiPack(); });
}

void PaidStoneShopView::SetData(const Packs& paidStoneList, const Models::Shop& shopData) {
    _titleText->SetText(TextManager::Get(shopData.Name));
    // Set before ShowMultiPack, which reads it to decide whether the bundle's term may be shown.
    _isShopTime = EndOf(shopData).has_value();
    SetRewardRemainingText(EndOf(shopData));

    _multiPackList.clear();
    // TakeFromPool looks at each tile's own active flag, so hiding the area alone would free no
    // tile for reuse.
    HideAll(_paidIconList);
    _singleItemArea->SetActive(false);
    for (const Pack& pack : SortPaidShopList(paidStoneList)) {
        if (IsMultiPack(*pack)) {
            _multiPackList.push_back(pack);
        } else {
            PaidShopIcon(pack);
        }
    }
    // Passing the old index keeps the page through a refresh. If the player was at index 2 and
    // only 2 bundles remain, the pager falls back to 0.
    _pager->SetPages(static_cast<int>(_multiPackList.size()), _pager->Index());
    ShowMultiPack();
}

void PaidStoneShopView::ChangeVeyraPack(int veyraId) {
    const std::vector<int> packIds = MasterUtility::GetShopPackIdsByVeyra(MasterUtility::GetVeyra(veyraId));
    // The order of the bundles decides, not that of the ids: with bundles 7 and 9 and ids 9 and 7,
    // bundle 7 is found. Without a match the page stays as it is.
    const auto named =
        std::ranges::find_first_of(_multiPackList, packIds, {}, [](const Pack& pack) { return pack->Id; });
    if (named != _multiPackList.end()) {
        _pager->SetPages(static_cast<int>(_multiPackList.size()), static_cast<int>(named - _multiPackList.begin()));
        ShowMultiPack();
    }
}

void PaidStoneShopView::PaidShopIcon(const Pack& pack) {
    _singleItemArea->SetActive(true);
    TakeFromPool(_paidIconList, _origin, _singleItemArea)->Initialize(pack, [this](Pack chosen) {
        OnClickBuy.Send(chosen);
    });
}

void PaidStoneShopView::ShowMultiPack() {
    _curentMultiPack->GetNode()->SetActive(!_multiPackList.empty());
    if (_multiPackList.empty()) {
        return;
    }
    const Pack pack = _multiPackList.at(_pager->Index());
    _curentMultiPack->SetData(pack, /*isPaidShop=*/true);
    if (!_isShopTime) {
        // Without a term for the whole shop, the remaining time changes with each page.
        SetRewardRemainingText(EndOf(*pack));
    }
}

void PaidStoneShopView::SetRewardRemainingText(std::optional<DateTime> endTime) {
    _limitPanel->SetActive(endTime.has_value());
    if (endTime) {
        _limitText->SetText(ShopCatalogue::TimeText(*endTime));
    }
}

} // namespace Quor
