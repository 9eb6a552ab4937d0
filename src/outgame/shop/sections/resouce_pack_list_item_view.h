#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"

namespace Quor {

class Button;
class Image;
class RewardIconsView;
class Text;

/// The large panel of one pack: its pictures, its contents in two rows, and its price.
class ResoucePackListItemView final : public Component {
public:
    /// Outside a paid shop, a pack that the store does not sell shows as free.
    void SetData(Shared<Models::ShopPack> shopPack, bool isPaidShop);
    /// The pack that is shown at the moment of the click.
    Stream<Shared<Models::ShopPack>> OnClickBuy() const;

private:
    void OnCreate() override;
    void ShowPictures();
    void ShowPrice(bool isPaidShop);
    void CreateItemListContents();

    Ref<Text> _itemNameText;
    Ref<Text> _descriptionText;
    Ref<Image> _packImage;
    Ref<Image> _panelImage;
    Ref<Image> _namePanelImage;
    Ref<Button> _buyButton;
    Ref<Text> _priceText;
    /// The icon of the item paid with.
    Ref<Image> _advertisemenIcon;
    Ref<Node> _mask;
    Ref<RewardIconsView> _itemIcons;
    FIELDS(_itemNameText, _descriptionText, _packImage, _panelImage, _namePanelImage, _buyButton, _priceText,
           _advertisemenIcon, _mask, _itemIcons)

    Shared<Models::ShopPack> _shopPack;
};

} // namespace Quor
