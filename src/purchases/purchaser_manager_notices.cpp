#include "purchases/purchaser_manager.h"

#include "app/dialogs/common_dialog.h"
#include "rules/text/text_manager.h"

namespace Quor {

Task<> PurchaserManager::ShowPurchaseStopDialog() {
    return CommonDialog::Ask(
        Share(CommonDialogParameter{.Title = TextManager::Get("purchase_stop_title_text"),
                                    .Message = TextManager::Get("purchase_stop_message_text"),
                                    .PositiveButtonText = TextManager::Get("common_dialog_positive_button_text")}));
}

} // namespace Quor
