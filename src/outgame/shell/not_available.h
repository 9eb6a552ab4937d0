#pragma once

#include "app/dialogs/common_dialog.h"
#include "rules/text/text_manager.h"

namespace Quor {

/// What a button shows when the game does not have the screen behind it yet.
inline Task<> ShowNotAvailable() {
    return CommonDialog::ShowNoticeDialog(TextManager::GetUiText("NotAvailableTitle"),
                                          TextManager::GetUiText("TabNotAvailable"));
}

} // namespace Quor
