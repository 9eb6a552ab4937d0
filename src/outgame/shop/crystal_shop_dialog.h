#pragma once

#include "outgame/shop/currency_shop_dialog.h"

namespace Quor {

class Button;
class Image;

/// The row of a crystal pack.
class CrystalShopListItemView final : public Component {
public:
    void Initialize(const Models::ShopPack& pack);
    Stream<> OnClickBuyButton() const;

private:
    Ref<Text> _crystalCountText;
    Ref<Text> _description;
    Ref<Image> _itemIcon;
    Ref<Text> _priceText;
    Ref<Button> _buyButton;
    FIELDS(_crystalCountText, _description, _itemIcon, _priceText, _buyButton)
};

using CrystalShopDialogParameter = CurrencyShopDialogParameter;

/// The crystal shop outside the shop tab.
class CrystalShopDialogView final : public CurrencyShopDialogView {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/crystal_shop_dialog";

    /// Shows it until its close button is clicked, and gives whether anything was bought.
    static Task<bool> Show(CrystalShopDialogParameter parameter);

    /// Covers it while the store is busy.
    void SetMask(bool isActive) { _mask->SetActive(isActive); }

private:
    void Initialize() override;
    void CreateRows(Ref<Node> list) override;

    Ref<CrystalShopListItemView> _crystalShopListItemObj;
    Ref<Node> _mask;
    FIELDS(_crystalShopListItemObj, _mask)
};

} // namespace Quor
