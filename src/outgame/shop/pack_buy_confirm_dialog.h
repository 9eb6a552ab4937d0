#pragma once

#include "app/dialogs/dialog_const.h"
#include "outgame/shop/buy_confirm_dialog_base.h"

namespace Quor {

class RectTransform;

struct PackBuyConfirmDialogParameter : DialogParameterBase {
    Shared<Server::Models::ShopPack> ShopPack;
    /// One count for each line of the pack.
    std::vector<int> BuyItemCountList;
    /// The least size: the dialog grows to hold its rows.
    Size DialogSize = Size::Small;
};

/// Asks before a pack is bought.
class PackBuyConfirmDialogView final : public WithDialogParameter<BuyConfirmDialogBase, PackBuyConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/pack_buy_confirm_dialog";

    /// Shows it until its buy button (true) or its close button is clicked.
    static Task<bool> Ask(Shared<PackBuyConfirmDialogParameter> param);
    /// The same, with the quantities of the player's level.
    static Task<bool> Ask(Shared<Server::Models::ShopPack> pack, Size dialogSize = Size::Small);

private:
    void SetParameters(Shared<PackBuyConfirmDialogParameter> param) override;
    void ShowContents(const Models::ShopPack& pack);
    void ShowPackPrice(const Models::ShopPack& pack);
    void Resize(Size leastSize);

    Ref<RectTransform> _dialogRect;
    Ref<Text> _subTitleText;
    Ref<Text> _buyConfirmMessageText;
    FIELDS(_dialogRect, _subTitleText, _buyConfirmMessageText)
};

} // namespace Quor
