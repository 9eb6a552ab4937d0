#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"

#include <functional>

namespace Quor {

class Text;

/// The opener does the buying, since a battle and the home screen each have their own way.
struct CurrencyShopDialogParameter : DialogParameterBase {
    /// True when the pack was bought.
    std::function<Task<bool>(Shared<Models::ShopPack>)> Buy;
    /// Fetches the catalogue after a purchase. Empty when `Buy` does that itself.
    std::function<Task<bool>()> GetShopPackList;
};

/// A shop for one currency outside the shop tab: the player's balances, and a list of packs.
class CurrencyShopDialogView : public QuorDialogViewBase<CurrencyShopDialogParameter> {
public:
    /// Whether anything was bought since it last opened.
    bool IsBuy = false;

protected:
    CurrencyShopDialogView();

    void SetParameters(Shared<CurrencyShopDialogParameter> param) override;
    /// Makes a row for each pack, whose button calls `Buy`.
    virtual void CreateRows(Ref<Node> list) = 0;
    Task<> Buy(Shared<Models::ShopPack> pack);

private:
    void UpdateList();
    void UpdateCurrency();

    Ref<ScrollView> _scrollRect;
    Ref<Node> _shopListRect;
    Ref<Text> _crystalNum;
    Ref<Text> _goldNum;
    FIELDS(_scrollRect, _shopListRect, _crystalNum, _goldNum)
};

} // namespace Quor
