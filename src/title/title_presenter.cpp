/*
 * Connects the title's buttons to their actions once the model is ready. Starting the game runs
 * the boot with the view locked, and a step that throws ends in a message through Guarded, not in
 * a dead screen. Clearing the cache or leaving the account reloads the title scene, while a
 * take-over goes straight on to the boot. _isSetupServerinfo remembers within one scene that the
 * remote data is in place, and is reset whenever it has to be fetched again.
 */
#include "title/title_presenter.h"

#include "app/android_back_key_manager.h"
#include "app/dialogs/common_dialog.h"
#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "base/files.h"
#include "engine/ui/controls/button.h"
#include "framework/assets/asset_bundle.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "network/api.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"
#include "purchases/purchaser_manager.h"
#include "rules/text/text_manager.h"
#include "settings/account/setting_account_delete_confirm_dialog.h"
#include "settings/news_board.h"
#include "sound/sound_manager.h"
#include "title/storage_error.h"
#include "title/takeover/takeover_dialog.h"
#include "title/title_model.h"
#include "title/title_view.h"
#include "title/yes_no_question.h"

namespace Quor {
namespace {

// Gives true at its end because Guarded takes a Task<bool>; a failure shows as an exception.
Task<bool> ClearAssetCache() {
    co_await Kestrel::RemoteAssetUtility::RemoteAssetCacheClear();
    co_return true;
}

Task<bool> SetAccountAside() {
    co_await QuorSaveUtility::Account::SetAside(LocalUserDataStore::GetLocalUserDataKey());
    co_return true;
}

} // namespace

REGISTER_COMPONENT(TitlePresenter);

TitlePresenter::TitlePresenter() = default;

void TitlePresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    // Not awaited: Initialize returns while the binding still waits for the model.
    BindWhenReady();
}

Task<> TitlePresenter::BindWhenReady() {
    co_await WaitUntil([this] { return _model->IsInitialized; });
    _news =
        New<NewsBoard>(MasterUtility::GetLocalConstString("title_Sabrette_info_url"), "title_news_dialog_title_text");
    _news->IsNewsBatch().Subscribe(this, [this](bool isBadge) { _view->SetBadgeNews(isBadge); });
    _news->SetUpWatchedNewsDataAsync();

    // Subscribed ahead of the account below, whose handler calls RequestDisplayState, so that no
    // answer comes before there is a listener.
    _model->OnDisplayState.Subscribe(
        this, [this] { _view->SetDisplayButton(Kestrel::Network::Api::DisplayComicSiteButton == 1); });
    GetDataStore<LocalUserDataStore>()->LocalUserData.Subscribe(this, [this](Shared<LocalUserData> account) {
        _view->SetViewUserId(account ? account->ViewUserId() : "");
        _model->RequestDisplayState();
    });
    BindButtons();
    // Not awaited, so the rest of the screen is set up while the dialog may still be open.
    DisplayAccountDeleteDialog();
    PurchaserManager::Instance()->ResetTask();
    ShowCacheClearButton();
    _view->DeleteUserDataButton->GetNode()->SetActive(TitleModel::IsAccountUnknown);
    _view->Appear();
    _view->SetInteractable(true);
    IsInitialized = true;
}

void TitlePresenter::BindButtons() {
    _view->StartButton->OnClick().Subscribe(this, [this] { OnClickStart(); });
    _view->CacheClearButton->OnClick().Subscribe(this, [this] { OnClickCacheClear(); });
    _view->TakeoverButton->OnClick().Subscribe(this, [this] { OnClickTakeover(); });
    _view->NewsButton->OnClick().Subscribe(this, [this] { _news->ShowNewsDialog(); });
    _view->SupportInquiryButton->OnClick().Subscribe(this, TitleModel::OnClickSupportInquiry);
    _view->ComicSiteButton->OnClick().Subscribe(this, OnClickComicSite);
    _view->DeleteUserDataButton->OnClick().Subscribe(this, [this] { OnClickDeleteUserData(); });
}

void TitlePresenter::ShowCacheClearButton() {
    _view->CacheClearButton->GetNode()->SetActive(!TitleModel::GetIsServesEnd());
}

Task<> TitlePresenter::OnClickStart() {
    ShowCacheClearButton();
    // The boot reports its failures through dialogs, so a start before their scene is loaded is
    // ignored.
    if (!GameManager::IsLoadedScene("CommonDialog")) {
        co_return;
    }
    if (PurchaserManager::Instance()->IsFailed()) {
        co_return co_await PurchaserManager::Instance()->ShowFailed();
    }
    _view->SetInteractable(false);
    LocalRetryChapterData::DeleteResumeData();
    AndroidBackKeyManager::SetIsEnableBackKey(false);
    FadeManager::Instance()->ResetConnectingCount();
    FadeManager::Instance()->ResetLoadingCount();

    // Only a failure unlocks the view. After a success the scene is already changing, and a second
    // tap must not start another boot.
    if (!co_await Guarded(StartProc())) {
        _view->SetInteractable(true);
        // A step can fail and still have asked for a reload, as the end of a deletion does; the
        // back key then stays off until the next scene enables it.
        AndroidBackKeyManager::SetIsEnableBackKey(!GameManager::IsChangingScene());
    }
}

/// Turns a step's exception into a message and false.
Task<bool> TitlePresenter::Guarded(Task<bool> step) {
    // C++ allows no co_await inside a catch handler, so this flag carries the cause out to the
    // dialogs below.
    bool isStorageAtFault = false;
    try {
        co_return co_await step;
    } catch (const std::exception& error) {
        // The scene may have gone while the step was suspended; from here on members would be
        // used, so it ends without a message.
        if (IsDestroyed()) {
            co_return false;
        }
        Log::CurrentException("the boot");
        isStorageAtFault = dynamic_cast<const FileError*>(&error) != nullptr;
    }
    _isSetupServerinfo = false; // What the server said may be the cause, so the next start asks again.
    if (isStorageAtFault) {
        co_await StorageError::ShowUnwritable();
    } else {
        co_await _model->ShowUnknownApiErrorDialog(Server::AppResultCode::UnknownError);
    }
    co_return false;
}

Task<> TitlePresenter::OnClickCacheClear() {
    // Asked again on the click, because service may have ended since the button was last shown.
    if (TitleModel::GetIsServesEnd()) {
        co_await CommonDialog::ShowErrorDialog(TextManager::Get("service_end_timeout_title_text"),
                                               TextManager::Get("service_end_timeout_message_text"));
        ShowCacheClearButton();
        co_return;
    }
    const bool clears = co_await AskYesOrNo(TextManager::GetUiText("CacheClearDialogTitleText"),
                                            TextManager::Get("CacheClearDialogMessage"), Size::Medium);
    // Reset before the answer is looked at, so even a "no" makes the next start set up the remote
    // data again.
    _isSetupServerinfo = false;
    if (!clears) {
        co_return;
    }
    _view->SetInteractable(false);
    // The result is not needed: the title reloads either way, after Guarded has shown any error.
    co_await Guarded(ClearAssetCache());
    GameManager::ImageLoaderCacheClear();
    SoundManager::Instance()->ReleaseAllHandle();
    GameManager::ChangeScene(SceneName::Title);
}

Task<> TitlePresenter::OnClickTakeover() {
    // The dialog's requests go to the server, so the server has to be chosen, open and set up
    // first.
    if (!co_await Guarded(SetupRemoteData())) {
        co_return;
    }
    // The callbacks capture the model and not this, so they do not reach into the presenter.
    const auto parameter = Share(TakeoverDialogParameter{
        .RequestCheckTakeoverDataFunc = [model =
                                             _model](auto request) { return model->RequestCheckTakeoverData(request); },
        .RequestTakeoverFunc = [model = _model](auto request) { return model->RequestTakeover(request); },
        .PlatformId = Utility::GetPlatformId(),
    });
    const bool isTakenOver = co_await CustomDialog<TakeoverDialogView>::Show(
        parameter, [](TakeoverDialogView& view) { return view.YesOrNo(view.TakeoverObservable); });
    if (isTakenOver) {
        co_await SoundManager::Instance()->ReInitialize();
        // Boots at once with the account just adopted, through the same checks as a tap on the
        // start button.
        co_await OnClickStart();
    }
}

Task<> TitlePresenter::OnClickComicSite() {
    if (co_await AskYesOrNo(TextManager::GetUiText("ComicSiteDialogTitleText"),
                            TextManager::Get("ComicSiteDialogMessage"))) {
        TitleModel::OnClickComicSite();
    }
}

Task<> TitlePresenter::OnClickDeleteUserData() {
    if (!co_await AskYesOrNo(TextManager::GetUiText("TitleNewAccount"), TextManager::Get("new_account_message"))) {
        co_return;
    }
    // Locked before the save is set aside. If that fails, the view is unlocked and nothing has
    // been deleted.
    _view->SetInteractable(false);
    // The account may be alive on another server.
    if (!co_await Guarded(SetAccountAside())) {
        co_return _view->SetInteractable(true);
    }
    TitleModel::IsAccountUnknown = false;
    // DeleatLocalData spares the account keys, so the account has to go through its own store.
    GetDataStore<LocalUserDataStore>()->Delete();
    co_await TitleModel::DeleatLocalData();
    Kestrel::AssetBundle::ClearCache();
    // LeaveAccount makes TitleScene drop all data stores when it wakes, so nothing of the old
    // account stays in memory.
    GameManager::ChangeScene(SceneName::Title, LeaveAccount());
}

Task<> TitlePresenter::DisplayAccountDeleteDialog() {
    if (!GameManager::IsDisplayDeleteAccountDialog) {
        co_return;
    }
    co_await CustomDialog<SettingAccountDeleteConfirmDialogView>::Show(Share(SettingAccountDeleteConfirmDialogParameter{
        .GetAccountDeleteCode = [model = _model] { return model->RequestGetAccountDeleteCode(); },
        .DeleteAccount = [model = _model](std::string code) { return model->RequestDeleteAccount(code); }}));
    // The request outlives a scene change, so it is cleared once the dialog has closed; otherwise
    // each return to the title would ask again.
    GameManager::SetDisplayDeleteAccountDialog(false);
}

} // namespace Quor
