/*
 * Lets the player draw from an event's boxes and move on to the next one. RefreshUi redraws the
 * box page from a BoxStock built afresh from the gacha's data, and it sets _currentStap and
 * _multipleShotCount, on which the checks for drawing and opening rely. A draw goes through
 * PlayGacha to the opener's PlayGachaApi, and BoxGachaNextStep then compares the stock with the
 * box still on show. Closing is only a signal on _closeDialogSubject, which Show hands to
 * CustomDialog.
 */
#include "outgame/gacha/box_gacha_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/controls/item_rows.h"
#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/shops.h"
#include "outgame/gacha/box_line_up_view.h"
#include "outgame/gacha/box_stock.h"
#include "outgame/gacha/panels/gacha_panel_view.h"
#include "outgame/gacha/panels/treasure_box_play_button_view.h"
#include "outgame/gacha/treasure_box_data.h"
#include "persistence/stores/api_access_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/gachas.h"
#include "rules/box_gacha.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BoxGachaDialogView);

namespace {

constexpr int Single = 1;
constexpr int TenShot = 10;
constexpr float LineUpPos = 100;

} // namespace

Task<> BoxGachaDialogView::Show(Shared<BoxGachaDialogParameter> parameter) {
    return CustomDialog<BoxGachaDialogView>::Show(std::move(parameter), &BoxGachaDialogView::OnClickCloseButton);
}

void BoxGachaDialogView::SetCamera(bool isActive) {
    // Only the alpha changes: the nodes stay active and the page that was showing is kept.
    _rootCanvasGroup->Alpha = isActive ? 1 : 0;
}

void BoxGachaDialogView::Initialize() {
    _singleBoxGacha->OnClickPlayTreasureBoxButton().Subscribe(this, [this] { PlayGacha(Single); });
    _tenShotBoxGacha->OnClickPlayTreasureBoxButton().Subscribe(this, [this] { PlayGacha(TenShot); });
    // The count is read at the click and not at the subscription, because each refresh changes it.
    _multipleBoxGacha->OnClickPlayTreasureBoxButton().Subscribe(this, [this] { PlayGacha(_multipleShotCount); });
    _lineupButton->OnClick().Subscribe(this, [this] { OnClickLineUpButton(); });
    _lineupShowButton->OnClick().Subscribe(this, [this] { ShowLineUp(true); });
    _tipsButton->OnClick().Subscribe(this, OnClickTipsButton);
    OnClickClose().Subscribe(this, [this] { OnClickBack(); });
}

void BoxGachaDialogView::SetParameters(Shared<BoxGachaDialogParameter> param) {
    // Without an offer the dialog shows a gacha that has no boxes.
    const auto gacha = BoxGacha::Foremost();
    // Has to come before RefreshUi, which dereferences this data through Stock().
    _boxGachaData = MakeShared<TreasureBoxData>(gacha ? gacha : MakeShared<Models::Gacha>());

    GameManager::BgLoader().GetBackgroundByResourceImages(_banner, param->EventManagement.BannerC());
    if (const auto token = MasterUtility::GetItem(_boxGachaData->Data->PayItemId1); token.IsValid()) {
        GameManager::IconLoader().LoadItemIcon(_tokenImage, PurchaseIconOf(token));
    }
    ShowLineUp(false);
    RefreshUi();
}

BoxStock BoxGachaDialogView::Stock() const {
    return BoxStock(*_boxGachaData->Data);
}

// Exactly one of the two pages is active at a time. OnClickBack reads the line-up node's active
// state to tell which, so both should be switched only here.
void BoxGachaDialogView::ShowLineUp(bool isShown) {
    _boxGachaContent->SetActive(!isShown);
    _lineUpContent->GetNode()->SetActive(isShown);
    if (isShown) {
        _lineUpContent->Show(_boxGachaData->Data, _currentStap);
    }
}

void BoxGachaDialogView::RefreshUi() {
    const BoxStock stock = Stock();
    // Set before the calls below, since CanLineUpButton and SetGachaPanel work on the box that
    // this field names.
    _currentStap = stock.CurrentBox();
    const int left = stock.Left(_currentStap);
    const int total = stock.Total(_currentStap);
    const bool hasNextBox = stock.HasBox(_currentStap + 1);

    _boxGachaStepCountText->SetText(TextManager::Format("boxgacha_step_format", _currentStap));
    _boxGachaItemCountText->SetText(TextManager::Format("boxgacha_draw_quantity_format", left, total));
    // The divisor is at least 1, so a box without prizes gives an empty gauge and no division by
    // zero. With 30 of 120 left the gauge stands at 0.25.
    _boxGachaItemGauge->SetFillAmount(static_cast<float>(left) / static_cast<float>(std::max(total, 1)));
    // The closing text needs both an empty box and no box after it. An empty box with a successor
    // keeps the usual text.
    _middleText->SetText(left > 0 || hasNextBox ? TextManager::GetUiText("BoxFlavourText")
                                                : TextManager::Get("boxgacha_end_lineup_text"));
    // The button shows as soon as a next box exists, even if it can't be opened yet; the notice
    // marks that it can.
    _lineupButton->GetNode()->SetActive(hasNextBox);
    _lineupNotice->SetActive(CanLineUpButton());
    ShowPlayButtons(left);
    SetGachaPanel();
    SetTime();
}

void BoxGachaDialogView::ShowPlayButtons(int drawsLeft) {
    const int held = Utility::GetItemCount(_boxGachaData->PayItemId);
    const int price = _boxGachaData->PayItemNum;
    _tokenCountText->SetText(std::to_string(held));
    // Must be set before the buttons are shown, because ChackPlayGacha measures them against it.
    // Holding 47 at a price of 5 pays for 9 draws, but with 6 left the count is 6, so the single
    // button works and the ten-shot one doesn't. A price of zero gives 0, which disables all
    // three.
    _multipleShotCount = std::min(price > 0 ? held / price : 0, drawsLeft);

    const auto show = [this](Ref<TreasureBoxPlayButtonView> button, int count) {
        button->AppearanceChangeGachaButton(*_boxGachaData, count, /*isUseAd=*/false);
        button->SetInteractable(ChackPlayGacha(count));
    };
    show(_singleBoxGacha, Single);
    show(_tenShotBoxGacha, TenShot);
    show(_multipleBoxGacha, _multipleShotCount);
}

void BoxGachaDialogView::SetGachaPanel() {
    std::vector<BoxStock::Prize> featured = Stock().FeaturedPrizes(_currentStap);
    // Ascending by Rarity, with equal ones in their stock order. The panel takes three items, and
    // a missing one is passed as id 0.
    std::ranges::stable_sort(featured, {}, &BoxStock::Prize::Rarity);
    const auto itemAt = [&](std::size_t index) { return index < featured.size() ? featured[index].ItemId() : 0; };

    // A box's pictures are in the row whose tier is the offer's id, each in the other's column.
    const MasterData::Gacha pictures = MasterUtility::GetGachaData(_boxGachaData->Data->Id);
    _gachaPanelView->SetData(_boxGachaData->Data->BannerId, pictures.GachaboxResourceImageId(),
                             pictures.NameResourceImageId(), itemAt(0), itemAt(1), itemAt(2));
}

// Runs as part of RefreshUi and not on a timer, so the text stays as it is between refreshes. A
// gacha without an end date shows an empty text.
void BoxGachaDialogView::SetTime() {
    const DateTime now = ServerClock().Now();
    const std::optional<DateTime> endAt = _boxGachaData->Data->EndAt;
    _eventTime->SetText(
        endAt ? TextManager::Format("event_end_at_title", DateTimeUtility::GetDailyQuestElapsedTimeText(now, *endAt))
              : "");
}

// The first two tests keep the cost within what was held at the last refresh, and CanItemBuy then
// checks the whole price. PlayGacha asks again at the click, so a button that still looks enabled
// isn't enough to draw.
bool BoxGachaDialogView::ChackPlayGacha(int count) const {
    return count > 0 && count <= _multipleShotCount &&
           Utility::CanItemBuy(_boxGachaData->PayItemId, count * _boxGachaData->PayItemNum);
}

bool BoxGachaDialogView::CanLineUpButton() const {
    return Stock().CanOpenNext(_currentStap);
}

Task<> BoxGachaDialogView::PlayGacha(int count) {
    if (!ChackPlayGacha(count)) {
        co_return;
    }
    if (const auto endAt = _boxGachaData->Data->EndAt; endAt && ServerClock().IsAfter(*endAt)) {
        // Not awaited, so the request to close goes out without waiting for the player to dismiss
        // the message.
        ShowEndDialog();
        _closeDialogSubject.Send();
    } else if (co_await _param->PlayGachaApi(_boxGachaData, count)) {
        co_await BoxGachaNextStep();
    }
}

Task<> BoxGachaDialogView::BoxGachaNextStep() {
    // Compared before RefreshUi overwrites _currentStap. If box 2 is on show and the stock already
    // says 3, the message still names box 2, and only then does the page turn to 3.
    const bool hasMovedOn = _currentStap < Stock().CurrentBox();
    if (hasMovedOn) {
        co_await ShowChangeBoxCommonDialog();
    }
    RefreshUi();
    // Offered only if the player is still on the same box. After a move the new box is just shown,
    // without a question about the one after it.
    if (!hasMovedOn && CanLineUpButton()) {
        co_await OpenNextBox();
    }
}

// While the next box can't be opened, a click explains the button in a balloon instead of doing
// nothing.
Task<> BoxGachaDialogView::OnClickLineUpButton() {
    if (CanLineUpButton()) {
        return OpenNextBox();
    }
    _balloonTip->SetMoucePointerShow(TextManager::Get("boxgacha_lineup_description_text"),
                                     _lineupButton->GetNode()->Position(), LineUpPos);
    return {};
}

Task<> BoxGachaDialogView::OpenNextBox() {
    if (co_await ShowConfirmCommonDialog()) {
        // The result isn't looked at: the page is redrawn either way, and it stays on the same box
        // if the stock hasn't moved on.
        co_await _param->NextBoxGachaApi(_boxGachaData->Data->Id);
        RefreshUi();
    }
}

Task<bool> BoxGachaDialogView::ShowConfirmCommonDialog() {
    return CommonDialog::ShowConfirmDialog(TextManager::Get("boxgacha_nextstep_confirm_title"),
                                           TextManager::Get("boxgacha_nextstep_confirm_message"), {}, Size::Small);
}

Task<> BoxGachaDialogView::ShowChangeBoxCommonDialog() const {
    return CommonDialog::ShowCommonDialog(TextManager::Get("boxgacha_changebox_dialog_title"),
                                          TextManager::Format("boxgacha_changebox_dialog_message", _currentStap),
                                          Size::Small);
}

Task<> BoxGachaDialogView::ShowEndDialog() const {
    return CommonDialog::ShowCommonDialog(TextManager::Get("boxgacha_event_end_title_text"),
                                          TextManager::Format("boxgacha_event_end_message_text", _currentStap),
                                          Size::Small);
}

// Leaving the line-up only returns to the box page, so closing from there takes two clicks.
void BoxGachaDialogView::OnClickBack() {
    if (_lineUpContent->GetNode()->IsActiveSelf()) {
        ShowLineUp(false);
    } else {
        _closeDialogSubject.Send();
    }
}

void BoxGachaDialogView::OnClickTipsButton() {
    auto tips = MasterUtility::GetTriggerHelperData(LocalAppConst::TriggerHelpScene::BoxGachaEvent);
    if (!tips.empty()) {
        QuorDialogUtility::ShowTipsDialog(std::move(tips));
    }
}

} // namespace Quor
