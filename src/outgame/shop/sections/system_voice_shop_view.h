#pragma once

#include "engine/engine.h"

namespace Quor {

class Button;
class ItemIconView;
class ShopPackData;
class Text;

/// The row of one voice pack.
class SystemVoiceShopListItemView final : public Component {
public:
    void Refresh(Shared<ShopPackData> data);

    /// A click on the button or the icon, until the pack's limit is reached.
    Subject<Shared<ShopPackData>> OnClickBuyButton;

private:
    void OnCreate() override;
    void SetPriceText(const ShopPackData& data);

    Ref<Text> _voiceNameText;
    Ref<Text> _priceText;
    Ref<Node> _stoneIcon;
    Ref<ItemIconView> _itemIconView;
    Ref<Button> _buyButton;
    Ref<Node> _dissableScreen;
    FIELDS(_voiceNameText, _priceText, _stoneIcon, _itemIconView, _buyButton, _dissableScreen)

    Shared<ShopPackData> _shopPackData;
};

/// The voice packs of the stored catalogue, as a section. The shop tab does not hold it.
class SystemVoiceShopView final : public Component {
public:
    void UpdateSystemVoiceShop();
    Stream<> OnClickTipsButton() const;

    Subject<Shared<ShopPackData>> OnClickSystemVoiceBuyButton;

private:
    Ref<Button> _tipsButton;
    Ref<SystemVoiceShopListItemView> _baseSystemVoiceShopListItemView;
    FIELDS(_tipsButton, _baseSystemVoiceShopListItemView)

    std::vector<Ref<SystemVoiceShopListItemView>> _systemVoiceShopListItems;
    SubscriptionGroup _rowClicks;
};

} // namespace Quor
