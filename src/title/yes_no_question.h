#pragma once

#include "app/dialogs/common_dialog.h"
#include "rules/text/text_manager.h"

namespace Quor {

/// A tap beside the question and the back key mean No.
inline Task<bool> AskYesOrNo(std::string title, std::string message, Size size = Size::Small) {
    const CommonDialog::Holder question = co_await CommonDialog::OpenConfirmDialog(
        std::move(title), std::move(message), {}, TextManager::GetUiText("YesButtonText"),
        TextManager::GetUiText("NoButtonText"), size);
    const bool isAgreed = co_await question->OnAnswer();
    co_await question->Close();
    co_return isAgreed;
}

} // namespace Quor
