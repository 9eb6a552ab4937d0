#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Text;
class TextInput;

/// What the server wants to hear back before it deletes an account. Empty after a failure.
struct AccountDeleteCode {
    int ResultCode = 0;
    std::string Code;
};

struct SettingAccountDeleteConfirmDialogParameter : DialogParameterBase {
    std::function<Task<AccountDeleteCode>()> GetAccountDeleteCode;
    std::function<Task<bool>(std::string code)> DeleteAccount;
};

/// The last question before an account is deleted: the player types a code from the server. The opener closes it
/// on `OnClickClose`. After a deletion it closes itself, and leaves a message that nothing closes.
class SettingAccountDeleteConfirmDialogView final
    : public QuorDialogViewBase<SettingAccountDeleteConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_account_delete_confirm_dialog";

private:
    void Initialize() override;
    Task<> OnOpen() override;
    Task<> SetAccountDeleteCode();
    Task<> OnClickDeleteExecution();
    Task<> ShowSuccessAndClose();
    void SetInteractable(bool interactable);

    Ref<Button> _crossButton;
    Ref<Button> _cancelButton;
    Ref<Button> _deleteExecutionButton;
    Ref<Text> _accountDeleteCodeText;
    Ref<TextInput> _passwordInputField;
    FIELDS(_crossButton, _cancelButton, _deleteExecutionButton, _accountDeleteCodeText, _passwordInputField)

    /// None when the server gave none.
    std::optional<std::string> _code;
};

} // namespace Quor
