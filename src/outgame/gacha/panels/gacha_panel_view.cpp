/*
 * Fills a gacha banner from picture ids, texts, pick-ups and offers, and skips the optional parts
 * that its template lacks. SetData comes first: it clears the buttons' listeners and hides the
 * right button. The offers then set each button's look and show it, and the caller subscribes to
 * the click streams last.
 */
#include "outgame/gacha/panels/gacha_panel_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "widgets/icons/reward_icons_view.h"

namespace Quor {

REGISTER_COMPONENT(GachaPanelView);

namespace {

void ShowPicture(Ref<Image> image, int resourceImageId) {
    if (image) {
        GameManager::BgLoader().GetBackground(image, resourceImageId);
    }
}

// Sets the look before showing the button, so that it does not appear with the price of an earlier
// offer. The last call also undoes the hiding done by SetData.
void ShowOffer(Ref<TreasureBoxPlayButtonView> button, const TreasureBoxData& offer, int count) {
    if (button) {
        button->AppearanceChangeGachaButton(offer, count, /*isUseAd=*/false);
        button->SetActiveButton(true);
    }
}

} // namespace

void GachaPanelView::SetData(int bannerId, int nameBannerId, int boxGachaBannerId, int itemId1, int itemId2,
                             int itemId3) {
    // Has to precede the caller's subscriptions, which it would otherwise remove. Without it, a
    // reused panel would still answer taps for its earlier offer.
    RefreshButton();
    if (_rightPlayButtonView) {
        _rightPlayButtonView->SetActiveButton(false);
    }
    ShowPicture(_panelImage, bannerId);
    ShowPicture(_titleImage, nameBannerId);
    ShowPicture(_gachaBoxImage, boxGachaBannerId);
    _pickUps->SetPickUpIcon({itemId1, itemId2, itemId3});
}

void GachaPanelView::SetTitleText(std::string text) {
    if (_titleText) {
        _titleText->SetText(std::move(text));
    }
}

void GachaPanelView::SetMiddleText(std::string text) {
    if (_middleText) {
        _middleText->SetText(std::move(text));
    }
}

void GachaPanelView::SetLeftTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count) {
    // The offer must not be null, even for a template without this button, since it is
    // dereferenced before the button is checked.
    ShowOffer(_leftPlayButtonView, *boxData, count);
}

void GachaPanelView::SetRightTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count) {
    ShowOffer(_rightPlayButtonView, *boxData, count);
}

void GachaPanelView::SetShuriken(bool isActive) {
    if (_shurikenObject) {
        _shurikenObject->SetActive(isActive);
    }
}

void GachaPanelView::SetOrnamentObject(bool isActive) {
    if (_ornamentsObject) {
        _ornamentsObject->SetActive(isActive);
    }
}

void GachaPanelView::RefreshButton() {
    for (const Ref<TreasureBoxPlayButtonView> view : {_leftPlayButtonView, _rightPlayButtonView}) {
        if (view) {
            view->PlayButton()->RemoveAllListeners();
        }
    }
    if (_centerButton) {
        _centerButton->RemoveAllListeners();
    }
}

// Unlike the setters, the click streams do not check for their button, so ask for one just where
// the template has it.
Stream<> GachaPanelView::OnClickLeftButton() const {
    return _leftPlayButtonView->OnClickPlayTreasureBoxButton();
}

Stream<> GachaPanelView::OnClickRightButton() const {
    return _rightPlayButtonView->OnClickPlayTreasureBoxButton();
}

Stream<> GachaPanelView::OnClickCenterButton() const {
    return _centerButton->OnClick();
}

} // namespace Quor
