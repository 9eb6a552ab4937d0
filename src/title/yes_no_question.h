#pragma once

#include "app/dialogs/common_dialog.h"
#include "rules/text/text_manager.h"

namespace Quor {

/// A stock dialog that only its two buttons answer.
inline Task<bool> AskYesOrNo(std::string title, std::string message, Size size = Size::Small) {
    return CommonDialog::Ask(
        Share(CommonDialogParameter{.DialogSize = size,
                                    .Title = std::move(title),
                                    .Message = std::move(message),
                                    .NegativeButtonText = TextManager::GetUiText("NoButtonText"),
                                    .PositiveButtonText = TextManager::GetUiText("YesButtonText")}));
}

} // namespace Quor
