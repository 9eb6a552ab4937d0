#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"

#include <functional>

namespace Quor {

class BuyItemEffectListView;
class GoldShopListItemView;

/// The server calls of the gold section. Both store the reply, and give whether there was one.
class GoldShopContentModel final : public NetworkModelBase {
public:
    Task<bool> RequestGetShopList();
    Task<bool> RequestGetEarnGoldInfo(int shopPackId, int count);
};

/// The gold section of the shop tab.
class GoldShopContentView final : public Kestrel::ViewBase<> {
public:
    /// Gives whether the gold was bought.
    using BuyCall = std::function<Task<bool>(Shared<Models::ShopPack>)>;

    /// Fills the section from the stored catalogue.
    void Initialize(BuyCall onClickBuy);
    bool IsNotTakenFreeGold() const;
    /// Shows the prices again after crystals were spent.
    void ResouceTextUpdate();

private:
    Task<> Buy(Ref<GoldShopListItemView> row, Shared<Models::ShopPack> pack);

    Ref<Node> _goldShopRoot;
    Ref<Node> _goldShopListRect;
    Ref<GoldShopListItemView> _goldShopListItemObj;
    Ref<BuyItemEffectListView> _effectView;
    FIELDS(_goldShopRoot, _goldShopListRect, _goldShopListItemObj, _effectView)

    std::vector<Ref<GoldShopListItemView>> _goldShopListItems;
    BuyCall _onClickBuyGold;
};

/// Sells the gold of the shop tab.
class GoldShopContentPresenter final : public Kestrel::PresenterBase {
public:
    using Pack = Shared<Models::ShopPack>;
    using PurchaseCall = std::function<Task<bool>(Pack pack, bool isSkipAd)>;

    void Initialize() override { IsInitialized = true; }

    /// Rebuilds the section. The first purchase call that it is given stays.
    void UpdateGoldShop(PurchaseCall purchaseItem);
    bool IsFreeGold() const { return _view->IsNotTakenFreeGold(); }

    /// These give whether gold was bought. The second sells an advertisement pack after a plain question.
    Task<bool> BuyGoldShop(Pack pack);
    Task<bool> BuyGoldShopADView(Pack pack);

private:
    Task<bool> ConfirmAndBuy(Pack pack);
    Task<bool> BuyForCrystals(Pack pack);
    Task<bool> PurchaseItem(Pack pack, bool isSkipAd);

    Ref<GoldShopContentView> _view;
    Ref<GoldShopContentModel> _model;
    FIELDS(_view, _model)

    PurchaseCall _purchaseItem;
};

} // namespace Quor
