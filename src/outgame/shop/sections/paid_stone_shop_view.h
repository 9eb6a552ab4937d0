#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "rules/shop_catalogue.h"

namespace Quor {

class Button;
class Image;
class PackPager;
class ResoucePackListItemView;
class Text;

/// The tile of a pack of one item.
class PaidStoneShopListItemView final : public Component {
public:
    /// Replaces every listener of the button.
    void Initialize(ShopCatalogue::Pack shopPack, std::function<void(ShopCatalogue::Pack)> action);

private:
    void SetItemIcon(const Models::ShopPack& pack);

    Ref<Text> _nameText;
    Ref<Image> _itemIcon;
    Ref<Text> _itemQuantityText;
    Ref<Image> _priceItemIcon;
    Ref<Text> _priceText;
    Ref<Button> _buyButton;
    Ref<Node> _mask;
    FIELDS(_nameText, _itemIcon, _itemQuantityText, _priceItemIcon, _priceText, _buyButton, _mask)
};

/// A paid-stone shop, or the agent shop: tiles for its single items, and one panel that pages through its bundles.
class PaidStoneShopView final : public Kestrel::ViewBase<> {
public:
    void SetData(const ShopCatalogue::Packs& paidStoneList, const Models::Shop& shopData);
    /// Turns to the first bundle that the agent's row names.
    void ChangeVeyraPack(int veyraId);

    Subject<ShopCatalogue::Pack> OnClickBuy;

private:
    void OnCreate() override;
    void PaidShopIcon(const ShopCatalogue::Pack& pack);
    void ShowMultiPack();
    void SetRewardRemainingText(std::optional<DateTime> endTime);

    Ref<Text> _titleText;
    Ref<Node> _limitPanel;
    Ref<Text> _limitText;
    Ref<PaidStoneShopListItemView> _origin;
    Ref<Node> _singleItemArea;
    Ref<ResoucePackListItemView> _curentMultiPack;
    Ref<PackPager> _pager;
    FIELDS(_titleText, _limitPanel, _limitText, _origin, _singleItemArea, _curentMultiPack, _pager)

    std::vector<Ref<PaidStoneShopListItemView>> _paidIconList;
    ShopCatalogue::Packs _multiPackList;
    /// The shop has a term, which is shown rather than that of the bundle.
    bool _isShopTime = false;
};

} // namespace Quor
