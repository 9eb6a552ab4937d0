#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

/// The shop tab.
// TODO(outgame/shop): the sections and their purchases.
class ShopPresenter final : public HomeUIPresenterBase {
public:
    // TODO(outgame/shop): play the agent's special move, telling the callback false at its start and true at its end.
    Task<> OugiEffect(int veyraId, std::function<void(bool)> callBack) { return {}; }

    void Initialize() override { IsInitialized = true; }
    void UpdateUI() override {}

    /// Rebuilds every section from the stored catalogue.
    void UpdateContent();
    Task<> UpdateShopUI(bool isGetShopList) { return {}; }
    void UpdateUseCrystalContent() {}
    bool IsFreeShopItem() const { return false; }
    void ScrollGoldShop() {}
    void ScrollCrystalShop() {}
    void ScrollVeyraShop(int veyraId) {}
    void ScrollVeyraGacha() {}
};

} // namespace Quor
