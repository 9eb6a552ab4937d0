/*
 * Shows a one-button notice through the common dialog; the task it returns is that of the dialog
 * itself.
 */
#include "purchases/purchase_notice.h"

#include "app/dialogs/common_dialog.h"
#include "rules/text/text_manager.h"

namespace Quor {

Task<> ShowPurchaseNotice(std::string title, std::string message) {
    return CommonDialog::Ask(Share(CommonDialogParameter{
        .Title = std::move(title),
        .Message = std::move(message),
        .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text"),
    }));
}

} // namespace Quor
