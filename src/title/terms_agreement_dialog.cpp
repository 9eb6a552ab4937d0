/*
 * Opens the terms of service and the privacy policy in a web view, each from its own button.
 */
#include "title/terms_agreement_dialog.h"

#include "engine/ui/controls/button.h"
#include "masterdata/master_utility.h"
#include "settings/web_view_dialog.h"

namespace Quor {
namespace {

// The second argument names a master data constant that holds the page's address; it is looked up
// at each press.
void ShowPage(std::string_view titleKey, std::string_view pathConstant) {
    SettingWebViewDialogView::ShowPage(titleKey, MasterUtility::GetConstString(pathConstant));
}

} // namespace

REGISTER_COMPONENT(TermsAgreementDialogView);

void TermsAgreementDialogView::Initialize() {
    _termsOfServiceButton->OnClick().Subscribe(this, [] { ShowPage("TermsOfServiceButtonText", "url_terms"); });
    _personalInformationProtectionLawButton->OnClick().Subscribe(
        this, [] { ShowPage("PersonalInformationProtectionLawButtonText", "url_privacy_policy"); });
}

} // namespace Quor
