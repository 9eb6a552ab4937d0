#pragma once

#include "outgame/shop/buy_confirm_dialog_base.h"

namespace Quor {

struct ShopBuyConfirmDialogParameter : DialogParameterBase {
    Shared<Server::Models::ShopPack> ShopPack;
};

/// Asks before gold is bought. It shows the amounts in `EarnGoldInfoDataStore`, so fetch those first.
class ShopBuyConfirmDialogView final : public WithDialogParameter<BuyConfirmDialogBase, ShopBuyConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/shop_buy_confirm_dialog";

    /// An advertisement takes the place of the price.
    bool IsShowAD = false;

private:
    void SetParameters(Shared<ShopBuyConfirmDialogParameter> param) override;
    void ShowAdvertisement();

    Ref<Text> _buyDetailText;
    Ref<Node> _adIcon;
    FIELDS(_buyDetailText, _adIcon)
};

} // namespace Quor
