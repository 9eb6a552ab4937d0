/*
 * Shows one gacha with two play buttons and turns their taps into orders. Initialize stores what
 * each button stands for in _single and _tenShot, and the click streams read these at the tap.
 * They can therefore be subscribed to once and still follow later offers.
 */
#include "outgame/gacha/panels/treasure_box_limited_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/reward_icons_view.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxLimitedView);

namespace {

constexpr int TenPlays = 10;

} // namespace

void TreasureBoxLimitedView::Initialize(Shared<TreasureBoxData> boxData, Shared<TreasureBoxData> boxTenShotData) {
    GetNode()->SetActive(static_cast<bool>(boxData));
    if (!boxData) {
        return;
    }
    _single = {boxData};
    // A tenfold offer is played once at its own price; otherwise the single price is multiplied.
    // With a PayItemNum of 50 and no tenfold offer, the order is ten plays for 500.
    _tenShot = boxTenShotData ? Order{boxTenShotData} : Order{boxData, TenPlays};
    _playButtonView->AppearanceChangeGachaButton(*_single.Offer, _single.Count, /*isUseAd=*/false);
    _playTenShotButtonView->AppearanceChangeGachaButton(*_tenShot.Offer, _tenShot.Count, /*isUseAd=*/false);

    const Models::Gacha& gacha = *boxData->Data;
    _titleText->SetText(TextManager::Get(gacha.Name));
    _pickUps->SetPickUpIcon({gacha.PickupItem1, gacha.PickupItem2, gacha.PickupItem3});
    if (const auto end = ShopCatalogue::EndOf(gacha)) {
        _limitTermText->SetText(TextManager::Format("tresurebox_limited_text_format", ShopCatalogue::TimeLeft(*end)));
    }
}

Stream<TreasureBoxLimitedView::Order> TreasureBoxLimitedView::OnClickPlay() const {
    return _playButtonView->OnClickPlayTreasureBoxButton()
        .Map([this] { return _single; })
        .Merge(_playTenShotButtonView->OnClickPlayTreasureBoxButton().Map([this] { return _tenShot; }));
}

Stream<std::string> TreasureBoxLimitedView::OnClickInfoButton() const {
    // Needs an earlier Initialize with an offer. The page is the single offer's, even when there
    // is a tenfold one.
    return _infoButton->OnClick().Map([this] { return std::string(_single.Offer->Data->ProvideList); });
}

} // namespace Quor
