/*
 * Keeps the current offers, and the category and event id of the play in progress. Refresh
 * rebuilds the offers here and in the event panels; showing them is a separate step. CurrentData
 * resolves the stored ids to an offer, and RequestPlayGacha sends the draw and passes the reply on
 * to the stores.
 */
#include "outgame/gacha/treasure_box_content_model.h"

#include "engine/scene/lookup.h"
#include "network/endpoints/gacha.h"
#include "outgame/gacha/box_gacha_dialog.h"
#include "outgame/gacha/panels/event_shop_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "protocol/local_app_const.h"
#include "purchases/ads_manager.h"
#include "rules/gacha_offers.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(TreasureBoxContentModel);

namespace GachaCategory = LocalAppConst::GachaCategory;

void TreasureBoxContentModel::Refresh() {
    // Wraps the record even when there is none, so after a refresh it is the offer's Data that has
    // to be checked, not the offer.
    const auto offerOf = [](int category) { return MakeShared<TreasureBoxData>(GachaOffers::GetGachaData(category)); };
    GoldGachaData = offerOf(GachaCategory::GoldGacha);
    SpecialGachaData = offerOf(GachaCategory::SpecialGacha);
    SpecialTenShotGachaData = offerOf(GachaCategory::SpecialTenShotGacha);
    for (const Ref<EventShopView>& panel : EventShopList) {
        panel->Refresh();
    }
}

void TreasureBoxContentModel::EventShopInitialize() {
    for (const Ref<EventShopView>& panel : EventShopList) {
        // Shows what the panel's own Refresh has prepared, so it has to run after that.
        panel->ShowOffers();
    }
}

TreasureBoxContentModel::Offer TreasureBoxContentModel::CurrentData(Offer gacha) const {
    if (gacha) {
        return gacha;
    }
    switch (_currentCategory) {
    case GachaCategory::GoldGacha:
        return GoldGachaData;
    case GachaCategory::SpecialGacha:
        return SpecialGachaData;
    case GachaCategory::SpecialTenShotGacha:
        return SpecialTenShotGachaData;
    case GachaCategory::BoxEventGacha: {
        const auto dialog = FindComponent<BoxGachaDialogView>();
        // The box gacha's offer lives in its dialog, so there is none while no dialog is found.
        return dialog ? dialog->BoxGachaData() : nullptr;
    }
    // Any other category is taken for an event's and looked up in the panel of _currentEventId.
    default:
        return EventOffer();
    }
}

TreasureBoxContentModel::Offer TreasureBoxContentModel::EventOffer() const {
    // Relies on a panel entering the list after it has stored its shop. If several panels share an
    // event, the first one answers.
    const auto panel = std::ranges::find(
        EventShopList, _currentEventId, [](const Ref<EventShopView>& each) { return each->Shop()->EventManagementId; });
    return panel != EventShopList.end() ? (*panel)->OfferOf(_currentCategory) : nullptr;
}

AdsPlace TreasureBoxContentModel::CurrentGachaAdPlaceId() const {
    switch (_currentCategory) {
    case GachaCategory::GoldGacha:
        return AdsPlace::NormalTreasureBox;
    case GachaCategory::SpecialGacha:
        return AdsPlace::SpecialTreasureBox;
    default:
        return AdsPlace::None;
    }
}

bool TreasureBoxContentModel::IsNotTakenFreeTreasureBox() const {
    // The offers are null until the first Refresh, which counts as no free play.
    const auto hasFreePlay = [](const Offer& offer) { return offer && offer->ADCount > 0; };
    return hasFreePlay(GoldGachaData) || hasFreePlay(SpecialGachaData);
}

Task<bool> TreasureBoxContentModel::RequestPlayGacha(Models::PlayGachaRequest request) {
    const auto [response, ok] = co_await CallApi(Server::Gacha::GachaPlayGachaPost, std::move(request));
    if (!ok) {
        co_return false;
    }
    const Shared<Models::PlayGachaResponse> reply = response.Data;
    UpdateGachaResultData(reply);
    UpdatePossessions(*reply);
    co_return true;
}

} // namespace Quor
