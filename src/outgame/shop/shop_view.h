#pragma once

#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "framework/core/view_base.h"
#include "protocol/master_const.h"
#include "rules/shop_catalogue.h"

#include <functional>
#include <map>

namespace Quor {

class Button;
class BuyItemEffectListView;
class CostumeTicketShopListItemView;
class EventShopView;
class GachaPanelView;
class GoldShopContentPresenter;
class Image;
class PaidStoneShopView;
class PassShopView;
class RectTransform;
class ResoucePackShopView;
class ScrollView;
class Text;
class TreasureBoxContentPresenter;
class TreasureBoxData;

/// The shop tab's one long list of sections. Each builder fills or hides its section from the stored catalogue.
class ShopView final : public Kestrel::ViewBase<> {
public:
    using Pack = ShopCatalogue::Pack;
    using GoldCall = std::function<Task<bool>(Pack pack, bool isSkipAd)>;
    using ExchangeCall = std::function<Task<bool>(Pack pack, int count, std::string receipt, std::string signature)>;

    /// What the `TargetValue` of a shop lists.
    using ShopTargetType = MasterConst::ShopTargetType;

    void Initialize();

    /// Orders the sections by the priorities of their shops.
    void SetShopObjects();
    void ScrollCrystalShop();
    /// To the resource pack with these contents.
    void ScrollResoucePack(int shopItemGroupKey);
    void ScrollGoldShop();
    void ScrollPaidShop();
    /// With an id above 0 it also turns to that agent's pack.
    void ScrollVeyraShop(int veyraId);
    void ScrollVeyraGacha();
    /// The tab has no such section.
    void ScrollSystemVoiceShop() {}

    bool IsNotTakenFreeShopItem() const;
    void PlayCrystalEffect();
    /// Says that the crystals are short, and scrolls to their packs if the player wants more.
    Task<> OfferCrystalShop();

    // Packs and currencies: shop_view_sections.cpp.
    void UpdateResoucePack();
    void UpdateCostumeShop();
    void UpdatePass();
    void UpdateCostumeTicketShop();
    void UpdateCrytalShop();
    void UpdatePaidStoneShop();
    void UpDataVeyraPackShop();
    void UpdateGoldShop(GoldCall purchaseItem);
    Task<> PaidShopItemMissingConfirmDialog(Pack shopPack, bool isEventLocked);

    // Treasure boxes: shop_view_gacha.cpp.
    void UpdateTreasureBox();
    void UpdateEventShop();
    void UpdateVeyraGachaShop(ExchangeCall purchaseItem);

    Subject<Pack> BuyResoucePackObservable;
    Subject<Pack> BuyCrystalObservable;
    Subject<Pack> BuyCostumeTicketObservable;
    /// A paid-stone or agent pack that the player can pay for.
    Subject<Pack> BuyPaidShopObservable;
    /// One that the player cannot pay for.
    Subject<Pack> ShopItemConfirmEventLockObservable;
    /// One whose missing tickets the player wants to win.
    Subject<Pack> ShopItemConfirmObservable;

    std::function<Task<bool>(Pack)> PurchaseAdSkip;
    bool IsInitialized = false;

private:
    /// Empty for a kind of shop that the tab does not show.
    Ref<Node> SectionOf(LocalAppConst::ShopType type) const;
    void ScrollTo(LocalAppConst::ShopType type);
    /// True when an event has ended, of which the home tab tells the player.
    static Task<bool> ChackEventLeaving();

    void ShowPaidShop(Ref<PaidStoneShopView> section, const Shared<Models::Shop>& shop);
    Task<> PaidShopIconAction(Pack pack);
    Task<> OfferGoldShop();

    Ref<EventShopView> EventShopPanel(const Models::Shop& shop);
    /// Shows the agent that an event shop is about.
    static Task<> ShopTarget(Shared<Models::Shop> shop);
    void ShowVeyraGacha(const Shared<Models::Gacha>& gacha, const Shared<Models::Gacha>& pairGacha);
    Task<> PlayVeyraGacha(Shared<TreasureBoxData> offer);
    Task<> ShowVeyraGachaOdds(std::string provideList);
    void ShowExchange(const Shared<Models::Shop>& shop, ExchangeCall purchaseItem);
    Task<> OnClickExchangeEvent(ExchangeCall purchaseItem, int payId);
    void ShowTokenCount(int itemId);

    Ref<ScrollView> _scroll;
    Ref<ResoucePackShopView> _resoucePackRoot;
    Ref<Node> _seasonPassRoot;
    Ref<PassShopView> _passShopView;
    Ref<TreasureBoxContentPresenter> _treasureBoxContentPresenter;
    Ref<Node> _costumeShopRoot;
    Ref<Node> _costumeTicketShopRoot;
    std::vector<Ref<CostumeTicketShopListItemView>> _costumeTicketShopListItems;
    Ref<Node> _crystalShopRoot;
    Ref<GoldShopContentPresenter> _goldShopPresenter;
    /// The originals of the paid-stone and event shops, whose copies share one section.
    Ref<PaidStoneShopView> _paidStoneShop;
    Ref<EventShopView> _eventShopOrigin;
    Ref<Node> _eventShopParentTransform;
    Ref<PaidStoneShopView> _veyraPackShop;
    Ref<Node> _veyraGachaTransform;
    Ref<GachaPanelView> _veyraGachaPanel;
    Ref<Node> _veyraGachaParent;
    Ref<Text> _veyraGachaTitleText;
    Ref<Node> _veyraGachaExchange;
    Ref<Button> _veyraGachaExchangeButton;
    Ref<Text> _veyraGachaTokenText;
    Ref<Image> _veyraGachaTokenImage;
    Ref<Image> _veyraCrystalBannerImage;
    Ref<Button> _transactionLawButton;
    Ref<Button> _specifiedPaymentServiceButton;
    Ref<Node> _botomSpace;
    /// Without the place, no crystals fly.
    OptionalRef<BuyItemEffectListView> _effectView;
    OptionalRef<RectTransform> _currentCrystalTransform;
    FIELDS(_scroll, _resoucePackRoot, _seasonPassRoot, _passShopView, _treasureBoxContentPresenter, _costumeShopRoot,
           _costumeTicketShopRoot, _costumeTicketShopListItems, _crystalShopRoot, _goldShopPresenter, _paidStoneShop,
           _eventShopOrigin, _eventShopParentTransform, _veyraPackShop, _veyraGachaTransform, _veyraGachaPanel,
           _veyraGachaParent, _veyraGachaTitleText, _veyraGachaExchange, _veyraGachaExchangeButton,
           _veyraGachaTokenText, _veyraGachaTokenImage, _veyraCrystalBannerImage, _transactionLawButton,
           _specifiedPaymentServiceButton, _botomSpace, _effectView, _currentCrystalTransform)

    InitializationGuard _initializing;
    /// The copies made so far: by shop, by event and by gacha.
    std::map<int, Ref<PaidStoneShopView>> _paidShopList;
    std::map<int, Ref<EventShopView>> _eventShopList;
    std::map<int, Ref<GachaPanelView>> _veyraGachaPanelDictionary;
    SubscriptionGroup _veyraGachaButtons;
};

} // namespace Quor
