#include "settings/account/account_deletion.h"

#include "app/dialogs/common_dialog_view.h"
#include "app/game_manager.h"
#include "base/files.h"
#include "base/log.h"
#include "framework/assets/remote_asset_utility.h"
#include "persistence/quor_save_utility.h"
#include "persistence/stores/local_user_data_store.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor::AccountDeletion {
namespace {

Shared<LocalUserData> Account() {
    return GetDataStore<LocalUserDataStore>()->LocalUserData.Value();
}

/// Downloads that stay behind hold nothing of the player's, so they do not stop the deletion.
Task<> ClearDownloads() {
    try {
        co_await Kestrel::RemoteAssetUtility::RemoteAssetCacheClear();
    } catch (const FileError& error) {
        Log::Error(error.what());
    }
}

} // namespace

void NoteSent() {
    QuorSaveUtility::Save(SaveKeys::AccountDeletionSent, Account()->ViewUserId());
}

bool WasSent() {
    return Account() && QuorSaveUtility::TryLoad<std::string>(SaveKeys::AccountDeletionSent) == Account()->ViewUserId();
}

void DropNote() {
    if (WasSent()) {
        QuorSaveUtility::Delete(SaveKeys::AccountDeletionSent);
    }
}

Task<> ClearLocalData() {
    GetDataStore<LocalUserDataStore>()->Delete();
    DataStoreManager::Instance().DeleteAllDataStore();
    // The server stays the one that a next account in this run is made on, and other accounts keep what they are owed.
    co_await QuorSaveUtility::DeleteAll({SaveKeys::ServerOfAccount, SaveKeys::OwedBattles});
    co_await ClearDownloads();
    GameManager::ImageLoaderCacheClear();
    SoundManager::Instance()->ReleaseAllHandle();
    co_await SoundManager::Instance()->ReInitialize();
}

Shared<CommonDialogParameter> SuccessNotice() {
    return Share(CommonDialogParameter{.Title = TextManager::GetUiText("DeleteAccountConfirmTitleText"),
                                       .Message = TextManager::GetUiText("DeleteAccountSuccessDialogMessage"),
                                       .PositiveButtonText = TextManager::GetUiText("OKButtonText")});
}

} // namespace Quor::AccountDeletion
