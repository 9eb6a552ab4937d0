/*
 * Builds the results that follow the last chest and reports what the player chooses there.
 * ShowResults picks the single-prize or the list layout, sets the play buttons, adds the box
 * figures for a box gacha, and only then raises IsEndEffect. The play counts come from
 * AppearanceChangeGachaButton, which has to run before the results because the buttons' visibility
 * is worked out from them.
 */
#include "outgame/gacha/draw/treasure_box_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/game_manager.h"
#include "engine/reactive/streams.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/gacha/box_gacha_dialog.h"
#include "outgame/gacha/box_stock.h"
#include "outgame/gacha/draw/treasure_box_result_icons_view.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "protocol/schema/gacha_item_sets.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/treasure_box_icon_view.h"

#include <algorithm>

namespace Quor {
namespace {

template <class Row>
bool IsExchangeItem(int itemId, const std::vector<Row>& prizes) {
    return std::ranges::count(prizes, itemId, &Row::ExchangeItemId) > 0;
}

std::string ThreeDigits(int number) {
    // Pads with zeros to three digits: 7 becomes 007, while 1234 keeps its four.
    return Format("{0:D3}", number);
}

} // namespace

void TreasureBoxView::AppearanceChangeGachaButton(Shared<TreasureBoxData> boxData, int maxCount, int count,
                                                  bool isUseAd) {
    _playButtonView->AppearanceChangeGachaButton(*boxData, count, isUseAd);
    _multiplePlayButtonView->AppearanceChangeGachaButton(*boxData, maxCount, /*isUseAd=*/false);
    _playCount = count;
    _maxCount = maxCount;
}

Stream<TreasureBoxView::Choice> TreasureBoxView::OnChoice() const {
    // The flag is read at each tap, so a caller can subscribe early and still gets no background
    // tap until the results allow it.
    const Stream<> background = OnClickModal().Filter([this] { return _takesBackgroundTaps; });
    return _negativeButton->OnClick()
        .Merge(background)
        .MapTo(Choice::Close)
        .Merge(_playButtonView->OnClickPlayTreasureBoxButton().MapTo(Choice::Play))
        .Merge(_multiplePlayButtonView->OnClickPlayTreasureBoxButton().MapTo(Choice::PlayMultiple));
}

void TreasureBoxView::ShowResults() {
    _iconView->InitFrameColor();
    // A single prize stays over its open chest.
    if (_gachaItemList.Count() == 1 && _currentDirector) {
        _descriptionPlate->SetActive(true);
    } else {
        // This also clears _cues, so it has to run before the background timer below is added.
        InitDirectorRoot();
        _treasureBoxRoot->SetActive(false);
        _resultIconsView->SetGachaIconData(_gachaItemList);
    }
    _skipButton->GetNode()->SetActive(false);
    _allSkipButton->GetNode()->SetActive(false);
    _veyraConfirmTextObject->SetActive(HasExchangedAgent());
    // Goes before SetBoxGachaText, which overrides the second button's visibility with stricter
    // conditions for a box gacha.
    ShowPlayButtons();
    _topAreaObject->SetActive(IsBoxGacha());
    if (IsBoxGacha()) {
        SetBoxGachaText();
    }
    _resultArea->SetActive(true);
    IsEndEffect = true;

    // The delay keeps a tap meant for the chests from closing the results at once. With more than
    // 10 prizes the list scrolls, and background taps stay off so that touching beside it does not
    // close the dialog.
    _cues += Streams::Timer(_backgroundTriggerDelayTime).Subscribe(this, [this] {
        _takesBackgroundTaps = _gachaItemList.Count() <= TreasureBoxResultIconsView::MultipleCount;
    });
}

void TreasureBoxView::ShowPlayButtons() {
    // After a first gacha both play buttons and the confirm text stay hidden, which leaves closing
    // as the choice.
    _playButtonView->SetActiveButton(!_isFirstGacha);
    _multiplePlayButtonView->SetActiveButton(!_isFirstGacha && _maxCount > 1);
    _gachaConfirmText->SetActive(!_isFirstGacha);
}

void TreasureBoxView::SetBoxGachaText() {
    const TreasureBoxData& offer = *_param->BoxData;
    const BoxStock stock(*offer.Data);
    // The server moves the player on from a box that this draw has emptied.
    const bool hasMovedOn = stock.CurrentBox() != FindComponent<BoxGachaDialogView>()->CurrentStep();
    // The box dialog still holds the step from before the draw. If it says 2 and the store now
    // says 3, the results describe box 2 with 0 left; if both say 2, they show what is really left
    // in box 2.
    const int box = stock.CurrentBox() - (hasMovedOn ? 1 : 0);
    const int left = hasMovedOn ? 0 : stock.Left(box);
    _boxgachaStepText->SetText(TextManager::Format("boxgacha_gacharesult_step_format", box));
    _boxgachaItemCountText->SetText(
        TextManager::Format("boxgacha_draw_quantity_format", ThreeDigits(left), ThreeDigits(stock.Total(box))));

    const MasterData::Item token = MasterUtility::GetItem(offer.Data->PayItemId1);
    GameManager::IconLoader().LoadItemIcon(_tokenImage, PurchaseIconOf(token));
    _tokenCountText->SetText(std::to_string(Utility::GetItemCount(token.Id())));

    // The price grows with the plays: at a PayItemNum of 3, 10 plays need 30 of the pay item.
    const auto canPay = [&](int plays) { return Utility::CanItemBuy(offer.PayItemId, plays * offer.PayItemNum); };
    _playButtonView->SetInteractable(_playCount <= left && canPay(1));
    // Once the box is used up this button disappears, since its count was offered for the box
    // before.
    _multiplePlayButtonView->SetActiveButton(!hasMovedOn && _maxCount > 1 && canPay(_maxCount));
}

bool TreasureBoxView::HasExchangedAgent() const {
    const auto prizes = MasterUtility::GetGachaItemSet(GachaGroupId);
    const auto boxPrizes = MasterUtility::GetBoxGachaItemSet(GachaGroupId);
    return _gachaItemList.Any([&](const Shared<Models::ItemObject>& won) {
        // Box and ordinary gachas keep their prizes in different tables, both looked up by
        // GachaGroupId, so the kind of gacha decides which rows count. One matching ExchangeItemId
        // among the prizes won is enough.
        return IsBoxGacha() ? IsExchangeItem(won->ItemId, boxPrizes) : IsExchangeItem(won->ItemId, prizes);
    });
}

} // namespace Quor
