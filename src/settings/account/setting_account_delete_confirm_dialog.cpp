/*
 * Shows a deletion code, compares it with what the player types, and runs the deletion through the
 * parameter's callbacks. The code is fetched before the dialog finishes opening. The order after a
 * matching input matters: the buttons are locked, the account is deleted, and only after that
 * succeeds is the device's data cleared.
 */
#include "settings/account/setting_account_delete_confirm_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/text_input.h"
#include "engine/ui/graphics/text.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"
#include "settings/account/account_deletion.h"

namespace Quor {

REGISTER_COMPONENT(SettingAccountDeleteConfirmDialogView);

void SettingAccountDeleteConfirmDialogView::Initialize() {
    _passwordInputField->MaxLength = LocalAppConst::AccountDeleteCodeCharacterMax;
    // Keeps the delete button off while the input is empty; whether the code is right is checked
    // at the click.
    _passwordInputField->Value().Subscribe(
        this, [this](const std::string& input) { _deleteExecutionButton->Interactable = !input.empty(); });
    _deleteExecutionButton->OnClick().Subscribe(this, [this] { OnClickDeleteExecution(); });
}

Task<> SettingAccountDeleteConfirmDialogView::OnOpen() {
    // Invisible and inert while the code is being fetched.
    _rootCanvasGroup->Alpha = 0;
    _rootCanvasGroup->Interactable = false;
    co_await SetAccountDeleteCode();
    co_await QuorDialogView::OnOpen();
}

Task<> SettingAccountDeleteConfirmDialogView::SetAccountDeleteCode() {
    const auto [resultCode, code] = co_await _param->GetAccountDeleteCode();
    // Only a result of 0 counts as success. Anything else leaves no code, which blanks the text
    // and makes OnClickDeleteExecution return at once.
    _code = resultCode == 0 ? std::optional(code) : std::nullopt;
    _accountDeleteCodeText->SetText(_code.value_or(""));
    if (!_code) {
        GameManager::SetDisplayDeleteAccountDialog(false); // Or a title that the failure reloads would ask again.
    }
}

Task<> SettingAccountDeleteConfirmDialogView::OnClickDeleteExecution() {
    if (!_code) {
        co_return;
    }
    if (_passwordInputField->GetText() != _code) {
        co_return co_await CommonDialog::ShowNoticeDialog(
            {}, TextManager::GetUiText("DeleteAccountWrongInputDialogMessage"), Size::Small);
    }
    // Keeps a second click from starting another deletion while this one runs. The buttons come
    // back only if DeleteAccount returns false, with the local data untouched.
    SetInteractable(false);
    if (!co_await _param->DeleteAccount(*_code)) {
        co_return SetInteractable(true);
    }
    co_await AccountDeletion::ClearLocalData();
    // Ends the request for this dialog that was set before the change to the title.
    GameManager::SetDisplayDeleteAccountDialog(false);
    co_await ShowSuccessAndClose();
    // It has no buttons, so this never ends.
    co_await CommonDialog::Ask(
        Share(CommonDialogParameter{.Message = TextManager::Get("quit_application_after_delete_text")}));
}

Task<> SettingAccountDeleteConfirmDialogView::ShowSuccessAndClose() {
    const auto notice = co_await CustomDialog<CommonDialogView>::Open(AccountDeletion::SuccessNotice());
    co_await notice->OnClickPositiveButton();
    // Closes this dialog and the notice together, and waits for both.
    co_await WhenAll({Close(), notice->Close()});
}

void SettingAccountDeleteConfirmDialogView::SetInteractable(bool interactable) {
    for (const Ref<Button>& button : {_crossButton, _cancelButton, _deleteExecutionButton}) {
        button->Interactable = interactable;
    }
}

} // namespace Quor
