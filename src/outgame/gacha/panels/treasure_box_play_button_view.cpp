/*
 * Draws a play button in one of two forms: the free plays left, or an item icon with a price.
 * GetConsumType chooses the form from the offer and isUseAd, and the two roots are switched in
 * opposition so that one shows at a time. The number of prizes is added where the template has a
 * label for it.
 */
#include "outgame/gacha/panels/treasure_box_play_button_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/gacha/treasure_box_data.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/gachas.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxPlayButtonView);

void TreasureBoxPlayButtonView::AppearanceChangeGachaButton(const TreasureBoxData& boxData, int count, bool isUseAd) {
    const TreasureBoxConsumType type = boxData.GetConsumType(isUseAd);
    _freeOpenRoot->SetActive(type == TreasureBoxConsumType::AD);
    _consumeItemIconRoot->SetActive(type != TreasureBoxConsumType::AD);
    if (type == TreasureBoxConsumType::AD) {
        ShowFreePlays(boxData.ADCount);
    } else {
        // Both functions take an item id and an amount, so the choice changes the wording and not
        // the sum. Ten plays at a PayItemNum of 50 come to 500 either way.
        const auto priceText = type == TreasureBoxConsumType::Normal ? Utility::GetItemPriceText : Utility::GetItemText;
        _consumeItemText->SetText(priceText(boxData.PayItemId, count * boxData.PayItemNum));
        SetIconImage(boxData.PayItemId);
    }
    if (_drawCountText) {
        // Plays and prizes differ: one play with a DischargeQuantity of 10 draws 10, and so do ten
        // plays with a quantity of 1. The offer's record must be present here.
        const int draws = count * MasterUtility::GetGacha(boxData.Data->Id).DischargeQuantity();
        _drawCountText->SetText(TextManager::Format("times_count", draws));
    }
}

void TreasureBoxPlayButtonView::SetActiveButton(bool active) {
    GetNode()->SetActive(active);
    SetInteractable(active);
}

// On its own this leaves the button in view but deaf to taps.
void TreasureBoxPlayButtonView::SetInteractable(bool active) {
    _playButton->Interactable = active;
}

Stream<> TreasureBoxPlayButtonView::OnClickPlayTreasureBoxButton() const {
    return _playButton->OnClick();
}

void TreasureBoxPlayButtonView::ShowFreePlays(int adCount) {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    _adCountText->SetText(std::to_string(adCount));
    _adImage->SetActive(!isSkipAd);
    _adText->SetText(isSkipAd ? TextManager::Get("skip_ad_text") : TextManager::GetUiText("ShopButtonFreeOpenText"));
}

void TreasureBoxPlayButtonView::SetIconImage(int itemId) {
    // An id that the item table lacks leaves the picture as it was.
    if (const MasterData::Item item = MasterUtility::GetItem(itemId); item.IsValid()) {
        GameManager::IconLoader().LoadItemIcon(_consumeItemImage, PurchaseIconOf(item));
    }
}

} // namespace Quor
