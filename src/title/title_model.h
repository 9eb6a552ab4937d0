#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "persistence/records/local_user_data.h"
#include "protocol/models/account.h"

namespace Quor {

struct AccountDeleteCode;
struct TakeoverCheck;

/// The server calls of the boot, and what they leave on the device. A result is 0 or the failure's code.
class TitleModel final : public NetworkModelBase {
public:
    void Initialize() override;

    /// The title tells the player about maintenance, and about a deletion that went through, by itself. No error leads
    /// past it.
    Task<ResponseCheck> CheckResponse(ApiResult response) override;

    /// Null while the device has no account on this server.
    static Shared<LocalUserData> Account();

    /// Asks the server once in a run, and then sends `OnDisplayState`.
    Task<int> RequestDisplayState();
    Subject<> OnDisplayState;

    Task<int> RequestMaintenanceState();
    Task<int> RequestMaintenanceDialogText();
    Task<int> RequestMakeSession();
    Task<int> RequestSignUp(std::string nickname);
    Task<int> RequestLogin();
    /// Whether the latest login was refused because the server does not know the account, or has given it to another
    /// device. It outlasts the title's reload.
    static inline bool IsAccountUnknown = false;
    Task<int> RequestGetStartupData();
    static void SaveLoginDateTime();

    // Take-over and deletion: title_model_account.cpp. The first two show no error: their dialog does.
    Task<TakeoverCheck> RequestCheckTakeoverData(Models::CheckTakeOverDataRequest request);
    Task<int> RequestTakeover(Models::TakeOverDataRequest request);
    Task<AccountDeleteCode> RequestGetAccountDeleteCode();
    Task<bool> RequestDeleteAccount(std::string code);
    /// Whether the result says that the account is gone, after this device asked for that.
    static bool IsDeletedAsAsked(int resultCode);
    /// Deletes every save but these, the account records, the choice of server, and the battles that await their
    /// outcome.
    static Task<> DeleatLocalData(std::vector<std::string> kept = {});

    // Terms and outside pages: title_model_pages.cpp.
    /// Whether the player agreed.
    static Task<bool> ShowTermsAgreementDialog();
    static void OnClickSupportInquiry();
    static void OnClickComicSite();
    static bool GetIsServesEnd() { return StartServesEnd(); }

private:
    Task<ApiCall<Models::GetServerInfoResponse>> RequestServerState();
    /// Makes the account this device's, with the given options. The server hands its key out only once, so this asks
    /// the player to try again for as long as it cannot be saved.
    static Task<> AdoptAccount(Shared<Models::SignUpResponse> account, LocalUserData::Values options);
    /// The account that logs in goes on with what it is owed, and with no other's battle.
    static void TakeUpOwedBattle(const std::string& viewUserId);
    /// For the calls outside the boot, which has its own notice.
    Task<> TellOfMaintenance(int resultCode);

    InitializationGuard _initializing;
};

} // namespace Quor
