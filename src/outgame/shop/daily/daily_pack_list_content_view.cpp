/*
 * Draws one pack row and works out which of its buttons is visible. SetData stores the pack, its
 * shop type and the player's record, then fills the texts, icons and button from them;
 * ChooseButton makes the choice and ShowButton applies it. A timer started in OnCreate repeats
 * ShowButton for advertisement packs, so that the recovery time counts down and the button returns
 * by itself. Clicks leave as a ButtonType, for the owner to act on.
 */
#include "outgame/shop/daily/daily_pack_list_content_view.h"

#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/shop/pack_display.h"
#include "rules/growth_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {

REGISTER_COMPONENT(DailyPackListContentView);

namespace {

constexpr float BalloonOffset = 150;

} // namespace

void DailyPackListContentView::OnCreate() {
    for (int index = 0; const Ref<ItemIconView>& icon : _itemIconList) {
        // Each handler keeps its own slot: index++ runs once per icon, when the lambda is made, so
        // the first icon gets 0 and the second 1.
        icon->OnClickItemIconButton().Subscribe(this, [this, slot = index++] { OnclickItemIcon(slot); });
    }
    Streams::IntervalUnscaled(_updateIntervalTime).Subscribe(this, [this] {
        // The timer may tick before SetData has given a pack, hence the null test.
        if (_pack && _pack->AdsenseTimes > 0 && !_isStopAdRecoverTimeCount) {
            ShowButton();
        }
    });
}

void DailyPackListContentView::SetData(const DailyPackContent& content,
                                       const SharedList<ShopCatalogue::Record>& userShopPacks) {
    _shopType = content.ShopType;
    _pack = content.ShopPack;
    _record = ShopCatalogue::RecordOf(*_pack, userShopPacks);
    _titleText->SetText(TextManager::Get(_pack->Name));
    _priceText->SetText(ShopCatalogue::StorePriceText(*_pack));
    _grayout->SetActive(ShopCatalogue::IsLimitReached(*_pack, _record));
    ShowAdCaption(_adIcon, _adText, TextManager::GetUiText("PackItemADButtonText"));
    ShowItems();
    ShowButton();
}

Stream<DailyPackListContentView::ButtonType> DailyPackListContentView::OnClickPackItemButton() const {
    std::vector<Stream<ButtonType>> clicks;
    for (int index = 0; const Ref<Button>& button : _packItemButtons) {
        // A button's position in the list is its ButtonType, the same pairing that ShowButton
        // relies on, so reordering the list changes what a click means.
        clicks.push_back(button->OnClick().Map([type = static_cast<ButtonType>(index++)] { return type; }));
    }
    return Streams::Merge(clicks);
}

void DailyPackListContentView::ShowItems() {
    const std::vector<MasterData::ShopItem> lines = MasterUtility::GetShopItemList(_pack->ShopItemGroupKey);
    HideAll(_itemIconList);
    // With 5 lines and 4 icons the fifth line is not shown; with 2 lines the other 2 icons stay
    // hidden by HideAll.
    for (std::size_t index = 0; index < std::min(lines.size(), _itemIconList.size()); ++index) {
        const MasterData::ShopItem& line = lines[index];
        const Ref<ItemIconView> icon = _itemIconList[index];
        icon->GetNode()->SetActive(true);
        icon->RefreshIcon(line.ItemId(), GrowthUtility::GetShopItemValue(line, line.ItemQuantity()));
        icon->InteractableIconButton(true);
    }
}

void DailyPackListContentView::OnclickItemIcon(int index) {
    const Ref<ItemIconView> icon = _itemIconList.at(index);
    const int itemCount = static_cast<int>(MasterUtility::GetShopItemList(_pack->ShopItemGroupKey).size());
    _balloonTip->Show(ItemExtensions::GetDescription(icon->ItemId()), icon->GetNode()->Position(), {0, BalloonOffset},
                      RewardBalloon::TailFor(index, itemCount),
                      /*isBottom=*/true);
}

DailyPackListContentView::ButtonType DailyPackListContentView::ChooseButton() const {
    using enum LocalAppConst::ShopPackType;
    // The order matters. A reached limit wins over the rest, and outside the special tab an
    // advertisement pack is recognised before TierId is looked at: AdsenseTimes 3 gives AD or,
    // while a view recovers, Bought, even if TierId is 5.
    if (ShopCatalogue::IsLimitReached(*_pack, _record)) {
        return Bought;
    }
    if (_shopType == LocalAppConst::ShopsType::Special) {
        return _pack->TagValue1 != 0 ? AddRewardGet : MoveShop;
    }
    if (_pack->AdsenseTimes > 0) {
        return ShopCatalogue::AdRecoveryTime(*_pack, _record) ? Bought : AD;
    }
    return _pack->TierId > 0 ? Coin : Free;
}

void DailyPackListContentView::ShowButton() {
    const auto chosen = static_cast<std::size_t>(ChooseButton());
    for (std::size_t index = 0; index < _packItemButtons.size(); ++index) {
        _packItemButtons[index]->GetNode()->SetActive(index == chosen);
    }
    const auto recovery = ShopCatalogue::AdRecoveryTime(*_pack, _record);
    // Bought stands for two states, so its text tells them apart: the time left while a view
    // recovers, otherwise the plain bought text.
    _packItemBoughtText->SetText(recovery ? ShopCatalogue::AdRecoveryText(*recovery)
                                          : TextManager::GetUiText("PackItemBoughtButtonText"));
}

} // namespace Quor
