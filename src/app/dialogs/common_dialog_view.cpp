/*
 * Fills the stock dialog from its parameter and offers its button clicks as streams.
 * `SetParameters` sizes the frame, then has the texts, buttons and holdings filled in, and resets
 * the scroll last. Those steps read `_param` and not the argument, so `_param` must already be set
 * when it runs. A view can be opened again with another parameter, so each step sets both the
 * shown and the hidden state and does not count on what the prefab had.
 */
#include "app/dialogs/common_dialog_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/controls/quor_button.h"
#include "app/game_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"
#include "sound/selectable_click_sound.h"

namespace Quor {

REGISTER_COMPONENT(CommonDialogView);

namespace {

using LocalAppConst::ItemId;

constexpr Color MessageColor = Color::FromBytes(0x4C, 0x4C, 0x4C);
constexpr Color ErrorMessageColor = Color::FromBytes(0xAB, 0x30, 0x30);
// Applied on both sides, so the body loses 120 of the width in a small dialog and 160 in the
// others.
constexpr float SmallSideMargin = 60;
constexpr float WideSideMargin = 80;
/// What a small dialog grows by, so that the holdings do not squeeze its message.
constexpr float HoldingsHeight = 120;

void ShowText(const Ref<Text>& label, const std::string& text) {
    label->SetText(text);
    label->GetNode()->SetActive(!text.empty());
}

void ShowButton(const Ref<QuorButton>& button, const std::string& text) {
    button->SetText(text);
    button->GetNode()->SetActive(!text.empty());
}

// The item's name is a text key and has to be looked up; the count comes from the caller.
void ShowCrystals(const Ref<PackItemContent>& row, int itemId, int count) {
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    row->Initialize(PurchaseIconOf(item), TextManager::Get(item.Name()), std::to_string(count));
}

} // namespace

// Fills one of the two button texts and leaves the other as it was. Calling it once with an icon
// and once without would therefore show both buttons.
void CommonDialogParameter::SetNeutralButton(std::string text, SoundDefine::SEType se, std::string buttonIcon) {
    if (buttonIcon.empty()) {
        NeutralButtonText = std::move(text);
    } else {
        IconButtonText = std::move(text);
        IconButtonItemIcon = std::move(buttonIcon);
    }
    NeutralButtonSeType = se;
}

Stream<> CommonDialogView::OnClickNegativeButton() const {
    return _negativeButton->OnClick();
}

Stream<> CommonDialogView::OnClickNeutralButton() const {
    return _neutralButton->OnClick();
}

Stream<> CommonDialogView::OnClickIconButton() const {
    return _iconButton->OnClick();
}

Stream<> CommonDialogView::OnClickPositiveButton() const {
    return _positiveButton->OnClick();
}

Stream<> CommonDialogView::OnClickCloseButton() const {
    return _closeButton->OnClick();
}

// The positive and negative buttons are not included, so a dialog that shows only those needs
// `OnAnswer`.
Stream<> CommonDialogView::OnClickDismiss() const {
    return Streams::Merge<Unit>({OnClickNeutralButton(), OnClickIconButton(), OnClickCloseButton(), OnClickModal()});
}

// The neutral, icon and close buttons give no answer here; `CommonDialog::Ask` adds them.
Stream<bool> CommonDialogView::OnAnswer(bool isModalClickable) const {
    const Stream<> cancels = isModalClickable ? OnClickNegativeButton().Merge(OnClickModal()) : OnClickNegativeButton();
    return YesOrNo(OnClickPositiveButton(), cancels);
}

void CommonDialogView::SetParameters(Shared<CommonDialogParameter> param) {
    const bool isSmall = param->DialogSize == Size::Small;
    const bool hasHoldings = param->IsShowCrystal || param->IsShowEventPackTicket;
    // Only the height grows: by 120 for a small dialog with crystals or a ticket, and by 0 for a
    // larger one or one without holdings.
    const Vector2 growth{0, isSmall && hasHoldings ? HoldingsHeight : 0};
    // Starts from the constant size each time, so a view that is opened again does not grow twice.
    _dialogRect->SetSize(DialogConst::SizeDelta(param->DialogSize) + growth);
    const float margin = isSmall ? SmallSideMargin : WideSideMargin;
    _body->SetMargin({.Right = margin, .Left = margin});
    ShowTexts();
    ShowButtons();
    ShowHoldings();
    // Comes after the texts, because the length of the message decides how far the area scrolls.
    ResetScroll(_scrollArea);
}

void CommonDialogView::ShowTexts() {
    // An error shows its title area even without a title, while the normal area is hidden when the
    // title is empty.
    _titleArea->SetActive(!_param->IsError && !_param->Title.empty());
    _errorTitleArea->SetActive(_param->IsError);
    (_param->IsError ? _errorTitleText : _titleText)->SetText(_param->Title);

    _scrollMessage->SetText(_param->Message);
    _scrollMessage->SetColor(_param->IsError ? ErrorMessageColor : MessageColor);
    _scrollArea->GetNode()->SetActive(!_param->Message.empty());
    ShowText(_lowerAlertMessage, _param->AlertMessage);
}

void CommonDialogView::ShowButtons() {
    ShowButton(_negativeButton, _param->NegativeButtonText);
    ShowButton(_neutralButton, _param->NeutralButtonText);
    ShowButton(_iconButton, _param->IconButtonText);
    ShowButton(_positiveButton, _param->PositiveButtonText);
    _positiveButton->Interactable = _param->IsInteractablePositiveButton;
    _closeButton->GetNode()->SetActive(_param->IsCloseButton);

    using SoundDefine::SEType;
    const SEType cue = _param->NeutralButtonSeType == SEType::None ? SEType::Ok : _param->NeutralButtonSeType;
    _neutralButton->ClickSound()->SetSESound(cue);
    _iconButton->ClickSound()->SetSESound(cue);
    // The load is not awaited, so the dialog can be on screen before its icon is.
    if (!_param->IconButtonItemIcon.empty()) {
        _whileOpen += GameManager::IconLoader().LoadItemIcon(_iconButton->IconImage(), _param->IconButtonItemIcon);
    }
}

void CommonDialogView::ShowHoldings() {
    _crystalCountItemArea->SetActive(_param->IsShowCrystal || _param->IsShowEventPackTicket);
    // The ticket borrows the premium row, so the free row has nothing to show beside it.
    _useFreeCrystalContent->GetNode()->SetActive(!_param->IsShowEventPackTicket);
    // The ticket wins when both flags are set.
    if (_param->IsShowEventPackTicket) {
        SetHasEventPackTicket();
    } else if (_param->IsShowCrystal) {
        SetHasCrystalCount();
    }
}

void CommonDialogView::SetHasCrystalCount() {
    // The counts are read once, at opening. A change while the dialog is open does not reach the
    // rows.
    const Owned<UserDataStore> user = GetDataStore<UserDataStore>();
    ShowCrystals(_usePremiumCrystalContent, ItemId::Crystal, user->Crystal.Value());
    ShowCrystals(_useFreeCrystalContent, ItemId::FreeCrystal, user->FreeCrystal.Value());
}

void CommonDialogView::SetHasEventPackTicket() {
    // The shop shows this row only to a player who has no ticket.
    const MasterData::Item ticket = MasterUtility::GetItem(ItemId::EventPackTicket);
    // The "0" is fixed and not read from the store, so `IsShowEventPackTicket` may be set only
    // while the player has no ticket.
    _usePremiumCrystalContent->Initialize(ticket.Icon(), TextManager::Get(ticket.Name()), "0");
}

} // namespace Quor
