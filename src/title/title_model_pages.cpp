/*
 * Shows the terms dialog and opens the title's web pages, whose addresses come from local
 * constants in the master data. The time of the terms that were agreed to is saved for the boot to
 * compare with the server's.
 */
#include "title/title_model.h"

#include "app/android_back_key_manager.h"
#include "app/dialogs/custom_dialog.h"
#include "app/dialogs/quor_dialog_view.h"
#include "framework/utility/utils.h"
#include "masterdata/queries/constants.h"
#include "network/api.h"
#include "network/web_address.h"
#include "persistence/records/small_records.h"

namespace Quor {

/// Collects consent to the terms, and links to their text.
class TermsAgreementDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/terms_agreement_dialog";
};

REGISTER_COMPONENT(TermsAgreementDialogView);

namespace {

// Takes the name of a constant, not an address. Without an account the page opens with an empty
// id.
void OpenInBrowser(std::string_view localConstant) {
    const auto account = TitleModel::Account();
    Utils::OpenURL(WebAddress::WithViewId(MasterUtility::GetLocalConstString(localConstant),
                                          account ? account->ViewUserId() : ""));
}

} // namespace

Task<bool> TitleModel::ShowTermsAgreementDialog() {
    AndroidBackKeyManager::SetIsEnableBackKey(true);
    const bool agreed = co_await CustomDialog<TermsAgreementDialogView>::Show(MakeShared<DialogParameterBase>(),
                                                                              &TermsAgreementDialogView::OnDecision);
    if (agreed) {
        QuorSaveUtility::Save(SaveKeys::TermsOfUseUpdateAt, Kestrel::Network::Api::TermsOfUseUpdateAt);
    }
    // Consent lets the boot go on, so the key is switched off again; a refusal returns to the
    // title, where it has to work.
    AndroidBackKeyManager::SetIsEnableBackKey(!agreed);
    co_return agreed;
}

void TitleModel::OnClickSupportInquiry() {
    OpenInBrowser("title_url_support");
}

void TitleModel::OnClickComicSite() {
    OpenInBrowser("title_url_comic_site");
}

} // namespace Quor
