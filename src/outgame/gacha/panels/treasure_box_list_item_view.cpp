/*
 * Shows one offer with its paid play and, where the template has the parts, a free play or the
 * countdown to the next one. Initialize may run again with each refreshed offer and redraws the
 * row from it. While free plays recover, a timer updates the text and asks for a new shop list
 * once another play is due.
 */
#include "outgame/gacha/panels/treasure_box_list_item_view.h"

#include "engine/reactive/streams.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxListItemView);

void TreasureBoxListItemView::Initialize(Shared<TreasureBoxData> boxData) {
    _boxData = std::move(boxData);
    // Stops the previous offer's timer, which would otherwise go on ticking for a row that is now
    // hidden or has its free play back.
    _countdown.Dispose();
    // The wrapper itself must not be null; what may be missing is the record inside it.
    GetNode()->SetActive(static_cast<bool>(_boxData->Data));
    if (!_boxData->Data) {
        return;
    }
    _titleText->SetText(TextManager::Get(_boxData->Data->Name));
    _playButtonView->AppearanceChangeGachaButton(*_boxData, /*count=*/1, /*isUseAd=*/false);
    if (_playAdButtonView) {
        ShowFreePlay();
    }
    if (_firstTimeBannerImage) {
        ShowBanner(_boxData->IsFirstGacha());
    }
}

Stream<bool> TreasureBoxListItemView::OnClickPlay() const {
    const Stream<bool> paid = _playButtonView->OnClickPlayTreasureBoxButton().MapTo(false);
    return _playAdButtonView ? paid.Merge(_playAdButtonView->OnClickPlayTreasureBoxButton().MapTo(true)) : paid;
}

Stream<> TreasureBoxListItemView::OnClickInfoButton() const {
    return _infoButton->OnClick();
}

void TreasureBoxListItemView::ShowFreePlay() {
    const bool isRecovering = _boxData->IsRecovering();
    _playAdButtonView->AppearanceChangeGachaButton(*_boxData, /*count=*/1, /*isUseAd=*/true);
    _playAdButtonView->GetNode()->SetActive(!isRecovering);
    _adRecoverRoot->SetActive(isRecovering);
    if (isRecovering) {
        _countdown = Streams::Interval(_updateIntervalTime).Subscribe(this, [this] { SetADRecoverTimeText(); });
        // Fills the text at once, without waiting for a tick.
        SetADRecoverTimeText();
    }
}

void TreasureBoxListItemView::SetADRecoverTimeText() {
    // The plays counted here have overtaken the number in the offer, say 1 against an ADCount of
    // 0, so the offer is out of date. Ticks go on until the row is set up anew, and _renewalPause
    // decides which of them may send a request.
    if (_boxData->CountFreePlays() > _boxData->ADCount) {
        if (_renewalPause.TryBegin()) {
            FindComponent<ShopPresenter>()->UpdateShopUI(/*isGetShopList=*/true);
        }
        return;
    }
    const bool isSpecial = _boxData->Category() == LocalAppConst::GachaCategory::SpecialGacha;
    _adRecoverText->SetText(
        DateTimeUtility::GetRemainingTextForTime(_boxData->TimeToNextFreePlay(), /*isAppendLine=*/true) +
        TextManager::Get(isSpecial ? "recover_free_time_text" : "recover_time_text"));
    _adTimeLimitIcon->SetActive(!GetDataStore<UserDataStore>()->IsSkipAd());
}

void TreasureBoxListItemView::ShowBanner(bool isFirst) {
    _panelTitleObject->SetActive(isFirst);
    _firstTimeBannerImage->SetActive(isFirst);
    _bannerImage->SetActive(!isFirst);
}

} // namespace Quor
