#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;

/// Collects consent to the terms, and links to their text.
class TermsAgreementDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/terms_agreement_dialog";

private:
    void Initialize() override;

    Ref<Button> _termsOfServiceButton;
    Ref<Button> _personalInformationProtectionLawButton;
    FIELDS(_termsOfServiceButton, _personalInformationProtectionLawButton)
};

} // namespace Quor
