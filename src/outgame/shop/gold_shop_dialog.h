#pragma once

#include "outgame/shop/currency_shop_dialog.h"

namespace Quor {

class GoldShopListItemView;

using GoldShopDialogParameter = CurrencyShopDialogParameter;

/// The gold shop outside the shop tab.
class GoldShopDialogView final : public CurrencyShopDialogView {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/gold_shop_dialog";

    /// Shows it until its close button is clicked.
    static Task<> Show(GoldShopDialogParameter parameter);
    /// True when the advertisement for gold was watched to its end.
    static Task<bool> ShowAds();

private:
    void CreateRows(Ref<Node> list) override;

    Ref<GoldShopListItemView> _goldShopListItemObj;
    FIELDS(_goldShopListItemObj)
};

} // namespace Quor
