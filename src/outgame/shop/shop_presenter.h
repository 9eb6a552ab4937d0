#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

/// The shop tab.
// TODO(outgame/shop): the sections and their purchases.
class ShopPresenter final : public HomeUIPresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
    void UpdateUI() override {}

    /// Rebuilds every section from the stored catalogue.
    void UpdateContent() {}
    Task<> UpdateShopUI(bool isGetShopList) { return {}; }
    void UpdateUseCrystalContent() {}
    bool IsFreeShopItem() const { return false; }
    void ScrollGoldShop() {}
    void ScrollCrystalShop() {}
};

} // namespace Quor
