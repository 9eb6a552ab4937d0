#include "title/title_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "app/services/adjust_manager.h"
#include "app/tutorial_manager.h"
#include "engine/loop/random.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/utility/utils.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/tables.h"
#include "network/api.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/resource_voices.h"
#include "protocol/schema/veyras.h"
#include "purchases/ads_manager.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "settings/account/account_deletion.h"
#include "sound/sound_manager.h"
#include "sound/sound_player.h"
#include "title/server_of_account.h"
#include "title/storage_error.h"
#include "title/title_model.h"

namespace Quor {
namespace {

using Kestrel::RemoteAssetUtility;
using Kestrel::Network::Api;
using Server::AppResultCode;

constexpr const char* LoadSoundTag = "TitleCall";
constexpr const char* PlaceholderNickname = "ニックネーム";
constexpr int DefaultTitleCallVoice = 1010;

/// A stock dialog with one button, which alone closes it.
Task<> Tell(CommonDialogParameter message, std::string_view buttonKey = "OKButtonText") {
    message.SetNeutralButton(TextManager::GetUiText(buttonKey), SoundDefine::SEType::Ok);
    return CommonDialog::Ask(Share(std::move(message)));
}

Task<> ShowUpdateDialog(std::string storeLocation) {
    co_await Tell({.Message = TextManager::GetUiText("ClientVersionUpdateDialogMessage")}, "StoreButtonText");
    if (!storeLocation.empty()) {
        Utils::OpenURL(storeLocation);
        co_return;
    }
    co_await CommonDialog::Ask(
        Share(CommonDialogParameter{.Message = TextManager::GetUiText("NO_SOTRE_URL_MESSAGE"),
                                    .NegativeButtonText = TextManager::Get("dialog_common_close")}));
}

/// Null when the player has been told all there is to tell.
const char* LoginFailureMessage(int resultCode) {
    switch (resultCode) {
    case AppResultCode::WrongUserid:
    case AppResultCode::NoAnswer:
        return nullptr;
    case AppResultCode::UserAccountProtect:
        return "AccountUserProtectMessage";
    case AppResultCode::UserBanned:
        return "AccountUserBanMessage";
    default:
        return "AccountStateOtherMessage";
    }
}

/// Reads the account's save again if that failed before: its player may have put a backup in its place.
bool IsAccountReadable() {
    const auto store = GetDataStore<LocalUserDataStore>();
    if (store->IsUnreadable || store->IsDamaged) {
        store->Refresh();
    }
    return !store->IsUnreadable;
}

/// For a deletion whose reply never arrived.
Task<> FinishDeletion() {
    TitleModel::IsAccountUnknown = false;
    co_await AccountDeletion::ClearLocalData();
    co_await CommonDialog::Ask(AccountDeletion::SuccessNotice());
    GameManager::ChangeScene(SceneName::Title);
}

/// The time of the terms that were agreed to is missing after a take-over, whose player has to see them too. A server
/// that names no time has changed nothing.
bool IsUpdateTermsOfUse() {
    const auto current = DateTime::TryParse(Api::TermsOfUseUpdateAt);
    const auto agreed = DateTime::TryParse(QuorSaveUtility::LoadOrDefault<std::string>(SaveKeys::TermsOfUseUpdateAt));
    return current && (!agreed || *current > *agreed);
}

bool IsFirstLoginToday() {
    const auto previous = QuorSaveUtility::TryLoad<DateTime>(SaveKeys::LastLoginDateTime);
    return !previous || previous->Date() < GetDataStore<UserDataStore>()->LastLoginAt.Value().Date();
}

/// A player in the tutorial is spared the download until it asks by itself.
bool CanDownLoadAssetBundle() {
    return GetDataStore<UserDataStore>()->TutorialState.Value() ==
               static_cast<int>(TutorialManager::TutorialState::End) ||
           QuorSaveUtility::TryLoad<int>(SaveKeys::TutorialSequence) ==
               static_cast<int>(TutorialManager::TutorialType::End);
}

bool AreAssetsMissing() {
    return RemoteAssetUtility::CalculateDownloadSize(RemoteAssetUtility::RemoteAssetKeys) > 0;
}

/// False when a download was damaged and could not be replaced at once.
Task<bool> LoadSounds() {
    const auto indicator = LoadingManager::CreateLoadingTypeView();
    co_await SoundManager::Instance()->LoadAudio(false, LoadSoundTag);
    co_return !AreAssetsMissing();
}

/// The title calls of the agents that are out and whose clips are loaded.
std::vector<int> LoadedTitleCalls() {
    std::vector<int> voiceIds;
    const auto agents = MasterUtility::GetTable<MasterData::Veyras>();
    for (const MasterData::Veyra& agent : agents) {
        if (!MasterUtility::IsCheckLimitTimeAndCountry(agent.StartAt(), agent.EndAt(), agent.EventManagementId())) {
            continue;
        }
        for (const int id : {agent.VoiceidTitlecall1(), agent.VoiceidTitlecall2()}) {
            const auto voice = MasterUtility::GetResourceVoice(id);
            if (voice.IsValid() && SoundManager::Instance()->Voice()->Player()->HasClip(voice.AssetName())) {
                voiceIds.push_back(id);
            }
        }
    }
    return voiceIds;
}

void PlayTitleCall() {
    const auto calls = TutorialManager::Instance()->IsPlayTutorial() ? std::vector<int>() : LoadedTitleCalls();
    SoundManager::Instance()->Voice()->PlayToMasterId(
        calls.empty() ? DefaultTitleCallVoice : calls[Random::Cosmetic().Range(0, static_cast<int>(calls.size()))]);
}

} // namespace

Task<bool> TitlePresenter::StartProc() {
    if (!IsAccountReadable()) {
        co_await StorageError::ShowUnreadableAccount();
        co_return false;
    }
    if (!co_await SetupRemoteData()) {
        co_return false;
    }
    AdjustManager::Instance()->Initialize();
    if (Api::ClientAssetBundleVersionHash.empty()) {
        co_await CommonDialog::ShowErrorDialog(TextManager::Get("catalog_download_error_dialog_title_text"),
                                               TextManager::Get("catalog_download_error_dialog_message_text"));
        GameManager::ChangeScene(SceneName::Title);
        co_return false;
    }
    if (Api::ForcedUpdate == 1) {
        co_await ShowUpdateDialog(Api::StoreLocation);
        co_return false;
    }
    co_return co_await EnsureAccount() && co_await Login() && co_await _model->RequestGetStartupData() == 0 &&
        co_await EnterGame();
}

Task<bool> TitlePresenter::SetupRemoteData() {
    if (!co_await ServerOfAccount::Ensure() || !co_await IsServerOpen()) {
        co_return false;
    }
    if (!_isSetupServerinfo) {
        _isSetupServerinfo = (co_await _model->SetupRemoteData()).Ok;
    }
    co_return _isSetupServerinfo;
}

Task<bool> TitlePresenter::IsServerOpen() {
    if (co_await _model->RequestMaintenanceState() != 0) {
        co_return false;
    }
    if (Api::MaintenanceState != 1) {
        co_return true;
    }
    if (co_await _model->RequestMaintenanceDialogText() == 0) {
        const auto notice = GetDataStore<MaintenanceDataStore>()->GetMaintenanceTextResponse();
        co_await Tell({.DialogSize = Size::Medium, .Title = notice->Title, .Message = notice->Body});
    }
    co_return false;
}

/// Ends with an account on the device whose player has agreed to the current terms.
Task<bool> TitlePresenter::EnsureAccount() {
    if (!TitleModel::Account() && GetDataStore<LocalUserDataStore>()->IsDamaged) {
        // The message asks for a backup, which may be there by the time that it is answered.
        if (!co_await StorageError::AskToReplaceDamagedAccount() || !IsAccountReadable()) {
            co_return false;
        }
    }
    if (!TitleModel::Account()) {
        if (!co_await TitleModel::ShowTermsAgreementDialog() ||
            co_await _model->RequestSignUp(PlaceholderNickname) != 0) {
            co_return false;
        }
        AdjustManager::Instance()->TrackEvent(EventConstants::DeviceRegistration);
    }
    co_return !IsUpdateTermsOfUse() || co_await TitleModel::ShowTermsAgreementDialog();
}

Task<bool> TitlePresenter::Login() {
    const int result = co_await _model->RequestLogin();
    if (TitleModel::IsDeletedAsAsked(result)) {
        co_await FinishDeletion();
        co_return false;
    }
    if (result != 0) {
        // An error whose own dialog reloads the title would sweep a second one away unread.
        if (const char* messageKey = LoginFailureMessage(result); messageKey && !GameManager::IsChangingScene()) {
            co_await Tell({.Message = TextManager::Get(messageKey)});
        }
        co_return false;
    }
    if (IsFirstLoginToday()) {
        AdjustManager::Instance()->TrackEvent(EventConstants::TitleLogin);
    }
    TitleModel::SaveLoginDateTime();
    co_return true;
}

/// Leaves for the download scene while assets are missing, and otherwise for the out-game.
Task<bool> TitlePresenter::EnterGame() {
    if (CanDownLoadAssetBundle()) {
        const bool isCatalogStale = Api::ServerAssetBundleVersionHash != Api::ClientAssetBundleVersionHash;
        if (isCatalogStale && !co_await RemoteAssetUtility::DownloadCatalog()) {
            GameManager::ChangeScene(SceneName::Title);
            co_return false;
        }
        co_await RemoteAssetUtility::LoadCatalogAsync();
        if (isCatalogStale || AreAssetsMissing() || !co_await LoadSounds()) {
            GameManager::ChangeScene(SceneName::Download);
            co_return true;
        }
    }
    AdsManager::Instance()->Initialize();
    TutorialManager::Instance()->Initialize();
    PlayTitleCall();
    GameManager::ChangeScene(SceneName::Home);
    co_return true;
}

} // namespace Quor
