#include "title/terms_agreement_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/master_utility.h"
#include "rules/text/text_manager.h"
#include "settings/web_view_dialog.h"

namespace Quor {
namespace {

void ShowPage(std::string_view titleKey, std::string_view pathConstant) {
    CustomDialog<SettingWebViewDialogView>::Show(Share(SettingWebViewDialogParameter{
        .Title = TextManager::GetUiText(titleKey),
        .Url = Kestrel::RemoteAssetUtility::RuntimeUrl + MasterUtility::GetConstString(pathConstant)}));
}

} // namespace

REGISTER_COMPONENT(TermsAgreementDialogView);

void TermsAgreementDialogView::Initialize() {
    _termsOfServiceButton->OnClick().Subscribe(this, [] { ShowPage("TermsOfServiceButtonText", "url_terms"); });
    _personalInformationProtectionLawButton->OnClick().Subscribe(
        this, [] { ShowPage("PersonalInformationProtectionLawButtonText", "url_privacy_policy"); });
}

Stream<bool> TermsAgreementDialogView::OnAnswer() const {
    return OnClickButton().Map(
        [](Ref<DialogButton> button) { return button->ButtonType == DialogButtonType::Decision; });
}

} // namespace Quor
