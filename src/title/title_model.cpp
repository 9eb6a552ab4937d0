/*
 * Makes the title's server calls, from the server's state through session, sign-up and login to
 * the startup data, and puts the answers into the stores and saves. Most of the methods share one
 * shape: await the call, hand back its code on failure, otherwise apply the data. Sign-up and
 * login each make a new session first, while the startup data makes none and relies on the one
 * from before. Asking for the server's state clears the session, so that belongs ahead of them.
 */
#include "title/title_model.h"

#include "app/application.h"
#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "base/files.h"
#include "framework/utility/utility.h"
#include "network/api.h"
#include "network/endpoints/account.h"
#include "network/endpoints/app.h"
#include "network/endpoints/user.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/language_utility.h"
#include "settings/account/account_deletion.h"
#include "title/server_of_account.h"
#include "title/storage_error.h"

namespace Quor {
namespace {

using Kestrel::Network::Api;

constexpr int FirstHardChapterId = 2011;

} // namespace

REGISTER_COMPONENT(TitleModel);

void TitleModel::Initialize() {
    _initializing.Begin();
    // The end of this method does not make the model ready; that waits for GameManager to report
    // that it has loaded.
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

Task<NetworkModelBase::ResponseCheck> TitleModel::CheckResponse(ApiResult response) {
    if (response.ResultCode == Server::AppResultCode::MaintenanceAll || IsDeletedAsAsked(response.ResultCode)) {
        // An empty check keeps these two results away from the base class's handling.
        co_return {};
    }
    ResponseCheck check = co_await NetworkModelBase::CheckResponse(std::move(response));
    if (check.Type == ReactionType::JumpScene) {
        check.Type = ReactionType::MoveTitle; // Nobody is signed in yet, and no other scene could do without.
    }
    co_return check;
}

Shared<LocalUserData> TitleModel::Account() {
    // An account stored for another server is treated as none, so callers have to expect null even
    // when a record exists.
    return ServerOfAccount::IsHere() ? GetDataStore<LocalUserDataStore>()->LocalUserData.Value() : nullptr;
}

Task<ApiCall<Models::GetServerInfoResponse>> TitleModel::RequestServerState() {
    // Whoever calls this loses the current session, and needs RequestMakeSession before any call
    // that depends on one.
    Api::ClearSession();
    const auto account = Account();
    // The user id is left out when there is no account, so a device that has not signed up can ask
    // as well.
    return CallApi(Server::App::AppGetServerInfoPost,
                   {.PlatformId = Utility::GetPlatformId(),
                    .Version = Application::Version,
                    .UserId = account ? std::optional(account->UserID()) : std::nullopt});
}

Task<int> TitleModel::RequestDisplayState() {
    // Asking again would clear the session in the middle of a boot.
    if (!std::exchange(GameManager::Instance()->IsFinishLoadDislayComic, true)) {
        const auto [response, ok] = co_await RequestServerState();
        if (!ok) {
            co_return response.ResultCode;
        }
        ApplyServerInfo(*response.Data);
    }
    // Sent on repeated calls too, when no request was made, but not after a failed one.
    OnDisplayState.Send();
    co_return 0;
}

Task<int> TitleModel::RequestMaintenanceState() {
    const auto [response, ok] = co_await RequestServerState();
    if (!ok) {
        co_return response.ResultCode;
    }
    // Takes only the maintenance state from the answer; the rest of the server info is not applied
    // here.
    Api::MaintenanceState = response.Data->MaintenanceState;
    co_return 0;
}

Task<int> TitleModel::RequestMaintenanceDialogText() {
    const auto [response, ok] = co_await CallApi(Server::App::AppGetMaintenanceTextPost, {.Language = "ja"});
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateMaintenanceDialogText(response.Data);
    co_return 0;
}

Task<int> TitleModel::RequestMakeSession() {
    // The old session goes first, so a failure below leaves none behind.
    Api::ClearSession();
    const auto [response, ok] = co_await CallApi(Server::App::AppMakeSessionPost, {.IsSampling = false});
    if (!ok) {
        co_return response.ResultCode;
    }
    // The id and the key come from the same answer and have to be replaced together.
    Api::SessionId = response.Data->SessionId;
    Api::TemporaryCommonKey = response.Data->TemporaryCommonKey;
    co_return 0;
}

Task<int> TitleModel::RequestSignUp(std::string nickname) {
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    // Any code other than 0 counts as true here and is passed on, so sign-up goes no further
    // without a session.
    if (const int result = co_await RequestMakeSession()) {
        co_return result;
    }
    const auto [response, ok] = co_await CallApi(Server::Account::AccountSignUpPost,
                                                 {.Nickname = nickname, .PlatformId = Utility::GetPlatformId()});
    if (!ok) {
        co_return response.ResultCode;
    }
    // SaveLoginDateTime writes this key, so finding it means that an account has logged in on this
    // device before. Without it the deletion is skipped.
    if (QuorSaveUtility::TryLoad<DateTime>(SaveKeys::LastLoginDateTime)) {
        // An account whose own save was lost has left the rest. But the terms were agreed to just now, and the options
        // are the device's.
        co_await DeleatLocalData(
            {SaveKeys::TermsOfUseUpdateAt, SaveKeys::SoundVolumeScale, SaveKeys::PushNotification});
    }
    co_await AdoptAccount(response.Data, {});
    // The two chapter saves must follow the deletion, because its list of kept keys does not name
    // them.
    QuorSaveUtility::Save(SaveKeys::ChapterId, LocalAppConst::ChapterId::First);
    QuorSaveUtility::Save(SaveKeys::HardChapterId, FirstHardChapterId);
    co_return 0;
}

Task<> TitleModel::AdoptAccount(Shared<Models::SignUpResponse> account, LocalUserData::Values options) {
    // Only these four fields are overwritten. Whatever else the caller passed in the options is
    // saved as it came, and sign-up passes the defaults.
    options.UserId = static_cast<int>(account->User->Id);
    options.Uuid = account->Uuid;
    options.ViewUserId = account->User->ViewId;
    options.Language = LanguageUtility::GetDefultLanguageCode();
    while (true) {
        try {
            // A save that works leaves the loop from here. Only a FileError leads to another
            // round; other exceptions go up to the caller.
            co_return co_await GetDataStore<LocalUserDataStore>()->Save(options);
        } catch (const FileError& error) {
            Log::Error(error.what());
        }
        // Stands outside the handler because C++ does not allow co_await inside a catch block.
        co_await StorageError::AskToRetry();
    }
}

Task<int> TitleModel::RequestLogin() {
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    if (const int result = co_await RequestMakeSession()) {
        co_return result;
    }
    // The result is used without a null check, so call RequestLogin only when Account() returns
    // one.
    const auto account = Account();
    const auto [response, ok] =
        co_await CallApi(Server::Account::AccountLoginPost,
                         {.Uuid = account->UUID(), .UserId = account->UserID(), .Language = account->Language()});
    // Set before the failure exit, so that a refusal is recorded and a login that works resets it:
    // WrongUuid makes it true, the next success false. If no session could be made, the method has
    // already returned and the earlier value stands.
    IsAccountUnknown = response.ResultCode == Server::AppResultCode::UserNotFound ||
                       response.ResultCode == Server::AppResultCode::WrongUuid;
    if (!ok) {
        co_return response.ResultCode;
    }
    // Reached only after a login that worked, so a refused one leaves the note in place.
    AccountDeletion::DropNote();
    const Models::LoginResponse& login = *response.Data;
    UpdateUser(login.User);
    UpdateAgePurchaseLimit(login.AgePurchaseLimit);
    UpdateMonthlyPurchased(login.MonthlyPurchased);
    UpdateIsReceiveEventAchievementReward(login.IsReceiveEventAchievementReward);
    UpdateTriggerTutorialIds(login.TriggerTutorialIds);
    UpdateExchangeFromItems(login.ExchangeFromItems);
    UpdateExchangeToItems(login.ExchangeToItems);
    UpdateEventLoginBonus(login.UserEventLoginBonuses, login.ReceiveEventLoginBonusIds);
    UpdateLoginBonus(login.ReceiveLoginBonusItems);
    GameManager::SetCacheLevel(static_cast<int>(login.User->Level));
    TakeUpOwedBattle(login.User->ViewId);
    co_return 0;
}

Task<int> TitleModel::RequestGetStartupData() {
    const auto [response, ok] = co_await CallApi(Server::User::UserGetStartupDataPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    const Models::GetStartupDataResponse& data = *response.Data;
    // The user was already stored at login; this later answer replaces that record, and the cached
    // level below is renewed to match.
    UpdateUser(data.User);
    UpdateUserPaty(data.UserParty);
    UpdateUserVeyras(data.UserVeyras);
    UpdateUserEquipments(data.UserEquipments);
    UpdateUserAbilities(data.UserAbilities);
    UpdateUserItems(data.UserItems);
    GameManager::SetCacheLevel(static_cast<int>(data.User->Level));
    co_return 0;
}

void TitleModel::SaveLoginDateTime() {
    // The time is the one in the user store, not the device's clock, so call this once the store
    // has been filled.
    QuorSaveUtility::Save(SaveKeys::LastLoginDateTime, GetDataStore<UserDataStore>()->LastLoginAt.Value());
}

} // namespace Quor
