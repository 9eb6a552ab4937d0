/*
 * Turns a page chosen in the component's field into a title key and a path, and hands both to the
 * web dialog when the button is clicked. The click is bound in Start, and the field is read at
 * each click.
 */
#include "engine/ui/controls/button.h"
#include "masterdata/queries/constants.h"
#include "settings/web_view_dialog.h"

namespace Quor {

/// Makes its node's button open a legal or help page over the dialog that holds it.
class WebPageButton final : public Component {
public:
    // A new page also needs a case in ShowPage, or its button opens nothing.
    enum class Page { TermsOfService, PrivacyPolicy, TransactionLaw, PaymentServices, RightExpression, Faq, Help };

private:
    void Start() override {
        // The Button has to be on the same node as this component.
        GetComponent<Button>()->OnClick().Subscribe(this, [this] { ShowPage(); });
    }

    Task<> ShowPage() const {
        using MasterUtility::GetConstString;
        const auto show = SettingWebViewDialogView::ShowPage;
        switch (_page) {
        case Page::TermsOfService:
            return show("TermsOfServiceButtonText", GetConstString("url_terms"));
        case Page::PrivacyPolicy:
            return show("PersonalInformationProtectionLawButtonText", GetConstString("url_privacy_policy"));
        case Page::TransactionLaw:
            return show("SpecifiedCommercialTransactionActButtonText", GetConstString("url_transaction_law"));
        case Page::PaymentServices:
            return show("SpecifiedPaymentServiceButtonActButtonText", GetConstString("url_specified_payment_service"));
        case Page::RightExpression:
            return show("RightExpressionButtonText", GetConstString("url_right_expression"));
        // The legal pages take their paths from master constants, while these two are fixed here
        // and lead to the ja folder. Both kinds are appended to the asset host's address by the
        // dialog.
        case Page::Faq:
            return show("SuppurtFAQButtonText", "/webview/faq/ja/faq.html");
        case Page::Help:
            return show("SuppurtHelpViewButtonText", "/webview/helps/ja/helps.html");
        }
        // Reached only when the field holds a value outside the enumeration; the click then does
        // nothing.
        return {};
    }

    Page _page = Page::TermsOfService;
    FIELDS(_page)
};

REGISTER_COMPONENT(WebPageButton);

} // namespace Quor
