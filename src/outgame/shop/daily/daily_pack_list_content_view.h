#pragma once

#include "engine/engine.h"
#include "rules/shop_catalogue.h"

namespace Quor {

class BalloonTipView;
class Button;
class DailyPackListContentView;
class ItemIconView;
class Text;

/// A pack of the daily pack dialog, and the row that shows it.
struct DailyPackContent {
    LocalAppConst::ShopsType ShopType = LocalAppConst::ShopsType::Daily;
    Shared<Models::ShopPack> ShopPack;
    Ref<DailyPackListContentView> ContentView;
};

/// The row of a special, daily or weekly pack: its contents, and the one button that suits its price and state.
class DailyPackListContentView final : public Component {
public:
    using ButtonType = LocalAppConst::ShopPackType;

    void SetData(const DailyPackContent& content, const SharedList<ShopCatalogue::Record>& userShopPacks);
    Stream<ButtonType> OnClickPackItemButton() const;
    void SetStopAdRecoverTimeCount(bool isStopped) { _isStopAdRecoverTimeCount = isStopped; }

private:
    void OnCreate() override;
    void ShowItems();
    void OnclickItemIcon(int index);
    ButtonType ChooseButton() const;
    void ShowButton();

    Ref<Text> _titleText;
    Ref<Text> _priceText;
    /// One for each `ButtonType`, in its order.
    std::vector<Ref<Button>> _packItemButtons;
    Ref<Text> _packItemBoughtText;
    Ref<Node> _adIcon;
    Ref<Text> _adText;
    std::vector<Ref<ItemIconView>> _itemIconList;
    Ref<Node> _grayout;
    Ref<BalloonTipView> _balloonTip;
    float _updateIntervalTime = 1;
    FIELDS(_titleText, _priceText, _packItemButtons, _packItemBoughtText, _adIcon, _adText, _itemIconList, _grayout,
           _balloonTip, _updateIntervalTime)

    LocalAppConst::ShopsType _shopType = LocalAppConst::ShopsType::Daily;
    ShopCatalogue::Pack _pack;
    ShopCatalogue::Record _record;
    bool _isStopAdRecoverTimeCount = false;
};

} // namespace Quor
