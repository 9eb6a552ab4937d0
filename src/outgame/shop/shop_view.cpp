/*
 * Manages the shop tab as one scrolling list. Clicks on the sections are passed on as observables
 * or lead to a web page. The catalogue decides the order of the sections, and SectionOf links a
 * kind of shop to its node for both ordering and scrolling. Scrolling measures the nodes as they
 * stand, so a section that must change is rebuilt first. The offers for missing crystals or gold
 * end in such a scroll.
 */
#include "outgame/shop/shop_view.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/queries/constants.h"
#include "outgame/gacha/panels/event_shop_view.h"
#include "outgame/gacha/panels/gacha_panel_view.h"
#include "outgame/gacha/treasure_box_content_presenter.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/shell_links.h"
#include "outgame/shop/buy_item_effect.h"
#include "outgame/shop/gold/gold_shop_content.h"
#include "outgame/shop/sections/costume_ticket_shop_list_item_view.h"
#include "outgame/shop/sections/paid_stone_shop_view.h"
#include "outgame/shop/sections/pass_shop_view.h"
#include "outgame/shop/sections/resouce_pack_shop_view.h"
#include "rules/text/text_manager.h"
#include "settings/web_view_dialog.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ShopView);

namespace {

using LocalAppConst::ShopType;

void ShowWebViewDialog(const char* titleKey, const char* pathConstant) {
    // The page's address is looked up in the master data by the name of its constant, at the time
    // of the click.
    SettingWebViewDialogView::ShowPage(titleKey, MasterUtility::GetConstString(pathConstant));
}

} // namespace

void ShopView::Initialize() {
    _initializing.Begin();
    _resoucePackRoot->OnClickBuy().Subscribe(this, [this](Pack pack) { BuyResoucePackObservable.Send(pack); });
    // Agent packs take a detour through PaidShopIconAction instead of being sent on directly like
    // the resource packs.
    _veyraPackShop->OnClickBuy.Subscribe(this, [this](Pack pack) { PaidShopIconAction(pack); });
    _transactionLawButton->OnClick().Subscribe(
        this, [] { ShowWebViewDialog("SpecifiedCommercialTransactionActButtonText", "url_transaction_law"); });
    _specifiedPaymentServiceButton->OnClick().Subscribe(
        this, [] { ShowWebViewDialog("SpecifiedPaymentServiceActButtonText", "url_specified_payment_service"); });
    IsInitialized = true;
}

Ref<Node> ShopView::SectionOf(ShopType type) const {
    switch (type) {
    case ShopType::ResoucePack:
        return _resoucePackRoot->GetNode();
    case ShopType::SeasonPass:
        return _seasonPassRoot;
    case ShopType::TreasureBox:
        return _treasureBoxContentPresenter->GetNode();
    case ShopType::CostumeTicketShop:
        return _costumeTicketShopRoot;
    case ShopType::CrystalShop:
        return _crystalShopRoot;
    case ShopType::GoldShop:
        return _goldShopPresenter->GetNode();
    case ShopType::PaidStoneShop:
        return _paidStoneShop->GetNode();
    // Event shops are copies under one parent, so the parent is what gets ordered and scrolled to.
    case ShopType::EventShop:
        return _eventShopParentTransform;
    case ShopType::VeyraShop:
        return _veyraPackShop->GetNode();
    case ShopType::ADSkip:
        return _passShopView->GetNode();
    case ShopType::VeyraGacha:
        return _veyraGachaTransform;
    default:
        return nullptr;
    }
}

void ShopView::SetShopObjects() {
    std::vector<Shared<Models::Shop>> shops = ShopCatalogue::Shops();
    // The lowest priority comes first. The sort is stable, so shops with equal priorities keep
    // their catalogue order.
    std::ranges::stable_sort(shops, {}, [](const auto& shop) { return shop->Priority; });
    std::vector<Ref<Node>> sections;
    for (const auto& shop : shops) {
        if (const Ref<Node> section = SectionOf(static_cast<ShopType>(shop->Type))) {
            // Several shops may share a section, which must appear once and takes the place of its
            // last shop. Gold at 1, event at 2 and gold at 3 give event, then gold.
            std::erase(sections, section);
            sections.push_back(section);
        }
    }
    for (int position = 0; const Ref<Node>& section : sections) {
        // Indices are given from 0 upwards, which pushes nodes without a shop in the catalogue
        // behind the ordered ones.
        section->SetSiblingIndex(position++);
    }
    // This must come after the loop, or the spacer could end up among the sections.
    _botomSpace->SetAsLastSibling();
}

void ShopView::ScrollTo(ShopType type) {
    // A hidden section has no place of its own, so the heights above it are added up.
    const Ref<Node> target = SectionOf(type);
    float offset = 0;
    // Only active siblings above the target count. Heights of 300, 200 hidden and 150 give an
    // offset of 450.
    for (int index = 0; index < target->SiblingIndex(); ++index) {
        if (const Ref<Node> section = target->Parent()->Child(index); section->IsActiveSelf()) {
            offset += RectTransform::Of(*section)->Size().y;
        }
    }
    // The offset is capped at the overflow, so a target near the end does not scroll past it: 450
    // with an overflow of 400 becomes 400.
    _scroll->SetOffset({0, std::min(offset, _scroll->Overflow().y)});
}

void ShopView::ScrollCrystalShop() {
    // The crystals are the first of the resource packs, which follow the hidden crystal section.
    _resoucePackRoot->SoughtGroupKey = 0;
    // The sought key has to be set before this rebuild, and the rebuild has to precede the scroll,
    // which measures the heights it leaves.
    UpdateResoucePack();
    ScrollTo(ShopType::CrystalShop);
}

void ShopView::ScrollResoucePack(int shopItemGroupKey) {
    _resoucePackRoot->SoughtGroupKey = shopItemGroupKey;
    UpdateResoucePack();
    ScrollTo(ShopType::ResoucePack);
}

void ShopView::ScrollGoldShop() {
    ScrollTo(ShopType::GoldShop);
}

void ShopView::ScrollPaidShop() {
    ScrollTo(ShopType::PaidStoneShop);
}

void ShopView::ScrollVeyraShop(int veyraId) {
    ScrollTo(ShopType::VeyraShop);
    // An id of 0 or less only scrolls and leaves the shown pack as it is.
    if (veyraId > 0) {
        _veyraPackShop->ChangeVeyraPack(veyraId);
    }
}

void ShopView::ScrollVeyraGacha() {
    ScrollTo(ShopType::VeyraGacha);
}

bool ShopView::IsNotTakenFreeShopItem() const {
    // Either one is enough, and the gold shop is asked only when no free treasure box is found.
    return _treasureBoxContentPresenter->IsFreeTreasureBox() || _goldShopPresenter->IsFreeGold();
}

void ShopView::PlayCrystalEffect() {
    // The place is optional. Without it the purchase goes on and just the effect is missing.
    if (_currentCrystalTransform) {
        _effectView->PlayEffect(_currentCrystalTransform, {});
    }
}

Task<> ShopView::OfferCrystalShop() {
    if (co_await ShellLinks::AskForCrystals()) {
        ScrollCrystalShop();
    }
}

Task<> ShopView::OfferGoldShop() {
    // Declining leaves the list where it is; only a confirmed offer scrolls to the gold shop.
    if (co_await CommonDialog::ShowConfirmDialog(TextManager::Get("shop_deficit_gold_title"),
                                                 TextManager::Get("shop_deficit_gold"), {}, Size::Small)) {
        ScrollGoldShop();
    }
}

Task<bool> ShopView::ChackEventLeaving() {
    return FindComponent<BaseHomeModel>()->IslivingEvent();
}

} // namespace Quor
