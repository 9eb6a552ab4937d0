/*
 * Fills one event's panel, with its banner, texts and three gacha boxes. Refresh turns store
 * records into offers keyed by category, and ShowOffers hands them to the boxes, so the two run in
 * that order. The panel enters itself in the model's EventShopList, through which later refreshes
 * reach it. A tap in a box comes back here as an order, passes the event check and goes on to the
 * presenter.
 */
#include "outgame/gacha/panels/event_shop_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/events.h"
#include "outgame/gacha/panels/treasure_box_limited_view.h"
#include "outgame/gacha/treasure_box_content_model.h"
#include "outgame/gacha/treasure_box_content_presenter.h"
#include "outgame/gacha/treasure_box_data.h"
#include "protocol/schema/chapter_buffs.h"
#include "rules/gacha_offers.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EventShopView);

using namespace LocalAppConst::GachaCategory;

// Needs a shop that is not null, as Refresh reads its EventManagementId. A repeated call swaps the
// shop and leaves, because running the rest again would list the panel twice and subscribe to each
// box twice, so that one tap would start two plays.
void EventShopView::Initialize(Shared<Models::Shop> shop, std::function<Task<bool>()> checkEvent) {
    if (std::exchange(_shop, std::move(shop))) {
        return;
    }
    _checkEvent = std::move(checkEvent);
    _treasureBoxContentPresenter = FindComponent<TreasureBoxContentPresenter>(Inactive::Include);
    _treasureBoxContentPresenter->Model()->EventShopList.emplace_back(this);
    Refresh();
    ShowOffers();
    SetGatch(_limitedTreasureBox);
    SetGatch(_eventTreasureBox);
    SetGatch(_rouletteEventTreasureBox);
}

void EventShopView::SetBanner(int id) {
    _ticketIcon->GetNode()->SetActive(id > 0);
    GameManager::BgLoader().GetBackground(_ticketIcon, id);
}

void EventShopView::SetTitle(std::string text) {
    _titleText->SetText(std::move(text));
}

void EventShopView::SetRewardRemainingText(const Models::Shop& shop) {
    if (const auto end = ShopCatalogue::EndOf(shop)) {
        _limitText->SetText(ShopCatalogue::TimeText(*end));
    }
}

void EventShopView::SetChapterBuff() {
    if (!_chapterBuffText) {
        return;
    }
    // Kept in a local, since the iterator from the search points into it.
    const std::vector<MasterData::ChapterBuff> buffs = MasterUtility::GetChapterBuffs();
    const auto buff = std::ranges::find(buffs, _shop->EventManagementId, &MasterData::ChapterBuff::EventManagementId);
    _chapterBuffText->GetNode()->Parent()->SetActive(buff != buffs.end());
    if (buff != buffs.end()) {
        _chapterBuffText->SetText(TextManager::Get(buff->Description()));
    }
}

void EventShopView::Refresh() {
    for (const int category :
         {PaidStoneGacha, PaidStoneTenShotGacha, EventGacha, EventTenShotGacha, RouletteEventGacha}) {
        if (const auto gacha = GachaOffers::GetGachaData(category, _shop->EventManagementId)) {
            // Makes a new object instead of changing the old one, so a play under way keeps the
            // offer it began with.
            _offers[category] = MakeShared<TreasureBoxData>(gacha);
        }
    }
}

void EventShopView::ShowOffers() {
    _eventTreasureBox->Initialize(OfferOf(EventGacha), OfferOf(EventTenShotGacha));
    _limitedTreasureBox->Initialize(OfferOf(PaidStoneGacha), OfferOf(PaidStoneTenShotGacha));
    // Without a tenfold offer of its own, this box's second button stands for ten plays of the
    // single one.
    _rouletteEventTreasureBox->Initialize(OfferOf(RouletteEventGacha), nullptr);
}

Shared<TreasureBoxData> EventShopView::OfferOf(int category) const {
    const auto found = _offers.find(category);
    return found != _offers.end() ? found->second : nullptr;
}

void EventShopView::SetGatch(Ref<TreasureBoxLimitedView> box) {
    // Bound once, even for a box that is hidden now: the order is read at the tap, so a later
    // ShowOffers needs no new subscription.
    box->OnClickPlay().Subscribe(
        this, [this](const TreasureBoxLimitedView::Order& order) { Play(order.Offer, order.Count); });
    box->OnClickInfoButton().Subscribe(this, [this](const std::string& provideList) { ShowOdds(provideList); });
}

// Takes the offer by value, because the order it comes from may be gone once the event check has
// suspended.
Task<> EventShopView::Play(Shared<TreasureBoxData> offer, int count) {
    if (!co_await _checkEvent()) {
        co_await _treasureBoxContentPresenter->PlayTreasureBox(
            offer->Category(), /*isUseAd=*/false, _shop->EventManagementId, offer->PayItemId, count, nullptr);
    }
}

Task<> EventShopView::ShowOdds(std::string provideList) {
    if (!co_await _checkEvent()) {
        co_await _treasureBoxContentPresenter->ShowProbabilityWebView(provideList);
    }
}

} // namespace Quor
