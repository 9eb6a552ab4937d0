#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <functional>

namespace Quor {

class QuorButton;
class Text;
class TextInput;

struct TakeOverCodeDialogParameter : DialogParameterBase {
    enum class TakeoverInputType { Issuance, Takeover };

    std::string IssueCode;
    /// Empty while the account has none. One that is set can only be copied.
    std::string IssuePass;
    TakeoverInputType Type = TakeoverInputType::Issuance;
};

/// The take-over code and its password: shown and chosen on the old device, typed in on the new one.
class TakeOverCodeDialogView final : public QuorDialogViewBase<TakeOverCodeDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/take_over_code_dialog";

    using Submit = std::function<Task<bool>(std::string code, std::string password)>;

    /// Hands each entry to `submit` until that accepts one (true) or the player closes the dialog (false).
    Task<bool> AskUntilAccepted(Submit submit);

private:
    void Initialize() override;
    void SetParameters(Shared<TakeOverCodeDialogParameter> param) override;
    std::string CodeText() const;
    std::string PassText() const;
    bool IsIssuance() const;
    bool IssuedPassword() const;
    void SetButtonsInteractable(bool isInteractable);
    void InteractablePositiveButton();
    void ShowLastCharacter();
    void MaskPassword();

    Ref<TextInput> _codeInputField;
    Ref<TextInput> _passInputField;
    Ref<QuorButton> _closeButton;
    Ref<QuorButton> _positiveButton;
    Ref<QuorButton> _codeCopyButton;
    Ref<QuorButton> _passCopyButton;
    Ref<Node> _issuedCodeArea;
    Ref<Text> _codeText;
    Ref<Text> _showPasswordText;
    Ref<Text> _issuanceMessageText;
    FIELDS(_codeInputField, _passInputField, _closeButton, _positiveButton, _codeCopyButton, _passCopyButton,
           _issuedCodeArea, _codeText, _showPasswordText, _issuanceMessageText)

    SubscriptionGroup _maskTimer;
};

} // namespace Quor
