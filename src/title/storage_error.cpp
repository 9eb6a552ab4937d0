/*
 * Shows the dialogs for trouble with reading or writing files on the device. Most go through Show,
 * which offers a single button and names the folder concerned. The question about a damaged
 * account builds its own dialog, since it needs two buttons, the path of the file and an answer.
 * Nothing is written or replaced here; that is left to the caller.
 */
#include "title/storage_error.h"

#include "app/dialogs/common_dialog.h"
#include "base/files.h"
#include "engine/assets/content.h"
#include "framework/save/save_utility.h"
#include "persistence/stores/local_user_data_store.h"
#include "rules/text/text_manager.h"

namespace Quor::StorageError {
namespace {

// The folder defaults to the data folder, looked up at each call. It is the argument that the
// message text is formatted with.
Task<> Show(const char* titleKey, const char* messageKey, const char* buttonKey,
            const std::string& folder = DataFolder()) {
    return CommonDialog::Ask(Share(CommonDialogParameter{.DialogSize = Size::Small,
                                                         .IsError = true,
                                                         .Title = TextManager::Get(titleKey),
                                                         .Message = TextManager::Format(messageKey, folder),
                                                         .PositiveButtonText = TextManager::Get(buttonKey)}));
}

/// Lets a line end within the file's enciphered name, or that long word would shrink the whole message.
std::string Breakable(const std::string& file) {
    constexpr std::string_view ZeroWidthSpace = "\u200B";
    constexpr std::size_t PieceLength = 6;
    std::string text = Files::FolderOf(file) + "/";
    const std::string name = Files::NameOf(file);
    // Pieces are counted in bytes: a name of 14 becomes 6, 6 and 2, since append stops at the end
    // of the name. The break marks have no width but are part of the text, so the result is for
    // display and does not work as a path.
    for (std::size_t place = 0; place < name.size(); place += PieceLength) {
        text.append(name, place, PieceLength).append(ZeroWidthSpace);
    }
    return text;
}

} // namespace

Task<> AskToRetry() {
    // Title and message are the same as in ShowUnwritable; only the button differs, offering
    // another try instead of a plain confirmation.
    return Show("storage_write_error_title", "storage_write_error_message", "api_error_retry_button");
}

Task<> ShowUnwritable() {
    return Show("storage_write_error_title", "storage_write_error_message", "api_error_ok_button");
}

Task<> ShowUnreadableAccount() {
    return Show("storage_read_error_title", "storage_read_error_message", "api_error_ok_button");
}

Task<bool> AskToReplaceDamagedAccount() {
    // The path is derived from the same key as the account's save, so the player sees the very
    // file that is damaged.
    const std::string file = Kestrel::SaveUtility::GetEncryptSavePath(LocalUserDataStore::GetLocalUserDataKey());
    return CommonDialog::Ask(
        Share(CommonDialogParameter{.DialogSize = Size::Large,
                                    .IsError = true,
                                    .Title = TextManager::Get("account_damaged_title"),
                                    .Message = TextManager::Format("account_damaged_message", Breakable(file)),
                                    .NegativeButtonText = TextManager::Get("account_damaged_back_button"),
                                    .PositiveButtonText = TextManager::Get("account_damaged_new_button")}));
}

Task<> ShowUnreadableSounds() {
    // Sounds are read from the content folder, so that one is named instead of the default.
    return Show("sound_read_error_title", "sound_read_error_message", "api_error_retry_button", Content::Root());
}

} // namespace Quor::StorageError
