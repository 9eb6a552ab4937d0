/*
 * Fills the event shop and VeyraGacha sections of the shop screen from stored responses and master
 * data. A refresh first hides the panels made earlier, then reuses or clones one for what is
 * listed now and shows it. Panels outlive a refresh, so old click handlers have to be dropped
 * before new ones are added: event panels clear their own button, while the gacha panels and the
 * exchange button share one subscription group that UpdateVeyraGachaShop empties before its
 * helpers add to it. Taps for an event target, a draw or the odds first await ChackEventLeaving
 * and go no further when it yields true.
 */
#include "outgame/shop/shop_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "base/text.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/shops.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/events/turn_in_dialog.h"
#include "outgame/gacha/panels/event_shop_view.h"
#include "outgame/gacha/panels/gacha_panel_view.h"
#include "outgame/gacha/treasure_box_content_presenter.h"
#include "outgame/gacha/treasure_box_data.h"
#include "outgame/home/home_view.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/base_home_view.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/gachas.h"
#include "protocol/schema/shops.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

using LocalAppConst::ShopType;
using Gacha = Shared<Models::Gacha>;

// Filters the stored response anew at each call, so PairOf searches the same offers that
// UpdateVeyraGachaShop lists. A response must have been stored before this runs.
RecordList<Models::Gacha> VeyraGachas() {
    return GetDataStore<GachaResultDataStore>()->PlayGachaResponse()->Gachas.Where(
        [](const Gacha& gacha) { return gacha->Category == LocalAppConst::GachaCategory::VeyraGacha; });
}

/// The multiple draw of a pair is offered on the panel of its twin.
bool HasOwnPanel(const Gacha& gacha) {
    const MasterData::Gacha row = MasterUtility::GetGacha(gacha->Id);
    // A pair group below 1 means unpaired, and such a gacha keeps its panel whatever its quantity.
    // In group 7, a row that discharges 1 gets a panel, while its twin that discharges 10 is left
    // to the right button of that panel.
    return row.PairGroup() < 1 || row.DischargeQuantity() <= 1;
}

/// Null when there is none, or it is not on offer.
Gacha PairOf(const Models::Gacha& gacha) {
    const int pairGroup = MasterUtility::GetGacha(gacha.Id).PairGroup();
    if (pairGroup < 1) {
        return nullptr;
    }
    for (const MasterData::Gacha& row : MasterUtility::GetGachaPairGroup(gacha.Category, pairGroup)) {
        if (row.Id() != gacha.Id) {
            // The first other member of the group settles the answer, even when it is not on
            // offer, so a group is taken to hold two gachas.
            return VeyraGachas().Find([&](const Gacha& offered) { return offered->Id == row.Id(); });
        }
    }
    return nullptr;
}

/// The first of the listed agents that the player lacks, or else the last.
int FeaturedVeyraId(const std::string& targetValue) {
    int veyraId = 0;
    for (const std::string& listed : Split(targetValue, ';')) {
        // Assigned before the ownership test, so that the last agent remains when the player has
        // them all. For "101;102;103", owning 101 gives 102, and owning all three gives 103.
        veyraId = ParseInt(listed);
        if (!GetDataStore<UserVeyrasDataStore>()->GetUserVeyraByVeyraId(veyraId)) {
            break;
        }
    }
    return veyraId;
}

} // namespace

void ShopView::UpdateTreasureBox() {
    _treasureBoxContentPresenter->Initialize();
}

void ShopView::UpdateEventShop() {
    // Panels stay in the map for reuse, so one whose event is no longer listed would remain
    // visible without this pass.
    for (const auto& [eventId, panel] : _eventShopList) {
        panel->GetNode()->SetActive(false);
    }
    for (const auto& shop : ShopCatalogue::ShopsOf(ShopType::EventShop)) {
        const Ref<EventShopView> panel = EventShopPanel(*shop);
        panel->Initialize(shop, ChackEventLeaving);
        panel->SetBanner(shop->BannerId);
        panel->SetTitle(TextManager::Get(shop->Name));
        panel->SetRewardRemainingText(*shop);
        panel->SetChapterBuff();
        // The panel may still carry the listener of an earlier refresh, which would start
        // ShopTarget more than once for one tap.
        panel->Button()->RemoveAllListeners();
        panel->Button()->OnClick().Subscribe(this, [shop] { ShopTarget(shop); });
        panel->GetNode()->SetActive(true);
    }
}

Ref<EventShopView> ShopView::EventShopPanel(const Models::Shop& shop) {
    // The reference lets the clone below land in the map itself. The key is the event, not the
    // shop, so shops of one event share a panel and the later one fills it over the earlier.
    Ref<EventShopView>& panel = _eventShopList[shop.EventManagementId];
    if (!panel) {
        panel = Clone(_eventShopOrigin, _eventShopParentTransform);
    }
    return panel;
}

// The shop is taken by value so that the coroutine keeps its own share of it across the wait.
Task<> ShopView::ShopTarget(Shared<Models::Shop> shop) {
    const MasterData::Shop row = MasterUtility::GetShop(shop->Id);
    // The leaving check comes first for every target type; a target other than Veyra then ends the
    // tap with nothing opened.
    if (co_await ChackEventLeaving() || row.TargetType() != ShopTargetType::Veyra) {
        co_return;
    }
    // Chosen at the tap rather than at the refresh, so an agent gained in between is passed over.
    const int veyraId = FeaturedVeyraId(row.TargetValue());
    FindComponent<BaseHomeView>()->MoveScroll(BaseHomeModel::GetIndexByObjectType(BaseHomeModel::ObjectType::Equip));
    FindComponent<EquipModel>()->OnClickChangeChara(veyraId);
}

void ShopView::UpdateVeyraGachaShop(ExchangeCall purchaseItem) {
    // Drops the handlers of the last refresh, since the panels and the exchange button are used
    // again. Otherwise one tap could start several draws.
    _veyraGachaButtons.Clear();
    for (const auto& [gachaId, panel] : _veyraGachaPanelDictionary) {
        panel->GetNode()->SetActive(false);
    }
    const RecordList<Models::Gacha> shown = VeyraGachas().Where(HasOwnPanel);
    for (const Gacha& gacha : shown) {
        ShowVeyraGacha(gacha, PairOf(*gacha));
    }
    // The home button follows the gachas shown, not the shop looked up below. The search includes
    // inactive objects because the home view may be hidden while the shop is refreshed.
    FindComponent<HomeView>(Inactive::Include)->SetEventShopButton(!shown.empty());

    const auto shop = ShopCatalogue::FirstShop(ShopType::VeyraGacha);
    // The shop alone decides whether the section shows. Without one the section is hidden, even
    // though its panels were filled above.
    _veyraGachaTransform->SetActive(static_cast<bool>(shop));
    if (shop) {
        // With no gacha to show, the section is headed by the shop's own name, as just the
        // exchange can be left in it.
        _veyraGachaTitleText->SetText(shown.empty() ? TextManager::Get(shop->Name)
                                                    : TextManager::GetUiText("VeyraGachaTitleText"));
        ShowExchange(shop, std::move(purchaseItem));
    }
}

void ShopView::ShowVeyraGacha(const Gacha& gacha, const Gacha& pairGacha) {
    // Keyed by gacha id, so a gacha that comes back gets its former panel and is not cloned again.
    Ref<GachaPanelView>& panel = _veyraGachaPanelDictionary[gacha->Id];
    if (!panel) {
        panel = Clone(_veyraGachaPanel, _veyraGachaParent);
        panel->GetNode()->Name = Format("gacha{0}", gacha->Id);
    }
    const MasterData::Gacha row = MasterUtility::GetGacha(gacha->Id);
    panel->SetData(gacha->BannerId, row.NameResourceImageId(), row.GachaboxResourceImageId(), row.PickupItem1(),
                   row.PickupItem2(), row.PickupItem3());
    panel->SetTitleText(TextManager::Get(gacha->Name));
    // EndAt is optional: a gacha with an end shows its time text, one without falls back to the
    // description.
    panel->SetMiddleText(gacha->EndAt ? ShopCatalogue::TimeText(*gacha->EndAt) : TextManager::Get(gacha->Description));
    panel->RefreshButton();
    _veyraGachaButtons +=
        panel->OnClickCenterButton().Subscribe(this, [this, gacha] { ShowVeyraGachaOdds(gacha->ProvideList); });

    // The button view and the click handler share this one object, so what is displayed and what
    // is played come from the same offer.
    const auto offer = MakeShared<TreasureBoxData>(gacha);
    panel->SetShuriken(Utility::IsPaidCrystal(offer->PayItemId));
    panel->SetOrnamentObject(Utility::IsPaidCrystal(offer->PayItemId));
    panel->SetLeftTreasureBoxPlayButtonView(offer, 1);
    _veyraGachaButtons += panel->OnClickLeftButton().Subscribe(this, [this, offer] { PlayVeyraGacha(offer); });
    // The right button gets its data and its handler here, and so only when a twin is on offer.
    if (pairGacha) {
        const auto pair = MakeShared<TreasureBoxData>(pairGacha);
        panel->SetRightTreasureBoxPlayButtonView(pair, 1);
        _veyraGachaButtons += panel->OnClickRightButton().Subscribe(this, [this, pair] { PlayVeyraGacha(pair); });
    }
    panel->GetNode()->SetActive(true);
}

Task<> ShopView::PlayVeyraGacha(Shared<TreasureBoxData> offer) {
    if (!co_await ChackEventLeaving()) {
        // The count is 1 for both buttons. A multiple draw is a gacha of its own, so the offer
        // makes the difference and not the count.
        co_await _treasureBoxContentPresenter->PlayTreasureBox(offer->Data->Category, /*isUseAd=*/false,
                                                               offer->Data->EventManagementId, offer->PayItemId,
                                                               /*count=*/1, offer);
    }
}

// The list is taken by value, as the gacha behind the click could be released while the coroutine
// waits.
Task<> ShopView::ShowVeyraGachaOdds(std::string provideList) {
    if (!co_await ChackEventLeaving()) {
        co_await _treasureBoxContentPresenter->ShowProbabilityWebView(provideList);
    }
}

void ShopView::ShowExchange(const Shared<Models::Shop>& shop, ExchangeCall purchaseItem) {
    const ShopCatalogue::Packs offers = ShopCatalogue::PacksOf(shop);
    _veyraGachaExchange->SetActive(!offers.empty());
    // Returning here keeps front() below from being called on an empty list.
    if (offers.empty()) {
        return;
    }
    // The first pack's payment item stands for the whole exchange: its icon and count are shown
    // for all the packs.
    const int tokenId = offers.front()->PaymentItemId1;
    _veyraGachaButtons += _veyraGachaExchangeButton->OnClick().Subscribe(
        this, [this, purchaseItem, tokenId] { OnClickExchangeEvent(purchaseItem, tokenId); });
    GameManager::IconLoader().LoadItemIcon(_veyraGachaTokenImage, tokenId);
    GameManager::BgLoader().GetBackground(_veyraCrystalBannerImage, shop->BannerId);
    ShowTokenCount(tokenId);
}

Task<> ShopView::OnClickExchangeEvent(ExchangeCall purchaseItem, int payId) {
    co_await CustomDialog<TurnInDialogView>::Show(Share(TurnInDialogParameter{
        .ShopListResponse = GetDataStore<ShopListDataStore>()->GetShopListResponse(),
        .PurchaseAPI = purchaseItem,
    }));
    // Read again once the dialog has closed, since an exchange made in it may have spent tokens.
    ShowTokenCount(payId);
}

void ShopView::ShowTokenCount(int itemId) {
    _veyraGachaTokenText->SetText(Format("x{0}", Utility::GetItemCount(itemId)));
}

} // namespace Quor
