/*
 * Serves two modes of one dialog: it shows an issued code with a password to choose or copy, or
 * takes both as typed input. SetParameters switches the widgets to the mode, and AskUntilAccepted
 * then passes each entry to the caller's function until one is accepted or the player declines.
 * The password itself stays in the input field, while a separate text shows a masked copy of it. A
 * change in either field decides anew whether the positive button can be pressed.
 */
#include "title/takeover/take_over_code_dialog.h"

#include "app/controls/quor_button.h"
#include "app/input_guard.h"
#include "base/text.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/text_input.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utils.h"
#include "masterdata/queries/constants.h"
#include "protocol/local_app_const.h"

namespace Quor {
namespace {

constexpr char MaskCharacter = '*';
constexpr int DefaultHideMilliseconds = 1000;

// The constant is in milliseconds and the timer wants seconds: "1500" gives 1.5, since dividing by
// 1000.0 keeps the fraction. Text that is no number falls back to 1000, so one second.
double HideSeconds() {
    const auto milliseconds = TryParseInt(MasterUtility::GetLocalConstString("hide_last_oneletter_interval"));
    return milliseconds.value_or(DefaultHideMilliseconds) / 1000.0;
}

} // namespace

REGISTER_COMPONENT(TakeOverCodeDialogView);

void TakeOverCodeDialogView::Initialize() {
    _codeInputField->MaxLength = LocalAppConst::TakeOverCodeCharacterMax;
    _passInputField->MaxLength = LocalAppConst::TakeOverPassCharacterMax;
    _codeCopyButton->OnClick().Subscribe(this, [this] { Utils::CopyClipboard(CodeText()); });
    _passCopyButton->OnClick().Subscribe(this, [this] { Utils::CopyClipboard(PassText()); });
    _codeInputField->OnValueChanged().Subscribe(this, [this] { InteractablePositiveButton(); });
    _passInputField->OnValueChanged().Subscribe(this, [this] {
        InteractablePositiveButton();
        ShowLastCharacter();
    });
}

void TakeOverCodeDialogView::SetParameters(Shared<TakeOverCodeDialogParameter> param) {
    // IsIssuance and IssuedPassword read _param, so it must be set before this runs.
    _codeInputField->GetNode()->SetActive(!IsIssuance());
    _issuedCodeArea->SetActive(IsIssuance());
    _passCopyButton->GetNode()->SetActive(IsIssuance());
    _codeInputField->SetText({});
    _codeText->SetText(param->IssueCode);
    _passInputField->SetText(IssuedPassword() ? param->IssuePass : "");
    _passInputField->ReadOnly = IssuedPassword();
    // Covers a password that was just filled in, and stops a timer left from an earlier change.
    MaskPassword();
    // Comes after the fields are filled, because the positive button's state is worked out from
    // them.
    SetButtonsInteractable(true);
    if (IsIssuance()) {
        _issuanceMessageText->SetKey(IssuedPassword() ? "takeover_code_pass_issued_message"
                                                      : "takeover_code_pass_issuance_message");
    } else {
        _issuanceMessageText->SetKey("takeover_code_pass_input_message");
    }
}

Task<bool> TakeOverCodeDialogView::AskUntilAccepted(Submit submit) {
    const Stream<bool> onAnswer = YesOrNo(_positiveButton->OnClick());
    while (co_await onAnswer) {
        // Lives for one round of the loop, so a refused entry frees the back key before the next
        // wait.
        const Disposable pause = InputGuard::BlockBackKey();
        // The close button goes off too, so the player can neither submit twice nor leave while an
        // answer is pending.
        SetButtonsInteractable(false);
        if (co_await submit(CodeText(), PassText())) {
            co_return true;
        }
        // Reached only after a refusal. Once accepted, the buttons stay off and closing is left to
        // the caller.
        SetButtonsInteractable(true);
    }
    co_return false;
}

std::string TakeOverCodeDialogView::CodeText() const {
    // When a code is issued, the input field is hidden and empty, so the parameter is the source.
    return IsIssuance() ? _param->IssueCode : _codeInputField->GetText();
}

std::string TakeOverCodeDialogView::PassText() const {
    return _passInputField->GetText();
}

bool TakeOverCodeDialogView::IsIssuance() const {
    return _param->Type == TakeOverCodeDialogParameter::TakeoverInputType::Issuance;
}

bool TakeOverCodeDialogView::IssuedPassword() const {
    return IsIssuance() && !_param->IssuePass.empty();
}

void TakeOverCodeDialogView::SetButtonsInteractable(bool isInteractable) {
    for (const Ref<QuorButton>& button : {_closeButton, _positiveButton, _codeCopyButton, _passCopyButton}) {
        button->Interactable = isInteractable;
    }
    // The loop has just switched the positive button on without looking at the fields, so its own
    // rule must be applied last.
    if (isInteractable) {
        InteractablePositiveButton();
    }
}

void TakeOverCodeDialogView::InteractablePositiveButton() {
    // With an issued password there is nothing to submit, so the button stays off. Otherwise both
    // texts are needed: a code with an empty password keeps it off.
    _positiveButton->Interactable = !IssuedPassword() && !CodeText().empty() && !PassText().empty();
}

void TakeOverCodeDialogView::ShowLastCharacter() {
    MaskPassword();
    const std::string password = PassText();
    // For an empty password, size() - 1 would wrap round to a huge count and back() would be
    // undefined.
    if (!password.empty()) {
        // "abc" is shown as "**c" until the timer masks it to "***".
        _showPasswordText->SetText(std::string(password.size() - 1, MaskCharacter) + password.back());
        // MaskPassword above has cleared the previous timer, so fast typing cannot let an old one
        // hide the new character early.
        _maskTimer += Streams::Timer(HideSeconds()).Subscribe(this, [this] { MaskPassword(); });
    }
}

void TakeOverCodeDialogView::MaskPassword() {
    _maskTimer.Clear();
    _showPasswordText->SetText(std::string(PassText().size(), MaskCharacter));
}

} // namespace Quor
