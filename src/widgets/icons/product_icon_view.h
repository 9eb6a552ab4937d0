#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/items.h"

#include <functional>
#include <string>

namespace Quor {

class BalloonTipView;
class Button;
class EquipIconView;
class Image;
class ItemIconView;
class Text;

/// A prize of a box gacha, and how many draws of it are left.
struct BoxGachaItem {
    MasterData::Item ShowItem;
    int CurrentCount = 0;
    int MaxCount = 0;
    int DrawQuantity = 0;
};

/// The tile of an exchange offer with its price, or of a box prize with its stock. Its template is
/// "ui/widgets/product_icon".
class ProductIconView final : public Component {
public:
    /// Told the icon's position.
    using LongClickAction = std::function<void(Vector3)>;
    using ClickAction = std::function<void()>;

    /// Shows the pack's first item. A pack without items changes nothing.
    void SetData(Shared<Models::ShopPack> product, Ref<BalloonTipView> balloonTipView,
                 LongClickAction onLongClickIcon = {}, ClickAction onClickIcon = {});
    /// With `isBallonTip` a click also shows the prize's description.
    void SetData(const BoxGachaItem& product, Ref<BalloonTipView> balloonTipView, LongClickAction onLongClickIcon = {},
                 ClickAction onClickIcon = {}, bool isBallonTip = true);

    /// Shows a pack's price and cover again, after an exchange.
    void IconUpdate();
    /// An empty text hides the label.
    void SetTimeText(std::string timeText);
    void OnclickItemIcon(int itemId, Vector3 position);

private:
    void OnCreate() override;

    /// Gives the button of the icon that suits the item.
    Ref<Button> ShowItem(const MasterData::Item& item, int itemCount);
    void BindIcon(Ref<Button> button, int pressTime, LongClickAction onLongClickIcon, ClickAction onClickIcon);
    void SetImage();
    void SetConsumptionText(int itemId, int payCount);
    void SetMask();
    void ShowBalloon(std::string text, Vector3 position);

    Ref<Text> _consumption;
    OptionalRef<Image> _consumptionImage;
    Ref<ItemIconView> _itemIcon;
    Ref<EquipIconView> _equipIcon;
    OptionalRef<Node> _mask;
    OptionalRef<Button> _maskButton;
    OptionalRef<Text> _maskText;
    OptionalRef<Text> _remainTimeText;
    FIELDS(_consumption, _consumptionImage, _itemIcon, _equipIcon, _mask, _maskButton, _maskText, _remainTimeText)

    Shared<Models::ShopPack> _shopPack;
    /// What a covered tile says.
    std::string _whyNotSold;
    Ref<BalloonTipView> _balloonTipView;
    SubscriptionGroup _iconActions;
};

/// One line of a box's prizes or of a draw's results. Its tiles are the nodes "productIconList": product icons for
/// prizes, and for results anything that holds an equipment icon. Tiles beyond the list are hidden.
class ProductItemLineContentView final : public Component {
public:
    void SetData(const std::vector<BoxGachaItem>& prizes, Ref<BalloonTipView> balloonTipView);
    void SetData(const std::vector<Shared<Models::ItemObject>>& items);

private:
    /// These give whether there is anything to show.
    static bool SetProductIcon(Ref<Node> tile, const BoxGachaItem& prize, Ref<BalloonTipView> balloonTipView);
    static bool SetGachaIcon(Ref<Node> tile, const Models::ItemObject& item);

    std::vector<Ref<Node>> _productIconList;
    FIELDS(_productIconList)
};

} // namespace Quor
