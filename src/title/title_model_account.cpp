/*
 * Changes which account this device holds: it takes one over, deletes one, and clears the saves
 * that belong to it. A take-over wipes the saves only after the server has accepted it, and
 * reports 0 or the code that stopped it. A finished battle goes into a list of owed runs before a
 * wipe and comes back to the resume slot through TakeUpOwedBattle, matched by ViewUserId.
 */
#include "title/title_model.h"

#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "network/endpoints/account.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"
#include "settings/account/account_deletion.h"
#include "settings/account/setting_account_delete_confirm_dialog.h"
#include "title/debug_select_server_settings_view.h"
#include "title/takeover/takeover_dialog.h"

#include <algorithm>

namespace Quor {
namespace {

using namespace Server::Account;

/// The device's display and control options, which an account that is taken over keeps.
LocalUserData::Values OptionsOfDevice() {
    // RequestTakeover gets here after the wipe, which spares the account keys, so the old record
    // can still be read.
    GetDataStore<LocalUserDataStore>()->Refresh();
    const Shared<LocalUserData> record = TitleModel::Account();
    if (!record) {
        return {.GraphicQuality = LocalUserData::GetDefaultGraphicQuality(),
                .CameraPosition = LocalUserData::CameraPositionType::TypeA};
    }
    LocalUserData::Values options = record->ToValues();
    options.GraphicQuality = record->GraphicQuality();
    options.MaxFps = record->MaxFps();
    return options;
}

// Keeps one run per account: an older run with the same ViewUserId goes first, so a list of A and
// B plus a new run of A becomes B, A.
void SetAside(const LocalBattleSaveData& battle) {
    auto owed = QuorSaveUtility::LoadOrDefault<LocalOwedBattleData>(SaveKeys::OwedBattles);
    std::erase_if(owed.Runs, [&](const auto& run) { return run.ViewUserId == battle.ViewUserId; });
    owed.Runs.push_back(battle);
    QuorSaveUtility::Save(SaveKeys::OwedBattles, owed);
}

} // namespace

Task<TakeoverCheck> TitleModel::RequestCheckTakeoverData(Models::CheckTakeOverDataRequest request) {
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    if (const int result = co_await RequestMakeSession()) {
        co_return {result};
    }
    const auto [response, ok] = co_await CallApi(AccountCheckTakeOverDataPost, std::move(request), false);
    co_return ok ? TakeoverCheck{0, response.Data->User} : TakeoverCheck{response.ResultCode};
}

Task<int> TitleModel::RequestTakeover(Models::TakeOverDataRequest request) {
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    if (const int result = co_await RequestMakeSession()) {
        co_return result;
    }
    const auto [response, ok] = co_await CallApi(AccountTakeOverDataPost, std::move(request), false);
    if (!ok) {
        co_return response.ResultCode;
    }
    co_await DeleatLocalData();
    co_await AdoptAccount(response.Data, OptionsOfDevice());
    UpdateUser(response.Data->User);
    GameManager::SetCacheLevel(static_cast<int>(response.Data->User->Level));
    co_return 0;
}

Task<> TitleModel::DeleatLocalData(std::vector<std::string> kept) {
    if (const auto battle = LocalBattleSaveData::LoadResumeData(); battle->EndLog) {
        // TakeUpOwedBattle finds a run by its owner, so a run without one gets the current
        // account's id before it is set aside.
        if (const auto account = Account(); account && battle->ViewUserId.empty()) {
            battle->ViewUserId = account->ViewUserId();
            battle->SaveResumeData();
        }
        SetAside(*battle);
        kept.push_back(SaveKeys::BattleResume); // Until the next login, since a full disk may refuse the copy for now.
    }
    // OwedBattles has to be among these, or the wipe would take the copy that SetAside has just
    // written.
    kept.insert(kept.end(), {LocalUserDataStore::GetLocalUserDataKey(0), SaveKeys::DebugServerSettings,
                             SaveKeys::ServerOfAccount, SaveKeys::OwedBattles});
    for (const auto& server : DebugSelectServerSettingsView::ServersOfBuild()) {
        kept.push_back(LocalUserDataStore::GetLocalUserDataKey(static_cast<int>(server.SettingsValue)));
    }
    // Not a coroutine: the steps above run during the call itself, and the caller awaits the task
    // of DeleteAll.
    return QuorSaveUtility::DeleteAll(std::move(kept));
}

Task<AccountDeleteCode> TitleModel::RequestGetAccountDeleteCode() {
    const auto [response, ok] = co_await CallApi(AccountGetAccountDeleteCodePost);
    co_await TellOfMaintenance(response.ResultCode);
    co_return ok ? AccountDeleteCode{0, response.Data->DeleteCode} : AccountDeleteCode{response.ResultCode};
}

Task<bool> TitleModel::RequestDeleteAccount(std::string code) {
    // Noted before the call, so that a lost answer leaves a trace: a later UserNotFound then
    // counts as the deletion that was asked for.
    AccountDeletion::NoteSent();
    const auto [response, ok] = co_await CallApi(AccountDeleteAccountPost, {.DeleteCode = code});
    // Worked out before the note is dropped, because IsDeletedAsAsked relies on it. After NoAnswer
    // the outcome is open and the note stays.
    const bool isDeleted = ok || IsDeletedAsAsked(response.ResultCode);
    if (response.ResultCode != Server::AppResultCode::NoAnswer) {
        AccountDeletion::DropNote();
    }
    co_await TellOfMaintenance(response.ResultCode);
    co_return isDeleted;
}

bool TitleModel::IsDeletedAsAsked(int resultCode) {
    return resultCode == Server::AppResultCode::UserNotFound && AccountDeletion::WasSent();
}

void TitleModel::TakeUpOwedBattle(const std::string& viewUserId) {
    const auto battle = LocalBattleSaveData::LoadResumeData();
    // Another account's battle has to leave the slot. With an EndLog it moves to the owed list,
    // without one it is discarded; a battle that names no owner stays.
    if (!battle->ViewUserId.empty() && battle->ViewUserId != viewUserId) {
        if (battle->EndLog) {
            SetAside(*battle);
        }
        LocalBattleSaveData::DeleteResumeData();
    }
    auto owed = QuorSaveUtility::LoadOrDefault<LocalOwedBattleData>(SaveKeys::OwedBattles);
    const auto own = std::ranges::find(owed.Runs, viewUserId, &LocalBattleSaveData::ViewUserId);
    if (own == owed.Runs.end()) {
        return;
    }
    // Written to the slot before it leaves the list, so an interruption in between leaves the run
    // in both places and not in neither.
    own->SaveResumeData();
    owed.Runs.erase(own);
    QuorSaveUtility::Save(SaveKeys::OwedBattles, owed);
}

Task<> TitleModel::TellOfMaintenance(int resultCode) {
    if (resultCode == Server::AppResultCode::MaintenanceAll) {
        co_await ShowApiErrorDialog(resultCode);
        // Cleared before the reload, or the title would open the deletion dialog again.
        GameManager::SetDisplayDeleteAccountDialog(false);
        GameManager::ChangeScene(SceneName::Title);
    }
}

} // namespace Quor
