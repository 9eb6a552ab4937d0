#pragma once

#include "framework/core/initialization_guard.h"
#include "outgame/shell/home_ui_presenter_base.h"
#include "protocol/models/fwd.h"

#include <functional>

namespace Quor {

class ShopModel;
class ShopPackData;
class ShopView;

/// The shop tab: builds its sections from the stored catalogue, and runs their purchases.
class ShopPresenter final : public HomeUIPresenterBase {
public:
    using Pack = Shared<Models::ShopPack>;

    void Initialize() override;
    void UpdateUI() override { UpdateContent(); }

    /// Rebuilds every section.
    void UpdateContent();
    /// The same, after fetching the catalogue if asked.
    Task<> UpdateShopUI(bool isGetShopList);
    /// Rebuilds the sections whose prices tell whether the player can pay them.
    void UpdateUseItemContent();

    /// Whether a free treasure box or free gold waits.
    bool IsFreeShopItem() const;

    /// Scrolls to that shop if it sells gold or crystals.
    void ScrollShop(int chargeShopId);
    void ScrollGoldShop();
    void ScrollCrystalShop();
    void ScrollVeyraShop(int veyraId);
    void ScrollVeyraGacha();

    /// Buys on the server, and says so if a stack overflowed.
    Task<bool> PurchaseItem(Pack shopPack, int count, std::string receipt, std::string signature, bool isSkipAd);
    Task<bool> ExchangeItem(Pack shopPack, int count, std::string receipt, std::string signature);

    // From the confirmation to the last notice: shop_presenter_purchases.cpp.
    Task<> DoResoucePackShopPurchase(Pack shopPack);
    /// True when the crystals were bought.
    Task<bool> DoCrystalShopPurchase(Pack shopPack);
    /// A paid-stone or agent pack: for items or currency, and for money.
    Task<> PaidShopPurchase(Pack shopPack);
    Task<> DoPaidShopPurchase(Pack shopPack);
    Task<> DoSystemVoiceShopPurchase(Shared<ShopPackData> shopPackData);

    /// Plays an agent's special move and then announces the agent. The callback is told false when the move starts and
    /// true when it has ended.
    Task<> OugiEffect(int veyraId, std::function<void(bool)> callBack);

private:
    void UpdateGoldShop();
    void UpdateVeyraGachaShop();

    /// Offers the box gacha in which the pack's missing tickets are won.
    void ShowShopItemConfirmDialog(Pack shopPack);
    static Task<> ShopItemConfirmDialog(Pack shopPack);

    static Task<bool> ConfirmBuyPack(Pack shopPack);
    Task<bool> PurchaseOne(Pack shopPack) { return PurchaseItem(std::move(shopPack), 1, "", "", false); }
    Task<> ResoucePackShopPurchase(Pack shopPack);
    Task<> CrystalShopPurchase(Pack shopPack);
    Task<> PaidShopPurchaseEnd(Pack shopPack);
    Task<> SuccessSystemVoiceShopPurchase(Pack shopPack, bool isStone);
    Task<> OugiEffect(Pack shopPack);

    Ref<ShopView> _view;
    Ref<ShopModel> _model;
    FIELDS(_view, _model)

    InitializationGuard _initializing;
};

} // namespace Quor
