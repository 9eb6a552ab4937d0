#pragma once

#include "app/network/renewal_pause.h"
#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "outgame/shop/shop_pack_data.h"

namespace Quor {

class Button;
class Image;
class Text;

/// The tile of a gold pack, for crystals or for an advertisement.
class GoldShopListItemView final : public Kestrel::ViewBase<> {
public:
    /// Removes every listener of the button.
    void Initialize(Shared<ShopPackData> shopPackData);
    void SetPriceText();

    bool IsAdView() const { return _shopPackData->IsAdView(); }
    /// The clicks that can buy: on a crystal pack, or on an advertisement pack with a view left.
    Stream<> OnClickBuyButton() const;

private:
    bool IsConsumType(ShopPackConsumType type) const { return _shopPackData->ConsumType == type; }
    void ShowAdViews();
    void SetADRecoverTimeText();
    void CountDown();

    Ref<Text> _goldValueText;
    Ref<Image> _itemIcon;
    Ref<Button> _buyButton;
    Ref<Node> _consumeItemRoot;
    Ref<Image> _priceItemIcon;
    Ref<Text> _priceText;
    Ref<Node> _adObjectRoot;
    Ref<Node> _adIconObject;
    Ref<Text> _adText;
    Ref<Node> _adCountRoot;
    Ref<Text> _adCountText;
    /// Covers the picture while no view is left.
    Ref<Node> _adEnableObject;
    Ref<Node> _adRecoverRoot;
    Ref<Text> _adRecoverText;
    float _updateIntervalTime = 1;
    FIELDS(_goldValueText, _itemIcon, _buyButton, _consumeItemRoot, _priceItemIcon, _priceText, _adObjectRoot,
           _adIconObject, _adText, _adCountRoot, _adCountText, _adEnableObject, _adRecoverRoot, _adRecoverText,
           _updateIntervalTime)

    Shared<ShopPackData> _shopPackData;
    Subscription _countdown;
    RenewalPause _renewalPause;
};

} // namespace Quor
