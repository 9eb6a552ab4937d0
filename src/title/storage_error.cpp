#include "title/storage_error.h"

#include "app/dialogs/common_dialog.h"
#include "base/files.h"
#include "engine/assets/content.h"
#include "rules/text/text_manager.h"

namespace Quor::StorageError {
namespace {

Task<> Show(const char* titleKey, const char* messageKey, const char* buttonKey,
            const std::string& folder = DataFolder()) {
    return CommonDialog::Ask(Share(CommonDialogParameter{.DialogSize = Size::Small,
                                                         .IsError = true,
                                                         .Title = TextManager::Get(titleKey),
                                                         .Message = TextManager::Format(messageKey, folder),
                                                         .PositiveButtonText = TextManager::Get(buttonKey)}));
}

} // namespace

Task<> AskToRetry() {
    return Show("storage_write_error_title", "storage_write_error_message", "api_error_retry_button");
}

Task<> ShowUnwritable() {
    return Show("storage_write_error_title", "storage_write_error_message", "api_error_ok_button");
}

Task<> ShowUnreadableAccount() {
    return Show("storage_read_error_title", "storage_read_error_message", "api_error_ok_button");
}

Task<> ShowUnreadableSounds() {
    return Show("sound_read_error_title", "sound_read_error_message", "api_error_retry_button", Content::Root());
}

} // namespace Quor::StorageError
