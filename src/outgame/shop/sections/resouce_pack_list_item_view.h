#pragma once

#include "protocol/models/fwd.h"
#include "widgets/balloon_tip_view.h"

namespace Quor {

class Button;
class CharaIconView;
class Image;

/// The large panel of one pack: its pictures, its contents in two rows, and its price.
class ResoucePackListItemView final : public Component {
public:
    static constexpr int MaxColumn = 4;

    /// Outside a paid shop, a pack that the store does not sell shows as free.
    void SetData(Shared<Models::ShopPack> shopPack, bool isPaidShop);
    /// The pack that is shown at the moment of the click.
    Stream<Shared<Models::ShopPack>> OnClickBuy() const;

private:
    /// Where an icon stands, and how its balloon opens.
    struct Slot {
        Ref<Node> Row;
        BalloonTipView::TailPosition Tail;
        float BalloonOffset;
    };

    void ShowPictures();
    void ShowPrice(bool isPaidShop);
    void CreateItemListContents(const std::vector<MasterData::ShopItem>& items);
    Slot SlotOf(int index, int itemCount) const;
    void SetItemIcon(const MasterData::ShopItem& line, const Slot& slot);
    void SetEquipIcon(const MasterData::Item& item, const Slot& slot);
    void SetCharaIcon(const MasterData::Item& item, const Slot& slot);
    void SetSpaceIcon(int itemCount);
    void BindBalloon(Stream<> clicks, Ref<Node> icon, std::string text, const Slot& slot);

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
    Ref<BalloonTipView> _balloonTip;
    Ref<Node> _iconFirstArea;
    Ref<Node> _iconSecondArea;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<EquipIconView> _equipIconOrigin;
    Ref<CharaIconView> _charaIconOrigin;
    Ref<RectTransform> _spaceIconOrigin;
    FIELDS(_itemNameText, _descriptionText, _packImage, _panelImage, _namePanelImage, _buyButton, _priceText,
           _advertisemenIcon, _mask, _balloonTip, _iconFirstArea, _iconSecondArea, _itemIconOrigin, _equipIconOrigin,
           _charaIconOrigin, _spaceIconOrigin)

    Shared<Models::ShopPack> _shopPack;
    std::vector<Ref<ItemIconView>> _itemIconList;
    std::vector<Ref<EquipIconView>> _equipIconList;
    std::vector<Ref<CharaIconView>> _charaIconList;
    std::vector<Ref<RectTransform>> _spaceIconList;
    SubscriptionGroup _iconClicks;
};

} // namespace Quor
